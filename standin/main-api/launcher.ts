import type { CreateBackEnd } from '../backEnd.ts';
import { textField } from '../body.ts';

export const createLauncher: CreateBackEnd = ({ handoff, tokens }) => ({
  prefix: '/launcher',
  reset() {},
  routes: {
    'POST /handoff-token': (call) => ({
      token: handoff.mint(tokens.requireUser(call).id, textField(call, 'targetApp')),
    }),
  },
});

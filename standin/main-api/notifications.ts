import type { CreateBackEnd } from '../backEnd.ts';
import { textField } from '../body.ts';

export const createNotifications: CreateBackEnd = ({ phones, tokens }) => ({
  prefix: '/notifications',
  reset() {},
  routes: {
    'POST /devices': (call) => phones.register(tokens.requireUser(call).id, textField(call, 'token')),
    'POST /devices/unregister': (call) => phones.unregister(tokens.requireUser(call).id, textField(call, 'token')),
  },
});

import type { CreateBackEnd } from '../backEnd.ts';
import { optionalText, textField } from '../body.ts';
import { refuse } from '../http.ts';
import { signedIn } from './profile.ts';

/** Renews and ends sessions. Signing in belongs to `signup/`. */
export const createAuth: CreateBackEnd = ({ people, tokens }) => ({
  prefix: '/auth',
  reset() {},
  routes: {
    'POST /refresh': (call) => {
      const { userId, ...pair } = tokens.refresh(textField(call, 'refreshToken'), optionalText(call, 'deviceId'));
      const person = people.byId(userId) ?? refuse(401, 'SESSION_INVALID', 'You have been signed out.');
      return signedIn(person, pair);
    },

    'POST /logout': (call) => tokens.endByRefreshToken(textField(call, 'refreshToken')),
  },
});

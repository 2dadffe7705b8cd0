import type { CreateBackEnd } from '../backEnd.ts';
import { optionalText, textField } from '../body.ts';
import { refuse } from '../http.ts';
import type { AccountStatus } from '../people.ts';
import { signedIn } from './profile.ts';

const NOT_ADMITTED: Partial<Record<AccountStatus, [code: string, message: string]>> = {
  pending: ['APPLICATION_PENDING', 'Your application is still being reviewed.'],
  rejected: ['APPLICATION_REJECTED', 'Your application was not approved.'],
  closed: ['ACCOUNT_CLOSED', 'This account has been closed.'],
};

export const createAuth: CreateBackEnd = ({ people, tokens }) => ({
  prefix: '/auth',
  reset() {},
  routes: {
    'POST /login': (call) => {
      const person = people.byEmail(textField(call, 'email'));
      if (person?.password !== textField(call, 'password')) {
        return refuse(401, 'INVALID_CREDENTIALS', 'The email address or password is not right.');
      }
      const [code, message] = NOT_ADMITTED[person.status] ?? [];
      if (code && message) return refuse(403, code, message);
      return { ...signedIn(person, tokens.signIn(person.id)), dobRequired: !person.dateOfBirth };
    },

    'POST /refresh': (call) => {
      const { userId, ...pair } = tokens.refresh(textField(call, 'refreshToken'), optionalText(call, 'deviceId'));
      const person = people.byId(userId) ?? refuse(401, 'SESSION_INVALID', 'You have been signed out.');
      return signedIn(person, pair);
    },

    'POST /logout': (call) => tokens.endByRefreshToken(textField(call, 'refreshToken')),
  },
});

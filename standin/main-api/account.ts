import type { CreateBackEnd } from '../backEnd.ts';
import { userProfile } from './profile.ts';

export const createAccount: CreateBackEnd = ({ tokens }) => ({
  prefix: '/users/me',
  reset() {},
  routes: {
    'GET ': (call) => userProfile(tokens.requireUser(call)),
  },
});

import type { CreateBackEnd } from '../backEnd.ts';

/** Whether the launcher still invites a person to the tour. */
export const createTourCard: CreateBackEnd = ({ tokens }) => {
  const dismissed = new Set<string>();

  return {
    prefix: '/guide/tour-card',
    reset: () => dismissed.clear(),
    routes: {
      'GET ': (call) => ({ show: !dismissed.has(tokens.requireUser(call).id) }),
      'POST /dismiss': (call) => {
        dismissed.add(tokens.requireUser(call).id);
      },
    },
  };
};

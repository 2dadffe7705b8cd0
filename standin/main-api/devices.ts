import type { CreateBackEnd } from '../backEnd.ts';
import { textField } from '../body.ts';

/** The phones on which a person is signed in. */
export const createDevices: CreateBackEnd = ({ tokens }) => ({
  prefix: '/devices',
  reset() {},
  routes: {
    'POST ': (call) => {
      const session = tokens.requireSession(call);
      tokens.bindDevice(session, { id: textField(call, 'deviceId', 200), label: textField(call, 'label', 200) });
      return {};
    },

    'GET ': (call) => {
      const current = tokens.requireSession(call);
      const devices = tokens.sessionsOf(current.userId).flatMap((session) => {
        const { device, lastActive } = session;
        return device ? [{ ...device, lastActive, isCurrent: session === current }] : [];
      });
      return { devices };
    },

    'POST /revoke-others': (call) => {
      const current = tokens.requireSession(call);
      const others = tokens.sessionsOf(current.userId).filter((session) => session !== current);
      for (const { id } of others) tokens.end(id);
      return { revoked: others.length };
    },

    'POST /signout-current': (call) => tokens.end(tokens.requireSession(call).id),

    'POST /:id/revoke': (call) => {
      const { userId } = tokens.requireSession(call);
      for (const session of tokens.sessionsOf(userId)) {
        if (session.device?.id === call.params.id) tokens.end(session.id);
      }
    },
  },
});

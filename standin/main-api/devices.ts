import type { CreateBackEnd } from '../backEnd.ts';
import { textField } from '../body.ts';
import type { Session } from '../tokens.ts';

interface Device {
  label: string;
  lastActive: number;
}

/** The phones on which people are signed in. */
export const createDevices: CreateBackEnd = ({ clock, tokens }) => {
  const devices = new Map<string, Device>();

  return {
    prefix: '/devices',
    reset: () => devices.clear(),
    routes: {
      'POST ': (call) => {
        const session = tokens.requireSession(call);
        tokens.bindDevice(session, textField(call, 'deviceId', 200));
        devices.set(session.id, { label: textField(call, 'label', 200), lastActive: clock.now() });
        return {};
      },

      'GET ': (call) => {
        const current = tokens.requireSession(call);
        const row = (session: Session) => ({
          id: session.deviceId,
          isCurrent: session === current,
          ...(devices.get(session.id) as Device),
        });
        return {
          devices: tokens
            .sessionsOf(current.userId)
            .filter(({ id }) => devices.has(id))
            .map(row),
        };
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
          if (session.deviceId === call.params.id) tokens.end(session.id);
        }
      },
    },
  };
};

import type { CreateBackEnd } from '../backEnd.ts';
import { choiceField, fields, flagField, textField } from '../body.ts';
import { type Call, refuse } from '../http.ts';
import { CHANNELS, type Preferences } from '../notices.ts';

const HOURS = Array.from({ length: 24 }, (_, hour) => `${String(hour).padStart(2, '0')}:00`);
const FLAGS: string[] = [...CHANNELS, 'quiet_hours_enabled'];

export const createNotifications: CreateBackEnd = ({ notices, tokens }) => {
  const box = (call: Call) => notices.of(tokens.requireUser(call).id);

  return {
    prefix: '/notifications',
    reset() {},
    routes: {
      'GET /feed': (call) => ({ items: box(call).feed }),
      'GET /badge': (call) => ({ badge: box(call).feed.filter(({ unread }) => unread).length }),
      'POST /feed/read-all': (call) => {
        for (const item of box(call).feed) item.unread = false;
      },
      'POST /feed/clear-all': (call) => {
        box(call).feed = [];
      },
      'DELETE /feed/:id': (call) => {
        const own = box(call);
        own.feed = own.feed.filter(({ id }) => id !== call.params.id);
      },

      'GET /preferences': (call) => ({ preferences: box(call).preferences }),
      'PUT /preferences': (call) => {
        const own = box(call);
        own.preferences = { ...own.preferences, ...readChange(call), safety: true };
        return { preferences: own.preferences };
      },

      'POST /devices': (call) => tokens.bindPushToken(tokens.requireSession(call), textField(call, 'token', 500)),
      'POST /devices/unregister': (call) => {
        const token = textField(call, 'token', 500);
        for (const session of tokens.sessionsOf(tokens.requireUser(call).id)) {
          if (session.pushToken === token) session.pushToken = undefined;
        }
      },

      'POST /presence': (call) => {
        tokens.requireUser(call);
        textField(call, 'deviceId', 200);
        textField(call, 'screenKey', 200);
        flagField(call, 'foreground');
      },
    },
  };
};

function readChange(call: Call): Partial<Preferences> {
  const change: Record<string, boolean | string> = {};
  for (const name of Object.keys(fields(call))) {
    if (name === 'quiet_start' || name === 'quiet_end') change[name] = choiceField(call, name, HOURS);
    else if (FLAGS.includes(name)) change[name] = flagField(call, name);
    else refuse(400, 'VALIDATION_ERROR', `There is no preference "${name}".`);
  }
  return change;
}

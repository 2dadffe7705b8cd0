import type { CreateBackEnd } from '../backEnd.ts';
import { choiceField, fields, textField } from '../body.ts';
import { HOUR, iso } from '../clock.ts';

interface App {
  app_key: string;
  label: string;
  state: string;
  [field: string]: unknown;
}

/** One sub-app in each state that the launcher tells apart; the one in maintenance lets `theo` in. */
const appsAt = (now: number): App[] => [
  { app_key: 'caveo', label: 'Caveo', state: 'live' },
  { app_key: 'escorts', label: 'Escorts', state: 'live' },
  { app_key: 'arrangements', label: 'Arrangements', state: 'coming_soon' },
  { app_key: 'creator', label: 'Creator', state: 'hidden' },
  { app_key: 'ovelo', label: 'Ovelo', state: 'live' },
  {
    app_key: 'shop',
    label: 'Vendry',
    state: 'maintenance',
    maintenance_message: 'The shelves are being restocked.',
    maintenance_until: iso(now + 2 * HOUR),
  },
];

export const createLauncher: CreateBackEnd = ({ clock, handoff, tokens }) => {
  let apps: App[] = [];

  return {
    prefix: '/launcher',
    reset() {
      apps = appsAt(clock.now());
    },
    routes: {
      'GET /apps': (call) => {
        const { username, professional } = tokens.requireUser(call);
        const own = { owner_bypass: username === 'theo', roles: professional ? ['professional'] : [] };
        return { apps: apps.map((app) => ({ ...app, ...own })) };
      },

      'POST /handoff-token': (call) => {
        const { id } = tokens.requireUser(call);
        const target = choiceField(call, 'targetApp', ['messenger', ...apps.map(({ app_key }) => app_key)]);
        return { token: handoff.mint(id, target) };
      },

      'GET /screenshots': () => ({ apps: [] }),
    },
    control: {
      /** Changes fields of one sub-app's entry, for everybody. */
      'POST /apps': (call) => {
        const key = textField(call, 'app_key');
        apps = apps.map((app) => (app.app_key === key ? { ...app, ...fields(call) } : app));
        return { apps };
      },
    },
  };
};

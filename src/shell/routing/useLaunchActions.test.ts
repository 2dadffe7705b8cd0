import { settle } from '#/testing/nativeModules';
import { playNotifications } from '#/testing/nativeNotifications';

jest.mock('#/platform/native/libraries', () => ({
  standIns: {
    get PanicNotification() {
      return jest.requireActual('#/platform/native/libraries/panicNotification').panicNotification;
    },
  },
  standInEvents: {},
}));
jest.mock('#/platform/storage', () => ({ storage: {} }));
jest.mock('#/api/AuthProvider', () => ({ useAuth: () => ({ token: 'token', isLoading: false }) }));

import { act, renderHook } from '@testing-library/react-native';

const phone = playNotifications();
const { routeRequests } = require('#/navigation') as typeof import('#/navigation');
const { useLaunchActions } = require('./useLaunchActions') as typeof import('./useLaunchActions');

test('"Raise the alarm now" counts when the phone reports the press only after the app has come to the front', async () => {
  renderHook(useLaunchActions);
  for (let press = 0; press < 2; press += 1) {
    expect(routeRequests.getKept()).toEqual([]);
    phone.answer({ launch: 'armed', shownByApp: '1' }, 'help');
    await act(settle);
    expect(routeRequests.getKept()).toMatchObject([{ route: 'AlarmCountdown', asked: true }]);
    routeRequests.drop(() => true);
  }
});

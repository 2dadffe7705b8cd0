jest.mock('@react-navigation/native', () => ({ useFocusEffect: jest.requireActual('react').useEffect }));
jest.mock('#/navigation', () => ({ navigateRoot: jest.fn() }));
jest.mock('./accessibleApps', () => ({ currentAccessibleApps: jest.fn() }));

import { renderHook } from '@testing-library/react-native';
import { navigateRoot } from '#/navigation';
import { currentAccessibleApps } from './accessibleApps';
import { maintenanceCard } from './maintenance';
import { useMaintenanceGate } from './useMaintenanceGate';

const closed = { app_key: 'ovelo', label: 'Ovelo', state: 'maintenance', maintenance_message: 'Back soon.' };

beforeEach(() => {
  jest.mocked(navigateRoot).mockClear();
  maintenanceCard.close();
});

test('a closed sub-app sends the user home with the reason', () => {
  jest.mocked(currentAccessibleApps).mockReturnValue([closed]);
  renderHook(() => useMaintenanceGate('ovelo'));
  expect(navigateRoot).toHaveBeenCalledWith('Launcher');
  expect(maintenanceCard.get()).toEqual({ appLabel: 'Ovelo', message: 'Back soon.', until: undefined });
});

test.each([
  ['nothing is known yet', null],
  ['the user may pass', [{ ...closed, owner_bypass: true }]],
  ['it is open', [{ ...closed, state: 'live' }]],
  ['another one is closed', [{ ...closed, app_key: 'caveo' }]],
])('while %s, the user stays', (_, apps) => {
  jest.mocked(currentAccessibleApps).mockReturnValue(apps);
  renderHook(() => useMaintenanceGate('ovelo'));
  expect(navigateRoot).not.toHaveBeenCalled();
  expect(maintenanceCard.get()).toBeNull();
});

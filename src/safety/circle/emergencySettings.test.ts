jest.mock('#/platform/native/emergencySettings', () => ({ emergencySettings: {} }));
jest.mock('#/platform/links', () => ({ openSystemSettings: jest.fn(), openAppSettings: jest.fn() }));
jest.mock('#/ui/modal', () => ({ showSecureAlert: jest.fn() }));

import { openAppSettings, openSystemSettings } from '#/platform/links';
import { emergencySettings } from '#/platform/native/emergencySettings';
import { showSecureAlert } from '#/ui/modal';
import { openEmergencySettings } from './emergencySettings';

const t = (key: string) => key.replace('yourThree.sos_steps_', '');
const says = () => jest.mocked(showSecureAlert).mock.calls;

beforeEach(() => jest.clearAllMocks());

test('the phone’s own SOS page needs no further words', async () => {
  emergencySettings.open = async () => ({ opened: true });
  await openEmergencySettings(t);
  expect(openSystemSettings).not.toHaveBeenCalled();
  expect(says()).toEqual([]);
});

test.each([
  ['SAMSUNG', 'samsung'],
  ['Google', 'pixel'],
  ['Pixel phones', 'pixel'],
  ['Other', 'generic'],
  [undefined, 'generic'],
])('on a phone by %s the steps are the %s ones', async (manufacturer, steps) => {
  emergencySettings.open = async () => ({ opened: false, manufacturer });
  jest.mocked(openSystemSettings).mockResolvedValue();
  await openEmergencySettings(t);
  expect(openSystemSettings).toHaveBeenCalled();
  expect(says()).toEqual([['title', steps]]);
});

test('the steps show even where no settings can be opened', async () => {
  emergencySettings.open = undefined;
  jest.mocked(openSystemSettings).mockRejectedValue(new Error());
  jest.mocked(openAppSettings).mockRejectedValue(new Error());
  await openEmergencySettings(t);
  expect(says()).toEqual([['title', 'generic']]);
});

/*
 * Checks the helpers behind the devices page: sorting, naming, the text about last use, and
 * percentages. The cases vary one shared device and use the real English wording, so a changed
 * translation can fail them too.
 */
import type { LinkedDevice } from '../core/crypto/manager/linking';
import { type Translate, translate } from '../ui/text';
import { deviceName, inOrder, lastUseText, percent } from './devices';

const t: Translate = (key, params) => translate('en', key, params);
/**
 * `Date.UTC` counts months from 0, so this is 3 February. Noon keeps that date in time zones less
 * than twelve hours from UTC.
 */
const device: LinkedDevice = {
  deviceId: 'a',
  platform: 'web',
  label: '',
  addedAt: Date.UTC(2026, 1, 3, 12),
  lastUsedAt: 0,
  isAnchor: false,
  isThisDevice: false,
};

test('first devices come first, and the oldest of each kind', () => {
  const devices = [
    { ...device, deviceId: 'late', addedAt: 9 },
    { ...device, deviceId: 'first', addedAt: 20, isAnchor: true },
    { ...device, deviceId: 'early', addedAt: 5 },
  ];
  // 'first' was added last, at 20, yet leads as the anchor; 5 then precedes 9.
  expect(inOrder(devices).map(({ deviceId }) => deviceId)).toEqual(['first', 'early', 'late']);
});

test('a device goes by its own name, or by its kind', () => {
  const names = [
    device,
    { platform: 'ios', label: '' },
    { platform: 'tv', label: '' },
    { platform: 'web', label: 'Desk' },
  ];
  expect(names.map((one) => deviceName(one, t))).toEqual(['Web browser', 'iPhone', 'This device', 'Desk']);
});

test('when it was linked and used', () => {
  expect(lastUseText(device, t, 'en')).toBe('Linked 3 Feb');
  // 864e5 milliseconds are one day.
  const used = { ...device, lastUsedAt: device.addedAt + 864e5 };
  expect(lastUseText(used, t, 'en')).toBe('Linked 3 Feb · last used 4 Feb');
  expect(lastUseText({ ...used, isThisDevice: true }, t, 'en')).toBe('Linked 3 Feb');
});

test('progress ends at a hundred', () => {
  // 1 of 8 is 12.5, rounded to 13; 0 of 0 gives 0 and not NaN.
  expect([percent(0, 0), percent(1, 8), percent(9, 8)]).toEqual([0, 13, 100]);
});

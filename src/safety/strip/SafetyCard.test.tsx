const mockSafety = { isSeen: true, shown: { kind: 'idle' } as SafetyCardState };
jest.mock('@expo/vector-icons/Ionicons', () => 'Ionicons');
jest.mock('../readerAction', () => ({ useRaiseAction: () => ({}) }));
jest.mock('./useSafety', () => ({ useSafety: () => ({ ...mockSafety }) }));

import { act, render } from '@testing-library/react-native';
import { AccessibilityInfo } from 'react-native';
import { SafetyCard } from './SafetyCard';
import type { SafetyCardState } from './safetyLine';

const idle: SafetyCardState = { kind: 'idle' };
const own: SafetyCardState = { kind: 'ownAlarm', alarmState: 'open', reachedNobody: false };
const noor: SafetyCardState = {
  kind: 'alarm',
  alarm: { id: 'a', ownerName: 'Noor', raisedAt: null, serverNow: null },
};

test('that a colleague’s alarm is over is said, unless its own page has been in front', async () => {
  const page = () => <SafetyCard open={() => {}} />;
  const { rerender } = render(page());
  const heard = async (shown: SafetyCardState, isSeen = true) => {
    Object.assign(mockSafety, { shown, isSeen });
    rerender(page());
    await act(async () => {});
    return jest.mocked(AccessibilityInfo.announceForAccessibility).mock.calls.splice(0).flat();
  };
  expect(await heard(noor)).toEqual(['Noor needs help']);
  expect(await heard(idle)).toEqual(['This alert is no longer active.']);
  await heard(noor);
  expect(await heard(own)).toEqual(['Your alarm is active.']);
  expect(await heard(idle)).toEqual([]);
  await heard(noor);
  expect(await heard(idle, false)).toEqual([]);
});

import type { PushData } from '#/platform/push.types';

jest.mock('#/platform/push', () => ({
  push: { onOpened: jest.fn(() => () => {}), onReceived: jest.fn(() => () => {}), launchData: jest.fn() },
}));

import { push } from '#/platform/push';
import { getInitialMessagePeer, getInitialPanicRoute, onPanicArrived, onPanicOpened } from './notifications';

test('an alarm opens its page whichever way it arrives; its updates only when the user opens them', () => {
  const open = jest.fn();
  onPanicOpened(({ route }) => open(route));
  onPanicArrived(({ route }) => open(route));
  const arrive = (way: 'onOpened' | 'onReceived', data: PushData) => {
    open.mockClear();
    jest.mocked(push[way]).mock.lastCall?.[0](data);
    return open.mock.calls.flat();
  };
  const update = { type: 'alarm_update', alarm_id: 'a1', stood_down: '1' };

  expect(arrive('onReceived', { type: 'alarm', alarm_id: 'a1' })).toEqual(['AlarmAlert']);
  expect(arrive('onOpened', { type: 'alarm', alarm_id: 'a1' })).toEqual(['AlarmAlert']);
  expect(arrive('onReceived', update)).toEqual([]);
  expect(arrive('onOpened', update)).toEqual(['AlarmAlert']);
  expect(arrive('onOpened', { type: 'nudge' })).toEqual(['Nudge']);
  expect(arrive('onReceived', { type: 'nudge' })).toEqual(['Nudge']);
});

test('the notification that launched the app is read once and answers every question', async () => {
  jest.mocked(push.launchData).mockResolvedValue({ type: 'circle_invite' });
  expect(await getInitialMessagePeer()).toBeNull();
  expect(await getInitialPanicRoute()).toEqual({ route: 'YourThree' });
  expect(await getInitialPanicRoute()).toEqual({ route: 'YourThree' });
  expect(push.launchData).toHaveBeenCalledTimes(1);
});

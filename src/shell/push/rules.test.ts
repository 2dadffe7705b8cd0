import { isLiveExpiring, messagePeerFor, nudgeMinutesLeft, panicRouteFor } from './rules';

test.each([
  [
    { type: 'nudge', session_id: 's1' },
    { route: 'Nudge', params: { sessionId: 's1' } },
  ],
  [{ type: 'nudge' }, { route: 'Nudge', params: {} }],
  [
    { type: 'alarm', alarm_id: 'a1', owner_name: 'Noor' },
    { route: 'AlarmAlert', params: { alarmId: 'a1', ownerName: 'Noor' } },
  ],
  [
    { type: 'alarm', alarm_id: 'a1' },
    { route: 'AlarmAlert', params: { alarmId: 'a1' } },
  ],
  [{ type: 'alarm' }, null],
  [
    { type: 'alarm_update', alarm_id: 'a1', stood_down: '1' },
    { route: 'AlarmAlert', params: { alarmId: 'a1' } },
  ],
  [{ type: 'alarm_update', alarm_id: 'a1', stood_down: 'true' }, null],
  [{ type: 'circle_invite' }, { route: 'YourThree' }],
  [{ type: 'weather' }, null],
  [{ event_type: 'messages.new_message', thread_id: 't1' }, null],
  [null, null],
])('safety push %j', (data, route) => {
  expect(panicRouteFor(data as Record<string, string> | null)).toEqual(route);
});

test.each([
  [{ event_type: 'messages.new_message', thread_id: 't1' }, 't1'],
  [{ event_type: 'shout.answer_received', thread_id: 't1' }, 't1'],
  [{ event_type: 'messages.new_message', thread_id: '' }, null],
  [{ event_type: 'messages.incoming_call', thread_id: 't1' }, null],
  [{ thread_id: 't1' }, null],
])('message push %j', (data, threadId) => {
  expect(messagePeerFor(data as Record<string, string>)).toBe(threadId);
  expect(isLiveExpiring(data as Record<string, string>)).toBe(false);
});

const now = Date.parse('2030-05-01T12:00:00Z');
test.each([
  ['2030-05-01T12:07:30Z', 8],
  ['2030-05-01T12:07:29Z', 7],
  ['2030-05-01T11:00:00Z', 0],
  ['soon', 5],
  [undefined, 5],
])('a nudge due at %s speaks of %i minutes', (dueAt, minutes) => {
  expect(nudgeMinutesLeft({ type: 'nudge', ...(dueAt && { due_at: dueAt }) }, now)).toBe(minutes);
});

jest.mock('#/platform/native/incomingCall', () => ({
  incomingCall: { showIncomingCall: jest.fn(), endCall: jest.fn() },
}));

import { incomingCall } from '#/platform/native/incomingCall';
import { incomingCallPushHandler } from './incomingCallPushHandler';

const { showIncomingCall, endCall } = incomingCall as Record<string, jest.Mock>;

beforeEach(() => jest.clearAllMocks());

test.each([
  [{ event_type: 'messages.incoming_call', call_id: 'c1', thread_id: 't1' }, [['c1', 't1']], []],
  [{ event_type: 'messages.incoming_call', call_id: 'c1', thread_id: '' }, [['c1', null]], []],
  [{ event_type: 'messages.incoming_call', call_id: 7 }, [['7', null]], []],
  [{ event_type: 'messages.incoming_call', call_id: '' }, [], []],
  [{ event_type: 'messages.call_cancel', call_id: 'c1' }, [], [['c1', 'cancelled']]],
  [{ event_type: 'messages.new_message', call_id: 'c1' }, [], []],
  [{}, [], []],
])('%j', async (data, shown, ended) => {
  await incomingCallPushHandler(data as Record<string, string>);
  expect(showIncomingCall?.mock.calls).toEqual(shown);
  expect(endCall?.mock.calls).toEqual(ended);
});

test('a phone that cannot show the call is no failure', async () => {
  showIncomingCall?.mockRejectedValueOnce(new Error('no call screen'));
  await incomingCallPushHandler({ event_type: 'messages.incoming_call', call_id: 'c1' });
});

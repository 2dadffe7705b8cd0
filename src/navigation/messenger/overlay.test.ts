// Drives the messenger overlay through its actions and reads its state, with the feed, the pushes
// and the app state mocked. Each test gets an overlay from signedIn, which starts it, gives it a
// token and lets the first feed count finish. Storage and the order store are shared between
// overlays, so a second signedIn in one test acts as a restart of the app. Push and app state
// listeners are taken from the last call of their mocks and so belong to the overlay started last.
jest.mock('#/api/notifications', () => ({ getFeed: jest.fn() }));
jest.mock('#/platform/appState', () => ({ onAppActive: jest.fn(() => () => {}) }));
jest.mock('#/platform/push', () => ({ push: { onReceived: jest.fn(() => () => {}) } }));

import { noteAnswerDate } from '#/api/backEndClock';
import { type FeedItem, getFeed } from '#/api/notifications';
import { onAppActive } from '#/platform/appState';
import { push } from '#/platform/push';
import { storage } from '#/platform/storage';
import { order } from '../order';
import { createMessengerOverlay } from './overlay';

const settle = () => new Promise((resolve) => setTimeout(resolve, 0));
/**
 * Lies a second ahead by default, so that it is newer than an own count reported in the same test:
 * the feed adds only what was created after that count.
 */
const item = (eventType: string, unread = true, createdAt = Date.now() + 1000) =>
  ({ eventType, unread, createdAt }) as FeedItem;

beforeEach(async () => {
  jest.mocked(getFeed).mockResolvedValue({ items: [] });
  // Stored counts left by one test would be added to the feed's counts in the next.
  for (const name of await storage.names()) await storage.remove(name);
});

let stop = () => {};
afterEach(() => stop());

async function signedIn() {
  // An overlay that is not stopped stays registered with order and would go on reacting when the
  // stack is uncovered.
  stop();
  const overlay = createMessengerOverlay();
  stop = overlay.start();
  // Resets the state but keeps the stored counts: they are dropped only when a token that was set
  // becomes null.
  overlay.setToken(null);
  overlay.setToken('token');
  await settle();
  return overlay;
}

test('only the last opening leaves a target, and closing keeps the messenger mounted', async () => {
  const { get, actions } = await signedIn();
  actions.openConversation('u-noor');
  actions.openWithShareCode('code');
  expect(get()).toMatchObject({ visible: true, openConversationPeerId: null, inboundShareCode: 'code', openNonce: 2 });
  actions.close();
  // Closing leaves the target and the nonce alone; the next opening clears the one and raises the
  // other.
  expect(get()).toMatchObject({ visible: false, hasOpened: true, inboundShareCode: 'code', openNonce: 2 });
  actions.open();
  expect(get()).toMatchObject({ visible: true, inboundShareCode: null, openNonce: 3 });
});

test('once its page has ended, it covers nothing any more', async () => {
  const { actions } = await signedIn();
  stop();
  // Stopping has cleared the token, so this returns before it can tell order that the messenger is
  // open.
  actions.openConversation('u-noor');
  expect(order.get().layer).toBe('stack');
});

test('a call gives back what it covered, and a page that has to be seen closes the messenger', async () => {
  const { get, actions } = await signedIn();
  const inFront = () => [get().visible, order.get().inSight];
  actions.followCall('ringing');
  // The phase alone shows nothing: as long as the messenger is not visible, order hears "closed"
  // even while a call rings.
  expect(inFront()).toEqual([false, 'page']);
  actions.showCall();
  expect(inFront()).toEqual([true, 'urgent']);
  actions.followCall('taken');
  expect(inFront()).toEqual([true, 'safety']);
  // Closes the messenger but leaves the phase at "taken", which is why showCall can bring the call
  // back.
  order.uncoverStack();
  expect(inFront()).toEqual([false, 'page']);
  actions.showCall();
  actions.followCall('ended');
  // A call that has ended still shows its page, but weighs no more than Messages does.
  expect(inFront()).toEqual([true, 'page']);
  actions.followCall('none');
  expect(get().visible).toBe(false);

  actions.open();
  actions.showCall();
  actions.followCall('none');
  // The user had opened it herself, so the end of the call takes away only the call's own reason
  // to show it.
  expect(get().visible).toBe(true);
});

test('answers to shouts wait until the messenger has taken them, whatever else opens it meanwhile', async () => {
  const { get, actions, setToken } = await signedIn();
  const answer = (postRef: string) => ({ peerId: 'u-noor', peerHandle: 'noor', postRef, firstMessage: 'Hello' });
  actions.open(answer('a'));
  actions.close();
  actions.open(answer('b'));
  // Sets a conversation as target, yet the oldest waiting answer stays in inboundThread beside it.
  actions.openConversation('u-theo');
  actions.open();
  expect(get().inboundThread).toEqual(answer('a'));
  actions.clearInboundThread();
  expect(get().inboundThread).toEqual(answer('b'));
  actions.clearInboundThread();
  expect(get().inboundThread).toBeNull();
  actions.open(answer('c'));
  // The waiting answers belong to the user who leaves, so "c" must not reach the next one.
  setToken(null);
  setToken('another');
  actions.open();
  expect(get().inboundThread).toBeNull();
});

test('the badges count the feed until the messenger itself has counted', async () => {
  const items = [item('messages.new_message'), item('messages.new_message', false), item('shout.answer_received')];
  jest.mocked(getFeed).mockResolvedValue({ items });
  const { get, actions } = await signedIn();
  expect(get().unread).toEqual({ messages: 1, shoutAnswers: 1 });
  // From here on the feed is no longer counted; otherwise opening would bring back the 1 and 1 it
  // still lists.
  actions.reportBadgeCounts(0, 0);
  actions.open();
  await settle();
  expect(get().unread).toEqual({ messages: 0, shoutAnswers: 0 });
});

test('what arrives while the app is open counts at once, and the feed again when the app comes back', async () => {
  const { get } = await signedIn();
  const receive = jest.mocked(push.onReceived).mock.lastCall?.[0];
  for (const event_type of ['messages.new_message', 'shout.answer_received', 'alarm']) receive?.({ event_type });
  expect(get().unread).toEqual({ messages: 1, shoutAnswers: 1 });

  jest.mocked(getFeed).mockResolvedValue({ items: [item('messages.new_message'), item('messages.new_message')] });
  jest.mocked(onAppActive).mock.lastCall?.[0](true);
  await settle();
  // The feed's count replaces what the pushes had added: 2 messages, not 1 + 2, and no answer.
  expect(get().unread).toEqual({ messages: 2, shoutAnswers: 0 });

  // An answer that was on its way when a push arrived does not hide it.
  jest.mocked(getFeed).mockResolvedValueOnce({ items: [] });
  jest.mocked(onAppActive).mock.lastCall?.[0](true);
  // Lets the count get past its first await and note the unread counts before the push changes
  // them. Seeing them changed, it asks the feed again and finds 2 instead of the 0 of the first
  // answer.
  await Promise.resolve();
  receive?.({ event_type: 'messages.new_message' });
  await settle();
  expect(get().unread.messages).toBe(2);
});

test('after a start the last own counts show, and what the feed lists since then', async () => {
  (await signedIn()).actions.reportBadgeCounts(4, 0);
  jest.mocked(getFeed).mockRejectedValue(new Error('offline'));
  expect((await signedIn()).get().unread).toEqual({ messages: 4, shoutAnswers: 0 });

  // She has read the older one in the messenger, of which the feed knows nothing.
  const items = [item('messages.new_message', true, Date.now() - 60_000), item('messages.new_message')];
  jest.mocked(getFeed).mockResolvedValue({ items });
  const { get, setToken } = await signedIn();
  // 4 stored plus the 1 item newer than that count; the one from a minute earlier is left out.
  expect(get().unread).toEqual({ messages: 5, shoutAnswers: 0 });
  setToken(null);
  setToken('another');
  await settle();
  // The first user's counts are gone and their time is back at 0, so both items count: 0 + 2.
  expect(get().unread).toEqual({ messages: 2, shoutAnswers: 0 });
});

test.each([-5, 5])('a phone’s clock that was %i hours off changes no badge', async (hours) => {
  const now = Date.now();
  const tell = (phoneTime: number) => noteAnswerDate(new Date(now).toUTCString(), phoneTime, phoneTime);
  const clock = jest.spyOn(Date, 'now').mockReturnValue(now + hours * 3_600_000);
  tell(Date.now());
  (await signedIn()).actions.reportBadgeCounts(0, 0);
  clock.mockRestore();
  tell(now);

  const items = [-60_000, 60_000].map((since) => item('messages.new_message', true, now + since));
  jest.mocked(getFeed).mockResolvedValue({ items });
  // Only the item from a minute after the count is new. Had the count been stamped with the
  // phone's own time, 5 hours ahead would give 0 and 5 hours behind would give 2.
  expect((await signedIn()).get().unread.messages).toBe(1);
});

test('the end of the session takes the messenger and its badges away', async () => {
  const { get, actions, setToken } = await signedIn();
  actions.open();
  actions.reportBadgeCounts(4, 2);
  setToken(null);
  // Comes without a token, as when a lookup finishes after the session has ended, and must not
  // mount the messenger again.
  actions.openConversation('u-noor');
  await settle();
  expect(get()).toMatchObject({ visible: false, hasOpened: false, unread: { messages: 0, shoutAnswers: 0 } });
});

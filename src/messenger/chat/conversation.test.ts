/*
 * Plays one-to-one chats through between phones opened in one shared world, whose relay faults,
 * clock and connections the tests steer. A test acts through `chat`, then polls with `until`,
 * because delivery is asynchronous; the fixed waits leave time for something unwanted to show up.
 * The small helpers read rows with `messagesFor`, so they see what a screen would see. `noor` and
 * `theo` are opened anew before each test, and a test that moves an account to another phone may
 * assign to `theo`, so that the helpers follow.
 */
import { wait } from '#/base/wait';
import { readValue } from '#/platform/sweep';
import { Encryptor } from '../core/crypto/manager/encryptor';
import { openWorld, type Person, until } from './testing/people';

let world: Awaited<ReturnType<typeof openWorld>>;
let noor: Person;
let theo: Person;
// One world serves the whole file. Warnings stay silenced throughout, so take the mock out to see
// them when a test fails.
beforeAll(async () => {
  world = await openWorld();
  jest.spyOn(console, 'warn').mockImplementation(() => {});
});
beforeEach(async () => {
  [noor, theo] = [await world.open('noor'), await world.open('theo')];
});
afterEach(() => world.reset());
afterAll(() => world.close());

/**
 * `bytes` counts the decoded content: 300,000 bytes become 400,000 base64 characters. The type
 * carries a parameter, which the receiving side is expected to have dropped.
 */
const photo = (bytes: number) => ({ mime: 'image/png; x=1', b64: Buffer.alloc(bytes, 7).toString('base64') });
const from = (reader: Person, writer: Person) => reader.chat.messagesFor(writer.userId);
/**
 * Looks for the exact text among all rows of the thread, the reader's own included, so a text has
 * to be unique within its test to prove an arrival. The default people are read at each call and
 * therefore follow a reassigned `theo`.
 */
const arrived = (text: string, reader = theo, writer = noor) =>
  until(`"${text}" is there`, () => from(reader, writer).some((row) => row.text === text));
/**
 * Speaks of the last row, whoever wrote it, and is undefined for an empty thread. Once an answer
 * has come in, it no longer tells about the writer's own text.
 */
const status = (writer: Person, reader: Person) => from(writer, reader).at(-1)?.status;

/**
 * Writing back accepts the peer, so afterwards both sides list a conversation and not a request.
 * Each thread then holds two rows, on which later counts rely; receipts may still be under way.
 */
async function meet() {
  noor.chat.send(theo.userId, 'hello');
  await arrived('hello');
  theo.chat.send(noor.userId, 'hi');
  await arrived('hi', noor, theo);
}

test('a text goes from one phone to another, and its row says how far it came', async () => {
  noor.chat.send(theo.userId, ' hello ');
  // Read without waiting: the row is there, trimmed, before anything has left the phone.
  expect(from(noor, theo)).toMatchObject([{ text: 'hello', out: true, status: 'sending' }]);
  noor.chat.send(theo.userId, '  ');
  expect(noor.chat.conversations()).toHaveLength(1);
  await arrived('hello');
  expect(theo.chat.conversations()).toEqual([]);
  // Theo has neither answered nor accepted, so the thread is a request. One unread row also shows
  // that the blank text was not delivered before this one.
  expect(theo.chat.requests()).toMatchObject([{ preview: 'hello', unread: 1 }]);
  await until('it reads delivered', () => status(noor, theo) === 'delivered');

  // Looking at a request must not tell the writer that it was read. The short wait gives a wrong
  // receipt the time to arrive.
  theo.chat.markRead(noor.userId);
  await wait(100);
  expect(status(noor, theo)).toBe('delivered');
  theo.chat.acceptRequest(noor.userId);
  noor.chat.send(theo.userId, 'still there?');
  await arrived('still there?');
  // One look after accepting covers both rows, including the one that was seen while the thread
  // was a request.
  theo.chat.markRead(noor.userId);
  await until('both read read', () => from(noor, theo).every((row) => row.status === 'read'));

  await until('the handle is known', () => theo.chat.handleFor(noor.userId) === '@noor');
  // After a restart the handle, the preview and the read position can only come from what the
  // phone has stored.
  await theo.restart();
  expect(theo.chat.conversations()).toMatchObject([{ handle: '@noor', preview: 'still there?', unread: 0 }]);
});

test('a pasted book goes in parts, which are small enough for the relay', async () => {
  // One repetition is 8 UTF-16 units but 18 bytes in UTF-8, so the book is about 480,000 units
  // long and 1,080,000 bytes large. A limit measured by `length` would misjudge it by more than
  // half.
  const book = '🥪 ข้าว '.repeat(60_000).trim();
  noor.chat.send(theo.userId, book);
  noor.chat.send(theo.userId, 'the end');
  await arrived('the end');
  // The last row is the closing text; its arrival stands for that of the parts, which were sent
  // before it.
  const parts = from(theo, noor).slice(0, -1);
  expect(parts.length).toBeGreaterThan(1);
  // Joining with spaces gives back the book only if every cut fell on a space, and not inside a
  // word or an emoji.
  expect(parts.map(({ text }) => text).join(' ')).toBe(book);
});

test('a photo arrives whole, and one that is too large stays behind as failed', async () => {
  const small = photo(300_000);
  noor.chat.sendMedia(theo.userId, small, false, true);
  await until('the photo is there', () => from(theo, noor).length === 1);
  const [row] = from(theo, noor);
  expect(row).toMatchObject({ text: '', forwarded: true, media: { mime: 'image/png', size: 300_000 } });
  expect(row?.media && (await theo.chat.readMedia(row.media))).toEqual({ mime: 'image/png', b64: small.b64 });
  // A single file remains, so the transfer leaves no pieces beside the finished photo.
  expect(theo.phone.files.size).toBe(1);

  // The limit is 4 × 1024 × 1024 = 4,194,304 bytes. One byte more fails at once, hence no waiting
  // here, while a photo of exactly the limit must pass. Only that one adds a second row on theo's
  // side.
  noor.chat.sendMedia(theo.userId, photo(4_194_305));
  expect(status(noor, theo)).toBe('failed');
  noor.chat.sendMedia(theo.userId, photo(4_194_304));
  await until('the largest photo is there', () => from(theo, noor).length === 2);
}, 60_000);

test('a photo arrives whole although the line changes while it leaves', async () => {
  await meet();
  // Taken before the spy is set; looked up inside the mock, it would be the mock itself, which
  // would call itself without end.
  const { encryptToDevices } = Encryptor.prototype;
  const slow = jest.spyOn(Encryptor.prototype, 'encryptToDevices').mockImplementation(async function (
    this: Encryptor,
    ...args
  ) {
    // Slows each encryption, so that the sending is stretched and the renewal below can fall into
    // the middle of it.
    await wait(250);
    return encryptToDevices.apply(this, args);
  });
  await world.control('relay/lose');
  noor.chat.sendMedia(theo.userId, photo(1_000_000));
  await wait(600);
  // Both ends renew, so neither the sender nor the receiver can count on the connection with which
  // the photo began.
  for (const { auth } of [noor, theo]) auth.actions.relayRenew();
  await until('it has left', () => status(noor, theo) === 'sent');
  slow.mockRestore();
  await until('the photo is there', () => from(theo, noor).some(({ media }) => media !== undefined));
});

test('the parts of a photo outlive a restart between them', async () => {
  await meet();
  // While theo is away the whole photo leaves noor's phone, so the faults set below disturb only
  // his receiving.
  theo.auth.setActive(false);
  noor.chat.sendMedia(theo.userId, photo(500_000));
  await until('it has left', () => status(noor, theo) === 'sent');
  await world.control('relay/faults', { cut: 0.7 });
  theo.auth.setActive(true);
  // A file without a finished row means that some of the photo is stored. Restarting earlier would
  // test nothing, as there would be no part to lose.
  await until('a part is kept', () => theo.phone.files.size > 0);
  await theo.restart();
  await world.control('relay/faults', {});
  await world.control('relay/disconnect');
  await until('the photo is there', () => from(theo, noor).some((row) => row.media?.size === 500_000));
  // Waits for pending writes before counting. One file is left: the photo itself, with its parts
  // cleared away.
  await theo.engine.stored();
  expect(theo.phone.files.size).toBe(1);
});

test('a text opens once where it was meant to, and leaves nothing behind', async () => {
  await meet();
  noor.chat.send(theo.userId, 'only once', true);
  await arrived('only once');
  // The id is the same on both phones, which is why it also serves to open noor's copy below.
  const id = from(theo, noor).at(-1)?.id ?? '';
  expect(theo.chat.conversations()[0]).toMatchObject({ previewKind: 'messageOnce' });
  theo.chat.openOneTime(noor.userId, id);
  // Opening empties the stored row in the same step, so the text cannot be read from the thread
  // again.
  expect(from(theo, noor).at(-1)).toMatchObject({ text: '', spent: true });
  // Opening alone brings the read receipt; `markRead` is not called here.
  await until('it reads read', () => status(noor, theo) === 'read');
  // On the sender's side opening has no effect, and the own copy keeps its text.
  noor.chat.openOneTime(theo.userId, id);
  expect(from(noor, theo).at(-1)?.text).toBe('only once');
});

test('messages disappear on both phones when their time is up', async () => {
  await meet();
  noor.chat.setTimer(theo.userId, 1);
  noor.chat.send(theo.userId, 'soon gone');
  await arrived('soon gone');
  // Two rows are what `meet` left. They were written before the timer was set and must outlast it.
  const isGone = ({ chat }: Person, peer: Person) => chat.messagesFor(peer.userId).length === 2;
  await until('it is gone', () => isGone(noor, theo) && isGone(theo, noor));
});

// Two ways in which receipts get stuck: the answer that they need is so slow that the app ends
// first, or it is an error. In the second case the phone gets 300 ms to run into the error, then
// the rule goes and a new connection gives it a reason to try again.
test.each([
  ['the app has ended before they could leave', { delayMs: 300 }, () => theo.restart()],
  [
    'the device list could not be read',
    { status: 503 },
    async () => {
      await wait(300);
      await world.standIn.ask('DELETE', '/control/rules');
      theo.auth.setActive(false);
      theo.auth.setActive(true);
    },
  ],
])('receipts follow when %s', async (_, fault, goOn) => {
  await meet();
  theo.auth.setActive(false);
  // The texts pile up while theo is away and reach him in one go, so that many receipts are due
  // when the fault strikes.
  for (let count = 0; count < 10; count += 1) noor.chat.send(theo.userId, `text ${count}`);
  await until('all have left', () => from(noor, theo).every((row) => row.status !== 'sending'));
  // The path names noor's devices: it is theo's phone that asks for them when it wants to send her
  // receipts.
  await world.control('rules', { path: `/messenger/messages/devices/${noor.userId}/bundles`, ...fault });
  theo.auth.setActive(true);
  await arrived('text 9');
  await goOn();
  // Skips theo's "hi", which is not noor's to have delivered.
  await until('all read delivered', () => from(noor, theo).every((row) => !row.out || row.status === 'delivered'));
});

test('subjects and typing reach the other side, and stop when they are over', async () => {
  await meet();
  noor.chat.setSubject(theo.userId, 'Friday');
  noor.chat.sendTyping(theo.userId);
  await until('the subject is there', () => theo.chat.subjectFor(noor.userId)?.subject === 'Friday');
  expect(theo.chat.subjectFor(noor.userId)).toMatchObject({ origin: 'hand', by: 'them' });
  await until('typing shows', () => theo.chat.typingFor(noor.userId));
  noor.chat.send(theo.userId, 'done');
  await arrived('done');
  // Checked without waiting, so the arriving text itself has to end the typing sign, not a timeout
  // that runs out later.
  expect(theo.chat.typingFor(noor.userId)).toBe(false);
});

test('a text that waited over night shows when it was written, and stands where it arrived', async () => {
  await meet();
  theo.auth.setActive(false);
  const hour = 60 * 60 * 1000;
  // Moving the clock puts eight hours between sending and arrival without waiting for them.
  await world.control('clock', { offsetMs: -8 * hour });
  noor.chat.send(theo.userId, 'Are you home?');
  await until('it has left', () => status(noor, theo) === 'sent');
  await world.control('clock', { offsetMs: 0 });
  theo.auth.setActive(true);
  await arrived('Are you home?');
  // `shownAt` is the time of writing and `ts` that of arrival, by which lists are sorted. Rounding
  // to hours absorbs the seconds that the test takes, and a missing time becomes 0, which fails
  // the comparison clearly.
  const [{ shownAt = 0, ts = 0 } = {}] = theo.chat.conversations();
  expect([shownAt, ts].map((time) => Math.round((Date.now() - time) / hour))).toEqual([8, 0]);
});

test('a text counts as unread although the clock was set back after the last look', async () => {
  await meet();
  const unread = () => theo.chat.conversations()[0]?.unread;
  theo.chat.markRead(noor.userId);
  expect(unread()).toBe(0);
  const realNow = Date.now;
  // `realNow` is saved first, or the mock would call itself. With the last look at 12:00 the text
  // arrives at 11:00 by this clock; comparing the two plain times would count it as read.
  const clock = jest.spyOn(Date, 'now').mockImplementation(() => realNow() - 3_600_000);
  noor.chat.send(theo.userId, 'later');
  await arrived('later');
  expect(unread()).toBe(1);
  // The look must also catch up with a row while the clock is still behind the earlier look.
  theo.chat.markRead(noor.userId);
  expect(unread()).toBe(0);
  clock.mockRestore();
});

test('whoever switched receipts off neither sends nor sees that something was read', async () => {
  await meet();
  // Written straight into theo's records while the app runs, so the setting has to take effect
  // without a restart.
  await theo.phone.records.savePlain('readReceipts', false);
  theo.chat.markRead(noor.userId);
  // Noor's receipts are still on. Hers does go out for theo's "hi", and his phone must not show
  // it.
  noor.chat.markRead(theo.userId);
  noor.chat.send(theo.userId, 'last');
  await arrived('last');
  theo.chat.markRead(noor.userId);
  await until('it reads delivered', () => status(noor, theo) === 'delivered');
  await wait(200);
  const own = [...from(noor, theo), ...from(theo, noor)].filter(({ out }) => out);
  // The three are noor's "hello" and "last", and theo's "hi".
  expect(own.map((row) => row.status)).toEqual(['delivered', 'delivered', 'delivered']);
});

test('what a blocked person writes never shows, also where the back end does not know of the block', async () => {
  await meet();
  const path = '/messenger/messages/block';
  // The back end refuses the block once, so it goes on passing noor's messages along and theo's
  // phone has to drop them by itself.
  await world.control('rules', { path, status: 503, times: 1 });
  await theo.chat.blockPeer(noor.userId);
  expect(theo.chat.blockedList()).toMatchObject([{ peerId: noor.userId, handle: '@noor' }]);
  noor.chat.send(theo.userId, 'hey');
  noor.chat.setSubject(theo.userId, 'Friday');
  await until('it has left', () => status(noor, theo) === 'sent');
  await wait(300);
  // Noor's row stays at sent: a delivery receipt would tell her that the phone still takes in her
  // messages.
  expect([from(theo, noor), theo.chat.subjectFor(noor.userId), status(noor, theo)]).toEqual([[], undefined, 'sent']);
  // Dropped messages must still be taken off the relay. Left waiting there, they could turn up
  // after the unblocking.
  expect((await world.waitingFrames()).length).toBe(0);

  await theo.chat.unblock(noor.userId);
  noor.chat.send(theo.userId, 'and now?');
  await arrived('and now?');
  // Blocking has undone the acceptance that `meet` brought about, so the thread starts over as a
  // request.
  expect(theo.chat.requests()).toHaveLength(1);
});

// The removals are functions because the table is built before `beforeEach` has opened any phone.
test.each([
  ['blocked', () => noor.chat.blockPeer(theo.userId)],
  ['deleted', () => noor.chat.deleteConversation(theo.userId)],
])('a text that waits for a connection goes nowhere once its chat is %s', async (_, remove) => {
  await meet();
  noor.auth.setActive(false);
  noor.chat.send(theo.userId, 'I am at home');
  // The text must have got this far before the removal, so that there is something waiting to be
  // withdrawn.
  await until('it waits', () => status(noor, theo) === 'sent');
  await remove();
  noor.auth.setActive(true);
  await noor.chat.unblock(theo.userId);
  noor.chat.send(theo.userId, 'hello again');
  // The newer text serves as a marker: had the older one still been queued, it should have come
  // first.
  await arrived('hello again');
  expect(from(theo, noor).map(({ text }) => text)).not.toContain('I am at home');
});

// Goes through three cases in turn: neither saved nor in a common group, saved but not accepted,
// and both saved and accepted. Only the last keeps the thread out of the requests.
test('a deleted conversation begins anew as a request, unless its person was accepted and stays saved', async () => {
  await meet();
  await theo.chat.deleteConversation(noor.userId);
  noor.chat.send(theo.userId, 'again');
  await arrived('again');
  expect([theo.chat.conversations(), theo.chat.requests()]).toMatchObject([[], [{ preview: 'again' }]]);

  await until('her handle is known again', () => theo.chat.handleFor(noor.userId) === '@noor');
  theo.chat.savePerson(noor.userId, 'Noor');
  // Members of a common group stay known.
  theo.chat.createGroup([noor.userId]);
  await theo.restart();
  // Neither saving a person nor sharing a group counts as accepting.
  expect(theo.chat.requests()).toHaveLength(1);
  await theo.chat.deleteConversation(noor.userId);
  expect([theo.chat.nameFor(noor.userId), theo.chat.handleFor(noor.userId)]).toEqual(['Noor', '@noor']);
  await theo.restart();
  noor.chat.send(theo.userId, 'once more');
  await arrived('once more');
  expect(theo.chat.requests()).toMatchObject([{ preview: 'once more' }]);

  theo.chat.acceptRequest(noor.userId);
  await theo.chat.deleteConversation(noor.userId);
  noor.chat.send(theo.userId, 'are you there?');
  await arrived('are you there?');
  expect([theo.chat.conversations(), theo.chat.requests()]).toMatchObject([[{ handle: '@noor' }], []]);
});

test('who is blocked keeps the name in a common group', async () => {
  await meet();
  // Blocking can only keep a handle that has been learned, so the test waits for it first.
  await until('the handle is known', () => noor.chat.handleFor(theo.userId) === '@theo');
  noor.chat.createGroup([theo.userId]);
  await noor.chat.blockPeer(theo.userId);
  expect(noor.chat.handleFor(theo.userId)).toBe('@theo');
});

test('a text that cannot go fails, and goes by a tap', async () => {
  noor.chat.send('u-nobody', 'hello?');
  await until('it failed', () => noor.chat.messagesFor('u-nobody')[0]?.status === 'failed');

  // Both addresses from which theo's keys can be read answer with an error; leaving one open might
  // let the text through.
  const path = `/messenger/messages/devices/${theo.userId}/bundles`;
  await world.control('rules', { path, status: 503 });
  await world.control('rules', { path: `/messenger/keys/${theo.userId}`, status: 503 });
  noor.chat.send(theo.userId, 'hello');
  await until('it failed', () => status(noor, theo) === 'failed');
  await world.standIn.ask('DELETE', '/control/rules');
  // The restart shows that the failed row is stored with its text and can be sent again from
  // there.
  await noor.restart();
  noor.chat.retry(theo.userId, from(noor, theo)[0]?.id ?? '');
  await arrived('hello');
});

test('a new phone of the peer is told of before its first message', async () => {
  await meet();
  // Kept apart because `theo` goes on naming the closed phone here, while `next` is the new one of
  // the same account.
  const { userId } = theo;
  await theo.close();
  const next = await world.open('theo');
  next.chat.send(noor.userId, 'new phone');
  await arrived('new phone', noor, next);
  // The order matters: the reader learns of the change before reading what the new phone wrote.
  expect(noor.chat.messagesFor(userId).slice(-2)).toMatchObject([{ system: 'phoneChanged' }, { text: 'new phone' }]);
  expect(noor.chat.safetyFor(userId)).toMatchObject({ state: 'unchecked', changes: [expect.any(Number)] });
  noor.chat.send(userId, 'hello there');
  await arrived('hello there', next);
});

test('a text that has left stays with the phone for which it was written', async () => {
  await meet();
  const { userId } = theo;
  await theo.close();
  // No new phone exists yet, so the text can only be written for the one that has just closed.
  noor.chat.send(userId, 'Come over');
  await until('it has left', () => status(noor, theo) === 'sent');
  theo = await world.open('theo');
  theo.chat.send(noor.userId, 'new phone');
  await arrived('new phone', noor, theo);
  noor.chat.send(userId, 'Is it you?');
  await arrived('Is it you?');
  await wait(1500);
  // After time enough for a second attempt, the exact list also rules out a placeholder row, whose
  // text would not match.
  expect(from(theo, noor).map(({ text }) => text)).toEqual(['new phone', 'Is it you?']);
});

test('what somebody wrote before changing phones is read, with a notice', async () => {
  noor.auth.setActive(false);
  theo.chat.send(noor.userId, 'I am at 12 High Street');
  await until('it has left', () => status(theo, noor) === 'sent');
  await theo.close();
  theo = await world.open('theo');
  // The new phone has to hold the account before noor returns, so that she meets the change and
  // the old phone's text together.
  await until('the new phone has taken over', () => theo.auth.get().status === 'online');
  await wait(500);
  noor.auth.setActive(true);
  await arrived('I am at 12 High Street', noor, theo);
  expect(from(noor, theo)).toMatchObject([{ system: 'phoneChanged' }, { text: 'I am at 12 High Street' }]);
});

test('a phone whose place another one has taken says so, and claims nothing to be sent', async () => {
  await theo.close();
  // Kept in a variable because the test changes it later, and the running phone has to see the new
  // value.
  const seams = { openNonce: 1 };
  theo = await world.open('theo', seams);
  await meet();
  const next = await world.open('theo');
  await until('the old phone knows', () => theo.chat.bootstrapFailed);
  theo.chat.send(noor.userId, 'from the old phone');
  await wait(500);
  // The replaced phone must leave its text at sending, since it has no way to hand it over.
  expect([status(theo, noor), next.chat.bootstrapFailed]).toEqual(['sending', false]);
  // Its owner opens the messenger there once more.
  seams.openNonce = 2;
  // The text written while the phone was replaced has been kept, and leaves once the phone takes
  // the account back.
  await arrived('from the old phone', noor, theo);
  await until('the new phone knows', () => next.chat.bootstrapFailed);
  await until('the old phone works again', () => !theo.chat.bootstrapFailed);
}, 60_000);

test('a phone that starts out of sight leaves the account to another one until it is opened', async () => {
  await meet();
  const onMuteChanged = jest.fn();
  const next = await world.open('theo', { openNonce: 0, onMuteChanged });
  await wait(500);
  noor.chat.send(theo.userId, 'still there?');
  await arrived('still there?');
  // The newcomer stays at connecting instead of taking over, and the phone in use notices nothing.
  expect([theo.chat.bootstrapFailed, next.auth.get().status]).toEqual([false, 'connecting']);
  // The back end has one list of muted conversations for the account.
  expect(onMuteChanged).not.toHaveBeenCalled();
  next.auth.holdAccount();
  await until('the old phone knows', () => theo.chat.bootstrapFailed);
  noor.chat.send(theo.userId, 'and there?');
  await arrived('and there?', next);

  await next.close();
  // With no other phone on the account there is nobody to yield to, so the same start goes online
  // unasked.
  const first = await world.open('ploy', { openNonce: 0 });
  await until('nobody else holds the account', () => first.auth.get().status === 'online');
});

test('a phone that had been replaced is there again as soon as it has taken over', async () => {
  const next = await world.open('theo');
  await until('the old phone knows', () => theo.chat.bootstrapFailed);
  // The relay has refused it before the chats are open.
  await theo.restart(200);
  await until('the new phone knows', () => next.chat.bootstrapFailed);
  noor.chat.send(theo.userId, 'are you there?');
  await arrived('are you there?');
  // The text may arrive before the flag clears, hence a wait of its own.
  await until('it says no more that it is replaced', () => !theo.chat.bootstrapFailed);
});

test('a wipe leaves an empty messenger that people can write to', async () => {
  await meet();
  await theo.chat.wipe();
  expect([theo.chat.conversations(), theo.chat.people(), theo.chat.groupsEnabled]).toEqual([[], [], false]);
  // Noor's phone still counts on the earlier exchange, although theo's side of it has been erased.
  noor.chat.send(theo.userId, 'hello again');
  await arrived('hello again');
});

test('once the start has finished a wipe that was cut short, people can write to the empty messenger', async () => {
  await meet();
  await theo.close();
  const { values, files } = theo.phone;
  // Only values that belong to messages go. What other owners have stored stays, as when a wipe
  // stops halfway.
  for (const name of values.keys()) if (readValue(name).owner === 'messages') values.delete(name);
  files.clear();
  await theo.restart();
  expect([theo.chat.conversations(), theo.chat.people()]).toEqual([[], []]);
  noor.chat.send(theo.userId, 'hello again');
  await arrived('hello again');
});

test('a wipe resets the settings before its mark, since the start erases nothing but messages for it', async () => {
  theo.chat.setCallForceRelay(true);
  const { values } = theo.phone;
  const { set } = values;
  let relayAtMark: string | undefined;
  // Notes what the setting is at the moment when the mark is written, then stores as usual. Were
  // the mark first and the app to end there, the next start would clear the messages and leave the
  // setting at true.
  values.set = function (key, value) {
    if (key.startsWith('wipeUnfinished')) relayAtMark = values.get('callForceRelay');
    return set.call(this, key, value);
  };
  await theo.chat.wipe();
  expect(relayAtMark).toBe('false');
});

test('a write that fails does not stop a wipe', async () => {
  await meet();
  const { set } = theo.phone.values;
  theo.phone.values.set = function (key, value) {
    // Only the record of peers refuses to be written; the other writes go through.
    if (key.endsWith(':peers')) throw new Error('the phone is full');
    return set.call(this, key, value);
  };
  await theo.chat.wipe();
  expect(theo.chat.conversations()).toEqual([]);
  // Writing works again before the restart, which must not bring back anything from the record
  // that could not be overwritten.
  theo.phone.values.set = set;
  await theo.restart();
  expect(theo.chat.conversations()).toEqual([]);
  expect(theo.chat.handleFor(noor.userId)).toBe('Someone');
});

test.each([
  ['begins a conversation under Shouts', false],
  ['leaves an earlier conversation under Messages', true],
])('the answer to a shout %s', async (_, haveMet) => {
  if (haveMet) await meet();
  noor.chat.acceptShoutThread({ peerId: theo.userId, peerHandle: '@theo', firstMessage: 'Is it free?', postRef: 'p' });
  await arrived('Is it free?');
  // Needed in the first case only; after `meet` noor is accepted already. There `fromShout` must
  // stay false, although the same shout is answered.
  theo.chat.acceptRequest(noor.userId);
  expect(theo.chat.conversations()).toMatchObject([{ userId: noor.userId, fromShout: !haveMet }]);
});

test('whether a shout is still there is looked up after each start, and later only while its card is missing', async () => {
  const onResolveShoutPost = jest
    .fn()
    .mockReturnValue({ status: 'live', typeLabel: 'Stay', headline: 'Flat in Leith' });
  const ploy = await world.open('ploy', { onResolveShoutPost });
  noor.chat.acceptShoutThread({ peerId: ploy.userId, peerHandle: '@ploy', firstMessage: 'Is it free?', postRef: 'p' });
  // Coming to the foreground sets off a round of look-ups; the card is read right after it.
  const statusAfterARound = () => {
    ploy.engine.onForeground();
    return ploy.chat.shoutCardFor(noor.userId)?.status;
  };
  await until('it has a card', () => statusAfterARound() === 'live');
  const realNow = Date.now;
  const clock = jest.spyOn(Date, 'now').mockImplementation(() => realNow() + 120_000);
  onResolveShoutPost.mockReturnValue({ status: 'removed' });
  // Two minutes on, the answer would be removed, but a card that is present is not looked up again
  // until the next start.
  expect(statusAfterARound()).toBe('live');
  await ploy.restart();
  await until('it reads removed', () => statusAfterARound() === 'removed');
  clock.mockRestore();
});

test('a photo that is too large for one connection, since it goes to several devices, goes on with the next', async () => {
  await meet();
  const devices = [await world.linkDevice(noor), await world.linkDevice(theo)];
  const haveText = () => devices.every(({ envelopes }) => JSON.stringify(envelopes).includes('A photo follows'));
  // Until the desktops are known, a text goes to the phone alone.
  while (!haveText()) {
    noor.chat.send(theo.userId, 'A photo follows');
    await wait(200);
  }
  // Well below the size limit for one photo, but three devices need a copy: theo's phone and both
  // linked ones. That makes 3 × 1,950,000 = 5,850,000 bytes before any encoding.
  noor.chat.sendMedia(theo.userId, photo(1_950_000));
  await until('it is there', () => from(theo, noor).at(-1)?.media !== undefined);
});

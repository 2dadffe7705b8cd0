import { wait } from '#/base/wait';
import { until } from '#/testing/until';
import { startForTest, type TestServer } from '../../../standin/testing.ts';
import type { CryptoManager } from './crypto/cryptoManager';
import type { OwnMessage } from './deliveries';
import { receiptEnvelope, senderKeyEnvelope } from './envelope';
import { createEnvelopeSender } from './envelopeSender';
import type { RelaySendOptions } from './relay';
import { createPerson, type Meeting, type TestPerson } from './testing/people';
import { createTestPhone } from './testing/phone';

let standIn: TestServer;
let meeting: Meeting;
let noor: TestPerson;
let theo: TestPerson;

beforeAll(async () => {
  standIn = await startForTest();
  meeting = {
    url: `${standIn.server.url}/messenger`,
    async token(username) {
      const ask = await standIn.as(username);
      return (await ask('POST', '/launcher/handoff-token', { targetApp: 'messenger' })).body.token;
    },
  };
});
beforeEach(async () => {
  // The tests share one server, so its state is reset before people are created on it.
  await standIn.ask('POST', '/control/reset');
  // Noor puts a silent connection to the test after half a second instead of the usual 20, so that
  // a dead one is noticed while the test runs.
  [noor, theo] = [await createPerson(meeting, 'noor', { silenceLimit: 500 }), await createPerson(meeting, 'theo')];
  // This text counts in the tests below: with two more, theo.shown has to reach 3.
  await noor.write(theo.userId, 'hello');
  await until(() => theo.shown.length === 1);
});
afterEach(() => {
  noor.close();
  theo.close();
});
afterAll(() => standIn.server.close());

/**
 * The pattern is greedy and cuts up to the last colon and space, so a test text must not contain
 * them itself.
 */
const texts = () => theo.shown.map((text) => text.replace(/.*: /, ''));

// The loss is noticed in three ways: the connection ends, the silence limit runs out, or a new
// start finds the texts among the stored deliveries.
test.each([
  ['breaks at last', { forMs: 300 }, async () => {}],
  ['never says so', {}, async () => {}],
  ['is still thought alive when the app ends', {}, () => noor.restart()],
])('what was handed to a dead connection arrives once when it %s', async (_, death, afterwards) => {
  await standIn.ask('POST', '/control/relay/lose', death);
  for (const text of ['one', 'two']) await noor.write(theo.userId, text);
  await afterwards();
  // His connection died as well.
  theo.auth.actions.relayRenew();
  await until(() => theo.shown.length === 3);
  // The wait above stops at the third text. A copy that is sent once too often needs this time to
  // show up in the list.
  await wait(1500);
  expect(texts()).toEqual(['hello', 'one', 'two']);
});

test('a text that is written when the line is back does not overtake those that the dead one has lost', async () => {
  await standIn.ask('POST', '/control/relay/lose', {});
  for (const text of ['Come to 12 High Street', 'Ring twice']) await noor.write(theo.userId, text);
  noor.auth.setActive(false);
  // Written while she is inactive, this text has to queue behind the two lost ones and ahead of
  // the next.
  await noor.write(theo.userId, 'Wait');
  for (const { auth } of [noor, theo]) auth.actions.relayRenew();
  noor.auth.setActive(true);
  await until(() => noor.auth.actions.relayIsOnline());
  // The earlier texts may still wait for their repetition at this moment. This one has the highest
  // number, so isBehindOthers has to hold it back until they have left.
  await noor.write(theo.userId, 'NO, stay away');
  await until(() => theo.shown.length === 5);
  expect(texts()).toEqual(['hello', 'Come to 12 High Street', 'Ring twice', 'Wait', 'NO, stay away']);
});

test('what the relay has is not sent again', async () => {
  // While Theo is inactive no receipt is expected from him, so the word of the relay that it took
  // the text has to be enough to end the delivery.
  theo.auth.setActive(false);
  await noor.write(theo.userId, 'later');
  noor.auth.setActive(false);
  await wait(50);
  noor.auth.setActive(true);
  await wait(1500);
  const { body } = await standIn.ask('GET', '/control/relay/frames');
  // One frame is for "hello" and one for "later"; a third would be a repetition.
  expect(body.sent.filter(({ to }: { to: string }) => to === theo.userId)).toHaveLength(2);
});

test('many texts that a dead connection has lost come again in order, without reading device lists for each', async () => {
  // On a busy machine it takes longer to write them than her connection may stay silent.
  noor.close();
  noor = await createPerson(meeting, 'noor');
  await noor.write(theo.userId, 'hello again');
  await until(() => theo.shown.length === 2);
  await standIn.ask('POST', '/control/relay/lose', {});
  const written = Array.from({ length: 100 }, (_, count) => `text ${count}`);
  for (const text of written) await noor.write(theo.userId, text);
  for (const { auth } of [noor, theo]) auth.actions.relayRenew();
  // Counting starts when the texts are written, so the limit applies to repeating them: fewer than
  // 100 requests for 100 texts, those of both people together.
  const asked = jest.spyOn(globalThis, 'fetch');
  await until(() => theo.shown.length === written.length + 2);
  expect(texts()).toEqual(['hello', 'hello again', ...written]);
  expect(asked.mock.calls.length).toBeLessThan(written.length);
  asked.mockRestore();
});

/** A sender on a connection that takes everything, and says so only when it ends. Some people have no device. */
function createLoneSender({
  unreachable = '',
  carriedBy = 0,
  silenceLimit = 20000,
  devices = [''],
  encryptionTime = 0,
  phone = createTestPhone(),
  isWanted = (): boolean => true,
  resendFile = async (_: OwnMessage): Promise<void> => {},
} = {}) {
  // Where the frames went, in order: the device if it has a name, otherwise the receiver.
  const sent: string[] = [];
  const texts: string[] = [];
  /** The receivers for whom something was encrypted, or was to be. */
  const tried: string[] = [];
  const givenUp: object[] = [];
  const renewedAt: number[] = [];
  // This and goOn are replaced by the sender's own listeners when it subscribes, which lets the
  // fake report what a relay would.
  let confirm = (_: { from: number; until: number }) => {};
  let goOn = () => {};
  let isOnline = true;
  let away = unreachable;
  const relay = {
    relaySend(to: string, text: string, { toDevice }: RelaySendOptions) {
      texts.push(text);
      // The new length is above 0, so the sender is told that the frame has left, whatever becomes
      // of it.
      return sent.push(toDevice || to) > 0;
    },
    relayIsOnline: () => isOnline,
    relayIsRenewing: () => false,
    relayCarriedBy: () => carriedBy,
    relayRenew() {
      renewedAt.push(Date.now());
      // The confirmation has to come before the news of the next connection. The other way round,
      // the sender would first count as lost what this connection took.
      confirm({ from: 0, until: Date.now() });
      goOn();
    },
    subscribeTaken(listener: typeof confirm) {
      confirm = listener;
      return () => {};
    },
    subscribeOnline(listener: typeof goOn) {
      goOn = listener;
      return () => {};
    },
  };
  const manager = {
    // The ciphertext is the envelope itself, so a test can compare it with what was written.
    // Devices in `served` are skipped, and a receiver who is away gets no frames, from which the
    // sender sees that nobody was reached.
    async encryptToDevices(to: string, ciphertext: string, _?: string, __?: object, served: string[] = []) {
      tried.push(to);
      if (encryptionTime > 0) await wait(encryptionTime);
      return {
        frames: devices
          .filter((device) => to !== away && !served.includes(device))
          .map((toDevice) => ({ to, toDevice, ciphertext })),
        isComplete: true,
      };
    },
  };
  const sender = createEnvelopeSender({
    manager: () => manager as unknown as CryptoManager,
    relay: relay as unknown as TestPerson['auth']['actions'],
    records: phone.store.of('noor'),
    userId: 'noor',
    resendFile,
    isWanted,
    onGivenUp: (message) => givenUp.push(message),
    silenceLimit,
  });
  // The sender is not told; it finds out when it asks relayIsOnline before it hands something
  // over.
  const disconnect = () => {
    isOnline = false;
  };
  // Nothing is confirmed here, so whatever left earlier counts as lost and is due again.
  const reconnect = () => {
    isOnline = true;
    goOn();
  };
  const comeBack = () => {
    away = '';
  };
  return { sender, sent, texts, tried, givenUp, renewedAt, disconnect, reconnect, comeBack };
}

test('however many texts are written without a connection, they leave in their order', async () => {
  const { sender, texts, disconnect, reconnect } = createLoneSender();
  disconnect();
  const written = Array.from({ length: 250 }, (_, count) => `text ${count}`);
  // Each call returns although nothing leaves: deliver puts the text off with followLater and
  // reports it as done.
  for (const text of written) await sender.encryptAndRelay('theo', text, { id: text });
  expect(texts).toEqual([]);
  reconnect();
  // This exact number can be observed because a pause follows the first hundred; the other 150
  // come after it.
  await until(() => texts.length === 100);
  await until(() => texts.length === written.length);
  expect(texts).toEqual(written);
  sender.close();
});

test('a text that is deleted while it is being encrypted stays here', async () => {
  const { sender, texts } = createLoneSender({ encryptionTime: 50 });
  const sending = sender.encryptAndRelay('theo', 'I am at home', { id: '1' });
  // After 20 of the 50 milliseconds the delivery exists and its encryption is running. When that
  // ends, deliver looks the delivery up again, finds it gone and sends nothing.
  await wait(20);
  sender.forget(new Set(['1']));
  await sending;
  expect(texts).toEqual([]);
  sender.close();
});

test.each([
  ['goes with the next start if the app ends before', true, ['Help']],
  ['goes nowhere if it is deleted before the next start', false, []],
])('what is to leave a little later %s', async (_, isStillThere, expected) => {
  const phone = createTestPhone();
  const { sender } = createLoneSender({ phone });
  // Not awaited, because `after` does not settle. The delivery is added before `after` is awaited,
  // so the next sender can find it in the records.
  sender.encryptAndRelay('theo', 'Help', { id: '1', after: new Promise(() => {}) });
  await wait(50);
  sender.close();
  phone.restart();
  // The new sender loads the same records and asks isWanted about each delivery that has an id,
  // before it repeats anything.
  const next = createLoneSender({ phone, isWanted: () => isStillThere });
  await wait(1300);
  expect(next.texts).toEqual(expected);
  next.sender.close();
});

test('a message that has to make room for newer ones is reported, so that its row stops reading "sent"', async () => {
  const { sender, givenUp } = createLoneSender();
  await sender.encryptAndRelay('theo', 'key', {});
  // Nothing is confirmed here, so texts that have left stay remembered until there are too many.
  // The key has no id and is not reported; of the texts, the first makes room.
  for (let id = 1; id <= 1001; id += 1) await sender.encryptAndRelay('theo', 'text', { id: String(id), gid: 'ours' });
  expect(givenUp).toEqual([{ to: 'theo', id: '1', groupId: 'ours' }]);
  sender.close();
});

test('a text that was being encrypted when the connection changed follows what the one before has lost', async () => {
  const { sender, texts, reconnect } = createLoneSender({ encryptionTime: 50 });
  await sender.encryptAndRelay('theo', 'Come over', { id: '1' });
  const sending = sender.encryptAndRelay('theo', 'NO, stay away', { id: '2' });
  // The first text is in doubt from here on. It has the lower number, so the second is put off
  // after its encryption instead of being handed over.
  reconnect();
  await sending;
  await until(() => texts.length === 3);
  expect(texts).toEqual(['Come over', 'Come over', 'NO, stay away']);
  sender.close();
});

test.each([
  ['does not wait for a receipt', receiptEnvelope('d', ['1']), ['text']],
  ['waits for a key', senderKeyEnvelope('g', 'noor', { keyId: '1', chainKey: '', n: 0, signPub: '' }), []],
])('a text %s that goes a little later', async (_, before, expected) => {
  const { sender, texts } = createLoneSender();
  // This takes the lower number, so the text has to wait for it unless it is recognised as a
  // receipt.
  sender.sendLater('theo', before, {});
  await sender.encryptAndRelay('theo', 'text', { id: '1' });
  expect(texts).toEqual(expected);
  await until(() => texts.length === 2);
  sender.close();
});

test('many lost messages go a hundred at a time, and none waits for those that cannot go', async () => {
  const { sender, sent, tried } = createLoneSender({ unreachable: 'ploy' });
  for (const to of ['ploy', 'theo']) {
    // Ploy's 200 messages come first and would fill two rounds of a hundred if they were counted
    // although they cannot go.
    for (let id = 1; id <= 200; id += 1) sender.sendLater(to, 'text', { id: String(id) });
  }
  await until(() => sent.length > 0);
  await wait(100);
  expect(sent).toHaveLength(100);
  // Whether she can be reached is asked once a round: while her account is gone, each time takes half a second.
  expect(tried.filter((to) => to === 'ploy')).toHaveLength(1);
  await until(() => sent.length > 100);
  await wait(1500);
  expect(sent).toEqual(Array(200).fill('theo'));
  sender.close();
});

test.each([
  ['in a group, who cannot be reached is asked for once a round', 'night shift', ['1']],
  ['between two people, a photo that cannot go keeps no other back', undefined, ['1', '2']],
])('%s', async (_, gid, expected) => {
  const tried: string[] = [];
  const { sender } = createLoneSender({
    async resendFile({ id }) {
      tried.push(id);
      throw new Error('nobody was reached');
    },
  });
  // Without an envelope it is treated as a file, which goes through resendFile.
  for (const id of ['1', '2']) sender.sendLater('ploy', undefined, { id, gid });
  await until(() => tried.length > 0);
  await wait(100);
  expect(tried).toEqual(expected);
  sender.close();
});

test('a text that cannot go for minutes goes when the back end answers again, without another connection', async () => {
  jest.useFakeTimers();
  const { sender, sent, comeBack } = createLoneSender({ unreachable: 'theo' });
  sender.sendLater('theo', 'text', { id: '1' });
  await jest.advanceTimersByTimeAsync(10 * 60_000);
  expect(sent).toEqual([]);
  comeBack();
  // No connection is reported in this minute, so the sender has to try again by its own timer.
  await jest.advanceTimersByTimeAsync(60_000);
  expect(sent).toEqual(['theo']);
  sender.close();
  jest.useRealTimers();
});

test('a silent connection is renewed although the clock was set back', async () => {
  jest.useFakeTimers();
  const { sender, renewedAt } = createLoneSender();
  sender.encryptAndRelay('theo', 'text', { id: '1' });
  await jest.advanceTimersByTimeAsync(1000);
  // The timer fires 20 seconds after the text left, but the clock then reads an hour less. The
  // rest comes to 3,600,000 ms, which is above the longest silence of 180,000, so breakSilence
  // renews at once instead of waiting an hour.
  jest.setSystemTime(Date.now() - 3_600_000);
  await jest.advanceTimersByTimeAsync(20_000);
  expect(renewedAt).toHaveLength(1);
  sender.close();
  jest.useRealTimers();
});

test.each([
  ['one device', 'phone', ['desktop']],
  ['a device that did not name itself', undefined, []],
])('after the receipt of %s, what a dead connection has lost goes to the others', async (_, device, again) => {
  const { sender, sent, reconnect } = createLoneSender({ devices: ['phone', 'desktop'] });
  await sender.encryptAndRelay('theo', 'text', { id: '1' });
  // A named device is skipped in the repetition, so the desktop alone gets the text again. A
  // receipt without a name ends the delivery for both.
  sender.noteReceipts('theo', ['1'], device);
  sent.length = 0;
  reconnect();
  await wait(1300);
  expect(sent).toEqual(again);
  sender.close();
});

test('a connection that is silent is renewed only when a slow line would have carried what left', async () => {
  const carriedBy = Date.now() + 1000;
  // The first check comes after about 100 ms and finds some 900 left until carriedBy, so the timer
  // is set once more and the renewal follows then.
  const { sender, renewedAt } = createLoneSender({ carriedBy, silenceLimit: 100 });
  await sender.encryptAndRelay('theo', 'photo', { id: '1', isPart: true });
  await until(() => renewedAt.length > 0);
  expect(renewedAt[0]).toBeGreaterThanOrEqual(carriedBy);
  // The renewal confirmed the photo, so nothing is under way and further silence must not cause
  // another one.
  await wait(500);
  expect(renewedAt).toHaveLength(1);
  sender.close();
});

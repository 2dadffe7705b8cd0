/*
 * Lets several devices write to each other through a test server whose relay delays, doubles and
 * cuts, then compares what each device shows with the texts meant for it. The server runs for all
 * the tests and is reset before each one, and devices noted in `open` are closed after it.
 * Expected lines are built in the wording of `shownAs`, and the server's record of frames and
 * requests is searched for readable text.
 */
import { wait } from '#/base/wait';
import { startForTest, type TestServer } from '../../../standin/testing.ts';
import { linkDevice } from './testing/device';
import { createPerson, type Meeting } from './testing/people';

let standIn: TestServer;
let meeting: Meeting;
const open: { close(): void }[] = [];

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
beforeEach(() => standIn.ask('POST', '/control/reset'));
// `splice(0)` also empties the list, so the next test does not close these devices again.
afterEach(() => {
  for (const device of open.splice(0)) device.close();
});
afterAll(() => standIn.server.close());
const person = async (username: string) => {
  const made = await createPerson(meeting, username);
  open.push(made);
  return made;
};

/** Every text that a device should show, and a while longer for what should not come. */
async function arrived(expected: [device: { shown: string[] }, texts: string[]][]) {
  // Compares only the counts, to know when to stop waiting; wrong or surplus texts are found by
  // the comparison at the end.
  const isMissing = () => expected.some(([{ shown }, texts]) => shown.length < texts.length);
  for (let waited = 0; waited < 90_000 && isMissing(); waited += 50) await wait(50);
  await wait(300);
  // Sorted copies, because the order of arrival is left open. A text shown twice still fails, as
  // the lists then differ in length.
  for (const [{ shown }, texts] of expected) expect([...shown].sort()).toEqual([...texts].sort());
}

/** Everything that the back end was ever given, as one text. */
async function seenByBackEnd() {
  const [frames, requests] = await Promise.all(
    ['/control/relay/frames', '/control/requests'].map((path) => standIn.ask('GET', path)),
  );
  return JSON.stringify([frames?.body, requests?.body]);
}

const faults = { delayMs: 60, doubled: 0.3, cut: 0.08 };

test.each([1, 2])(
  'two people with two devices each read every text once, with network faults %i',
  async (seed) => {
    const [noor, theo] = [await person('noor'), await person('theo')];
    const devices = [noor, await linkDevice(meeting, noor), theo, await linkDevice(meeting, theo)];
    open.push(...devices);
    // Switched on after sign-in and linking, so the faults strike only the conversation.
    await standIn.ask('POST', '/control/relay/faults', { ...faults, seed });

    const texts: string[] = [];
    for (let round = 0; round < 12; round += 1) {
      const sending = devices.map(async (device, index) => {
        // Each text concerns both devices of the other person and the writer's second device.
        // Twelve rounds of four devices make 48 texts, of which each device must show 36: all but
        // its own twelve.
        const to = device.userId === noor.userId ? theo.userId : noor.userId;
        const text = `readable ${round} from device ${index}`;
        texts.push(`${device.userId} to ${to}: ${text}`);
        await device.write(to, text);
      });
      await Promise.all(sending);
      await wait(20);
      // From here to the restart after round 4 noor opens texts without filing them, so those of
      // rounds 3 and 4 must still appear afterwards.
      if (round === 2) noor.stopFiling();
      if (round === 4) await noor.restart();
      // Theo's first device is inactive during rounds 7 and 8 and has to catch up.
      if (round === 6) theo.auth.setActive(false);
      if (round === 8) theo.auth.setActive(true);
    }
    await arrived(devices.map((device, index) => [device, texts.filter((text) => !text.endsWith(`device ${index}`))]));
    expect([noor.unreadable(), theo.unreadable()]).toEqual([0, 0]);
    const seen = await seenByBackEnd();
    // Shows that the record does hold messages; with an empty one the two checks below would pass
    // without proving anything.
    expect(seen).toContain('ciphertext');
    expect(seen).not.toContain('readable');
    // Finds the text also where its bytes were written as hex.
    expect(seen).not.toContain(Buffer.from('readable').toString('hex'));
  },
  60000,
);

test('a group of five reads every text once', async () => {
  const people = await Promise.all(['marisol', 'noor', 'theo', 'ploy', 'imani'].map(person));
  const members = people.map(({ userId }) => userId).sort();
  // Each person gets a record of their own under the same id, with the same sorted members.
  for (const { groups } of people) groups.set('g', { id: 'g', owner: 'u-noor', members, epoch: 0, createdAt: 0 });
  await standIn.ask('POST', '/control/relay/faults', { ...faults, dying: 0.03 });

  const texts: string[] = [];
  for (let round = 0; round < 4; round += 1) {
    await Promise.all(
      people.map(({ userId, writeToGroup }) => {
        texts.push(`${userId} to g: readable ${round}`);
        return writeToGroup('g', `readable ${round}`);
      }),
    );
  }
  // Five people and four rounds make 20 texts; each person must show the 16 of the others.
  await arrived(people.map((person) => [person, texts.filter((text) => !text.startsWith(person.userId))]));
  expect(await seenByBackEnd()).not.toContain('readable');
}, 150_000);

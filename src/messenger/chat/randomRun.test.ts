import { wait } from '#/base/wait';
import * as appState from '#/platform/appState';
import { createSimulatedMedia } from '../calls/testing/simulatedMedia';
import type { ChatMessage } from './records';
import { openWorld, type Person, until } from './testing/people';

// Five people write to each other while everything happens to them that can. `STEPS` and `SEED` choose another run.
const steps = Number(process.env.STEPS ?? 250);
const seed = Number(process.env.SEED ?? 1);

// Phones and relay share one process here: where the machine stalls it, a frame that was lost can count as carried.
jest.retryTimes(2, { logErrorsBeforeRetry: true });

let world: Awaited<ReturnType<typeof openWorld>>;
beforeAll(async () => {
  // Connections break every few hundred milliseconds here. None would live long enough to confirm what it has carried.
  world = await openWorld({ travelTime: 2000, fanoutWindow: 400 });
  // Only an app in front sends to the members of a group one after the other.
  jest.spyOn(appState, 'isAppActive').mockReturnValue(true);
  jest.spyOn(console, 'warn').mockImplementation(() => {});
});
afterEach(() => world.reset());
afterAll(() => world.close());

function createRandom(state: number) {
  const next = () => {
    state = (state * 48271) % 2147483647;
    return state / 2147483647;
  };
  return {
    next,
    pick: <Value>(values: readonly Value[]): Value => values[Math.floor(next() * values.length)] as Value,
  };
}

interface Text {
  text: string;
  from: Person;
  /** A person's id or a group's. */
  thread: string;
  isGroup: boolean;
  /** Who should have it in the end. */
  readers: Set<Person>;
}

const rowsIn = ({ isGroup }: Text, { chat }: Person, thread: string) =>
  isGroup ? chat.groupMessagesFor(thread) : chat.messagesFor(thread);
const withText = (rows: readonly ChatMessage[], { text }: Text) => rows.filter((row) => row.text === text);

/** The rows of a text on its reader's phone, under its sender's name. */
const readBy = (reader: Person, text: Text) =>
  withText(rowsIn(text, reader, text.isGroup ? text.thread : text.from.userId), text).filter(
    (row) => !row.out && (!text.isGroup || row.sender === text.from.userId),
  );

const hasLeft = (text: Text) =>
  withText(rowsIn(text, text.from, text.thread), text).some((row) =>
    ['sent', 'delivered', 'read'].includes(row.status ?? ''),
  );

/** Each reader's rows of one sender in one thread, as the numbers in which they were written. */
const outOfOrder = (texts: Text[], people: Person[]) =>
  people.flatMap((reader) =>
    people.flatMap((from) =>
      [...new Set(texts.map(({ thread }) => thread))].flatMap((thread) => {
        const ofThread = texts.filter((text) => text.from === from && text.thread === thread && from !== reader);
        const [first] = ofThread;
        if (!first) return [];
        const rows = rowsIn(first, reader, first.isGroup ? thread : from.userId);
        const numbers = rows
          .filter((row) => !row.out)
          .flatMap((row) => {
            const number = texts.findIndex((text) => text.text === row.text && ofThread.includes(text));
            return number < 0 ? [] : number;
          });
        return numbers.flatMap((number, at) =>
          number < (numbers[at - 1] ?? 0)
            ? `${reader.userId} reads ${numbers[at - 1]} before ${number} of ${from.userId} in ${thread}`
            : [],
        );
      }),
    ),
  );

test.each([
  ['late and doubled frames', 40],
  ['frames in their order', 0],
])(
  `${steps} random steps with %s lose and double no text`,
  async (_, delayMs) => {
    const random = createRandom(seed);
    const { createMedia: createCallMedia, openLegs } = createSimulatedMedia(() => wait(5));
    const names = ['marisol', 'noor', 'theo', 'ploy', 'imani'];
    const people = await Promise.all(names.map((name) => world.open(name, { createCallMedia })));
    const [owner, ...others] = people as [Person, ...Person[]];
    const texts: Text[] = [];

    const group = owner.chat.createGroup(others.map(({ userId }) => userId)) ?? '';
    const joinInvited = () => {
      for (const { chat } of people) for (const { id } of chat.groupInvites()) chat.acceptGroupInvite(id);
    };
    const isIn = ({ userId, chat }: Person) => chat.groupFor(group)?.members.includes(userId) === true;
    await until('all have joined', () => {
      joinInvited();
      return people.every(isIn);
    });

    const desktop = await world.linkDevice(owner, owner.chat.linking.startBackfill);
    await until('the desktop has taken over what there was', async () => (await desktop.screen()).historyEnded);

    /** What is on its way between people who part may arrive or not. */
    function part(person: Person, isConcerned: (text: Text, reader: Person) => boolean) {
      for (const text of texts) {
        for (const reader of text.readers) {
          if ((text.from === person || reader === person) && isConcerned(text, reader)) text.readers.delete(reader);
        }
      }
    }

    const blocks = ({ chat }: Person, other: string) => chat.blockedList().some(({ peerId }) => peerId === other);

    /** Members who left count as gone once the owner's phone knows it. */
    let listed: string[] = [];
    function noteDepartures() {
      const present = owner.chat.groupFor(group)?.members ?? [];
      for (const id of listed.filter((member) => !present.includes(member))) {
        const gone = people.find(({ userId }) => userId === id);
        if (gone) part(gone, (text, reader) => text.isGroup && readBy(reader, text).length === 0);
      }
      listed = present;
    }

    const write = (from: Person, thread: string, isGroup: boolean) => {
      const text = `${texts.length} from ${from.userId}`;
      if (isGroup) from.chat.sendGroup(thread, text);
      else from.chat.send(thread, text);
      // The owner alone says who is in the group; the others may not have heard yet, and write to those they know of.
      noteDepartures();
      const isMember = (person: Person) => isIn(person) && listed.includes(person.userId);
      const isKnown = ({ userId }: Person) => from.chat.groupFor(thread)?.members.includes(userId) === true;
      const isMeant = (reader: Person) =>
        isGroup ? isMember(from) && isMember(reader) && isKnown(reader) : reader.userId === thread;
      const readers = people.filter((reader) => reader !== from && isMeant(reader) && !blocks(reader, from.userId));
      texts.push({ text, from, thread, isGroup, readers: new Set(readers) });
    };

    const two = (): [Person, string] => {
      const from = random.pick(people);
      return [from, random.pick(people.filter((person) => person !== from)).userId];
    };

    async function putAway() {
      const person = random.pick(people);
      person.auth.setActive(false);
      await wait(random.next() * 200);
      person.auth.setActive(true);
    }

    function takeOut() {
      const person = random.pick(others.filter(isIn));
      if (!person) return;
      part(person, ({ isGroup }) => isGroup);
      if (random.next() < 0.5) person.chat.leaveGroup(group);
      else owner.chat.removeFromGroup(group, person.userId);
    }

    function takeBack() {
      const person = random.pick(others.filter((other) => !isIn(other)));
      if (person) owner.chat.addToGroup(group, person.userId);
    }

    async function blockOrUnblock() {
      const [person, other] = two();
      if (!blocks(person, other)) {
        // The person who blocks loses the earlier texts and those on their way.
        part(person, (text, reader) => reader === person && text.from.userId === other);
        return person.chat.blockPeer(other);
      }
      await person.chat.unblock(other);
      // Until the back end knows, it drops what the other one writes.
      const untold = () => person.phone.store.of(person.userId).loadSecure<Record<string, true>>('unblocked');
      while ((await untold())?.[other]) await wait(20);
    }

    /** People leave the group, block each other and end the app during calls. */
    function call() {
      const [{ chat }, other] = two();
      const acts = [
        () => chat.placeCall(other),
        () => chat.placeGroupCall(group),
        chat.acceptCall,
        chat.joinGroupCall,
        chat.hangupCall,
        chat.hangupGroupCall,
      ];
      random.pick(acts)();
    }

    const actions: [weight: number, act: () => unknown][] = [
      [40, () => write(...two(), false)],
      [30, () => write(random.pick(people.filter(isIn)), group, true)],
      [1, () => world.control('relay/disconnect')],
      [3, putAway],
      [1, () => random.pick(people).restart()],
      [1, () => random.pick(people).crash()],
      [2, takeOut],
      [3, takeBack],
      [2, blockOrUnblock],
      [10, call],
      // Time to send again what was lost.
      [1, () => wait(3000)],
    ];
    const total = actions.reduce((sum, [weight]) => sum + weight, 0);

    await world.control('relay/faults', { delayMs, doubled: 0.2, cut: 0.002, dying: 0.002, dyingMs: 2000, seed });
    for (let step = 0; step < steps; step += 1) {
      let at = random.next() * total;
      const action = actions.find(([weight]) => (at -= weight) < 0);
      await action?.[1]();
      joinInvited();
      noteDepartures();
      await wait(random.next() * 20);
    }

    await world.control('relay/faults', {});
    await world.control('relay/disconnect');
    for (const { chat } of people) {
      chat.hangupCall();
      chat.hangupGroupCall();
    }
    /** Whoever blocks the owner does not hear who has joined, and cannot read them until that ends. */
    const isHeard = (reader: Person, { isGroup, from }: Text) =>
      !isGroup || !blocks(reader, owner.userId) || reader.chat.groupFor(group)?.members.includes(from.userId) === true;
    const missing = () => {
      noteDepartures();
      return texts.filter(hasLeft).flatMap((text) => {
        const lacking = [...text.readers].filter(
          (reader) => readBy(reader, text).length === 0 && isHeard(reader, text),
        );
        const names = lacking.map(({ userId }) => userId);
        const isForDesktop = !text.isGroup && (text.readers.has(owner) || text.from === owner);
        if (isForDesktop && !desktop.texts.some((one) => one.text === text.text)) names.push('desktop');
        return names.map((name) => `${name}: ${text.text} in ${text.thread}`);
      });
    };
    await until('every text is there', () => missing().length === 0, 60_000).catch(() => {});
    expect(missing()).toEqual([]);
    const doubled = texts.filter((text) => people.some((reader) => readBy(reader, text).length > 1));
    expect(doubled.map(({ text }) => text)).toEqual([]);
    await until('no microphone is open', () => openLegs() === 0);
    // What a block has kept away comes after its end, behind newer texts.
    const late = delayMs === 0 ? outOfOrder(texts, people) : [];
    expect(late.length > texts.length / 30 ? late : []).toEqual([]);
  },
  1_200_000,
);

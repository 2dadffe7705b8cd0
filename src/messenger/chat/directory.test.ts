/*
 * Runs the directory against a store on a test phone, with a clock that stands still between
 * rounds and a resolver that notes whom it was asked for. Time moves on only in passMinutes, which
 * refreshes every five simulated seconds, so hours of rounds need no real waiting. The tests then
 * check who was asked, how often, and which handles were kept.
 */
import { createTestPhone } from '../core/testing';
import { createDirectory } from './directory';
import type { EngineContext } from './engineContext';
import { createPeople } from './people';
import { openChatStore } from './store/chatStore';

const MINUTE = 60_000;

async function open() {
  let time = 0;
  const now = () => time;
  const store = await openChatStore(createTestPhone().store, 'me', now);
  const asked: string[] = [];
  const rest = {
    async resolveUserId(_: string, user: string) {
      asked.push(user);
      // Without a username the lookup counts as unanswered and is put off with a doubled pause,
      // unlike a resolved user's five minutes.
      return user === 'shy' ? {} : { username: `${user}_99`, photo: 'photo' };
    },
  };
  const context = { me: 'me', store, rest, now, session: () => ({ session: '' }) } as unknown as EngineContext;
  const people = createPeople(context, { onSaved() {} });
  const directory = createDirectory(context, people);
  async function passMinutes(minutes: number) {
    asked.length = 0;
    for (const end = time + minutes * MINUTE; time < end; time += 5000) {
      directory.refresh();
      // Lets the round's lookups finish before the clock moves. Until then their next time is
      // infinite.
      await Promise.resolve().then(() => {});
    }
    return [...new Set(asked)];
  }

  return { store, people, directory, asked, passMinutes };
}

test('a phone that nobody touches does not ask for photos again and again', async () => {
  const { store, people, directory, passMinutes } = await open();
  for (const user of ['noor', 'theo']) people.ensurePeer(user);
  expect(await passMinutes(1)).toEqual(['noor', 'theo']);
  expect(await passMinutes(30)).toEqual([]);
  people.ensurePeer('shy');
  // Somebody new puts everybody who is due back in the queue, and the five minutes of the other
  // two are over.
  expect(await passMinutes(1)).toEqual(expect.arrayContaining(['noor', 'theo', 'shy']));
  expect(await passMinutes(30)).toEqual(['shy']);
  directory.forgetAges();
  expect(await passMinutes(1)).toEqual(expect.arrayContaining(['noor', 'theo', 'shy']));
  expect([store.peers.get('noor')?.handle, directory.reads.photoFor('theo')]).toEqual(['@noor_99', 'photo']);
});

test('of a thousand known people each is looked up once', async () => {
  const { people, passMinutes } = await open();
  for (let user = 0; user < 1000; user += 1) people.ensurePeer(`u${user}`);
  // Ten minutes are 120 rounds of at most ten lookups, room for 1200.
  expect(await passMinutes(10)).toHaveLength(1000);
  expect(await passMinutes(30)).toEqual([]);
});

test('who is in the directory no more is asked for less and less often', async () => {
  const { people, asked, passMinutes } = await open();
  people.ensurePeer('shy');
  await passMinutes(120);
  // The pauses run 10, 20, 40 seconds and so on up to an hour, which gives ten lookups in two
  // hours.
  expect(asked.length).toBeLessThan(15);
});

test('a deleted conversation, and a block, do not hide who somebody is', async () => {
  const { store, people, directory, passMinutes } = await open();
  directory.register('noor');
  await passMinutes(1);
  people.actions.savePerson('noor', 'Noor');
  store.peers.delete('noor');
  directory.register('noor');
  expect([store.peers.get('noor')?.handle, people.reads.personFor('noor')?.handle]).toEqual(['@noor_99', '@noor_99']);

  store.peers.delete('noor');
  store.people.delete('noor');
  directory.register('noor');
  await passMinutes(0.1);
  expect(people.handleOf('noor')).toBe('@noor_99');

  // She invites to a group.
  store.peers.delete('noor');
  // These rounds run without her, so the invitation makes her count as newly added.
  await passMinutes(0.1);
  store.groupInvites.set('g', { id: 'g', owner: 'noor', members: ['me', 'noor'], epoch: 1 } as never);
  await passMinutes(0.1);
  expect(people.handleOf('noor')).toBe('@noor_99');

  store.blocked.set('theo', { handle: 'Someone', blockedAt: 1 });
  await passMinutes(1);
  expect([store.blocked.get('theo')?.handle, store.peers.has('theo')]).toEqual(['@theo_99', false]);
});

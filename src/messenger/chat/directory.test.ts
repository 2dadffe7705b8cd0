import { createTestPhone } from '../core/testing';
import { createDirectory } from './directory';
import type { EngineContext } from './engineContext';
import { createPeople } from './people';
import { openChatStore } from './store/chatStore';

const MINUTE = 60_000;

test('a phone that nobody touches does not ask for photos again and again', async () => {
  let time = 0;
  const now = () => time;
  const store = await openChatStore(createTestPhone().store, 'me', now);
  const asked: string[] = [];
  const rest = {
    async resolveUserId(_: string, user: string) {
      asked.push(user);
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
      await Promise.resolve().then(() => {});
    }
    return [...new Set(asked)];
  }

  for (const user of ['noor', 'theo']) people.ensurePeer(user);
  expect(await passMinutes(1)).toEqual(['noor', 'theo']);
  expect(await passMinutes(30)).toEqual([]);
  people.ensurePeer('shy');
  expect(await passMinutes(1)).toEqual(expect.arrayContaining(['noor', 'theo', 'shy']));
  expect(await passMinutes(30)).toEqual(['shy']);
  directory.forgetAges();
  expect(await passMinutes(1)).toEqual(expect.arrayContaining(['noor', 'theo', 'shy']));
  expect([store.peers.get('noor')?.handle, directory.reads.photoFor('theo')]).toEqual(['@noor_99', 'photo']);
});

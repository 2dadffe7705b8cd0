import { createTestPhone } from '../core/testing/phone';
import { clockTime, previewOf } from './conversations';
import { colorFor, createPeople, initialOf } from './people';
import type { ChatMessage, PersonRecord } from './records';
import { openChatStore } from './store/chatStore';

test.each([
  ['', 0, '?'],
  ['a', 1, 'A'],
  ['ab', 3, 'A'],
  ['@remy_t', 4, 'R'],
  ['@', 4, '?'],
  ['🥪 club', 4, '🥪'],
])('%j has its colour and initial', (id, color, initial) => {
  expect([colorFor(id), initialOf(id)]).toEqual([color, initial]);
});

const media = (mime: string) => ({ mime, file: 'f', size: 1 });
test.each<[Partial<ChatMessage>, string, string | undefined]>([
  [{ text: 'hello' }, 'hello', undefined],
  [{ system: 'prePhone' }, 'Messages from before this phone', 'prePhone'],
  [{ system: 'undecryptable' }, 'Couldn’t open a message', 'undecryptable'],
  [{ spent: true, oneTime: true }, 'Opened, no longer available', 'spent'],
  [{ oneTime: true, media: media('audio/mp4') }, 'Voice note, plays once', 'voiceOnce'],
  [{ oneTime: true, media: media('image/png') }, 'Photo, one time only', 'photoOnce'],
  [{ oneTime: true, text: 'secret' }, 'Message, opens once', 'messageOnce'],
  [{ oneTime: true, text: 'secret', out: true }, 'secret', undefined],
  [{ oneTime: true, media: media('image/png'), out: true }, 'Photo', 'photo'],
  [{ media: media('audio/mp4') }, 'Voice note', 'voice'],
])('the list shows %j as "%s"', (row, preview, kind) => {
  expect(previewOf({ id: '1', text: '', out: false, ts: 0, ...row })).toEqual(kind ? [preview, kind] : [preview]);
});

test('times have two digits each', () => {
  expect(clockTime(new Date(2026, 1, 3, 4, 5).getTime())).toBe('04:05');
});

describe('contacts', () => {
  async function open() {
    const store = await openChatStore(createTestPhone().store, 'me', () => 1000);
    const saved: PersonRecord[] = [];
    const people = createPeople({ store, now: () => 1000 }, { onSaved: (person) => saved.push(person) });
    return { store, saved, ...people };
  }

  test('are shown as their entries are, and remember how contact began', async () => {
    const { actions, reads, touch, setPeer } = await open();
    actions.registerPeer('noor', 'Someone', undefined, undefined, 'handle');
    touch('noor', 5);
    setPeer('noor', { handle: '@noor', colorIndex: 2 });
    touch('noor', 3);
    touch('theo', 9);
    expect(reads.people()).toMatchObject([
      { userId: 'theo', handle: 'Someone', provenance: undefined },
      { userId: 'noor', handle: '@noor', initial: 'N', lastTalkedAt: 5, provenance: { kind: 'handle' } },
    ]);
  });

  test('lose their name when they are saved without one, and keep it when they are not saved any more', async () => {
    const { actions, reads, saved } = await open();
    actions.savePerson('noor', ' Noor ');
    actions.unsavePerson('noor');
    expect(reads.personFor('noor')).toMatchObject({ name: 'Noor', saved: false, savedAt: undefined });
    actions.savePerson('noor', ' ');
    expect(reads.nameFor('noor')).toBeUndefined();
    expect(saved.map((person) => [person.name, person.saved])).toEqual([
      ['Noor', true],
      ['Noor', false],
      [undefined, true],
    ]);
  });

  test('come back from a backup without touching those that are there', async () => {
    const { store, actions, reads } = await open();
    actions.savePerson('noor', 'Noor');
    const backup = [
      { userId: 'noor', handle: '@old', name: 'Old', firstContactAt: 1, saved: true as const },
      { userId: 'theo', handle: '@theo', name: 'Theo', firstContactAt: 2, saved: true as const },
    ];
    expect(actions.restorePeople(backup)).toBe(2);
    expect(reads.nameFor('noor')).toBe('Noor');
    // He may write and call without waiting for an answer. She has only got a name.
    expect(store.accepted.ids()).toEqual(['theo']);
    expect(reads.savedForBackup()).toMatchObject([{ userId: 'noor' }, { ...backup[1], savedAt: 2 }]);
  });
});

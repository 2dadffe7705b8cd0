import type { ReactionResult } from './client';
import { createReactions, type LoadedStory, reactionsOf } from './reactions';

const story = (changes?: Partial<LoadedStory>): LoadedStory => ({
  id: 'a',
  username: '',
  body: '',
  created_at: '',
  my_reaction: 'heart',
  reaction_counts: { heart: 1 },
  answersBefore: 0,
  loadedAt: 0,
  ...changes,
});

/** A back end whose answers the test gives by hand. */
function open() {
  const reactions = createReactions();
  const sent: (string | null)[] = [];
  const waiting: { resolve(result: ReactionResult): void; reject(error: Error): void }[] = [];
  const settle = () => new Promise((resolve) => setTimeout(resolve, 0));
  return {
    reactions,
    sent,
    tap: (key: string) =>
      reactions.react(story(), key, (wanted) => {
        sent.push(wanted);
        return new Promise((resolve, reject) => waiting.push({ resolve, reject }));
      }),
    async answer(counts: Record<string, number>) {
      waiting.shift()?.resolve({ my_reaction: sent.at(-1) ?? null, reaction_counts: counts });
      await settle();
    },
    async fail() {
      waiting.shift()?.reject(new Error('offline'));
      await settle();
    },
    shown: (loaded = story()) => reactionsOf(loaded, reactions.get().get('a')),
  };
}

test('a tap shows at once, its count with the answer, and a second tap takes it back', async () => {
  const { tap, answer, shown, sent } = open();
  void tap('same');
  expect(shown()).toEqual({ mine: 'same', counts: { heart: 1 } });
  await answer({ same: 4 });
  expect(shown()).toEqual({ mine: 'same', counts: { same: 4 } });
  void tap('same');
  await answer({ same: 3 });
  expect(shown()).toEqual({ mine: null, counts: { same: 3 } });
  expect(sent).toEqual(['same', null]);
});

test('of quick taps the last one stays, whatever became of the first', async () => {
  const { tap, answer, fail, shown, sent } = open();
  const first = tap('heart');
  await tap('laugh');
  await tap('same');
  await fail();
  expect(shown().mine).toBe('same');
  await answer({ same: 1 });
  await first;
  expect(sent).toEqual([null, 'same']);
  expect(shown()).toEqual({ mine: 'same', counts: { same: 1 } });
});

test('a reaction that cannot be sent is taken back, and says so', async () => {
  const { tap, fail, shown } = open();
  const result = expect(tap('same')).rejects.toThrow('offline');
  await fail();
  await result;
  expect(shown()).toEqual({ mine: 'heart', counts: { heart: 1 } });
});

test('stories that were asked for before an answer do not undo it, later ones know better', async () => {
  const { reactions, tap, answer, shown } = open();
  void tap('same');
  const early = story({ answersBefore: reactions.answersSoFar() });
  await answer({ same: 1 });
  expect(shown(early).mine).toBe('same');
  expect(shown(story({ answersBefore: reactions.answersSoFar(), my_reaction: 'laugh' })).mine).toBe('laugh');
});

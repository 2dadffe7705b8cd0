import type { OveloPost, ReactionResult } from './client';
import { createReactions } from './reactions';

const story: OveloPost = { id: 'a', username: '', body: '', created_at: '', my_reaction: 'heart' };

/** A back end whose answers the test gives by hand. */
function open() {
  const reactions = createReactions();
  const sent: (string | null)[] = [];
  const answers: { resolve(result: ReactionResult): void; reject(error: Error): void }[] = [];
  const tap = (key: string) =>
    reactions.react(story, key, (wanted) => {
      sent.push(wanted);
      return new Promise((resolve, reject) => answers.push({ resolve, reject }));
    });
  const answer = async (counts: Record<string, number>) => {
    answers.shift()?.resolve({ my_reaction: sent.at(-1) ?? null, reaction_counts: counts });
    await new Promise((resolve) => setTimeout(resolve, 0));
  };
  return { reactions, sent, answers, tap, answer, shown: () => reactions.get().get('a') };
}

test('a tap shows at once, its count with the answer, and a second tap takes it back', async () => {
  const { tap, answer, shown, sent } = open();
  void tap('same');
  expect(shown()).toMatchObject({ mine: 'same' });
  expect(shown()?.counts).toBeUndefined();
  await answer({ same: 4 });
  expect(shown()).toEqual({ mine: 'same', counts: { same: 4 } });
  void tap('same');
  await answer({ same: 3 });
  expect(shown()).toEqual({ mine: null, counts: { same: 3 } });
  expect(sent).toEqual(['same', null]);
});

test('of quick taps the last one stays, whatever became of the first', async () => {
  const { tap, answer, answers, shown, sent } = open();
  const first = tap('heart');
  await tap('laugh');
  await tap('same');
  answers.shift()?.reject(new Error('offline'));
  await new Promise((resolve) => setTimeout(resolve, 0));
  expect(shown()).toMatchObject({ mine: 'same' });
  await answer({ same: 1 });
  await first;
  expect(sent).toEqual([null, 'same']);
  expect(shown()).toEqual({ mine: 'same', counts: { same: 1 } });
});

test('a reaction that cannot be sent is taken back, and says so', async () => {
  const { tap, answers, shown } = open();
  const first = tap('same');
  answers.shift()?.reject(new Error('offline'));
  await expect(first).rejects.toThrow('offline');
  expect(shown()).toBeUndefined();
});

test('a load includes the reactions answered before it began, and no later one', async () => {
  const { reactions, tap, answer, shown } = open();
  void tap('same');
  const early = reactions.beginLoad();
  await answer({ same: 1 });
  early();
  expect(shown()).toMatchObject({ mine: 'same' });
  reactions.beginLoad()();
  expect(shown()).toBeUndefined();
});

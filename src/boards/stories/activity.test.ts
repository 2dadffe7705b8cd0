import { countActivity } from './activity';
import type { OveloPost } from './client';

const story = (state: string, reaction_counts?: Record<string, number>) => ({ state, reaction_counts }) as OveloPost;

test('reactions count on stories in every state, publications only while they are live', async () => {
  const items = [story('approved', { heart: 2, same: 1 }), story('rejected', { heart: 4 }), story('approved')];
  await expect(countActivity(async () => ({ items }))).resolves.toEqual({ published: 2, reactions: 7 });
});

test('no more than 20 pages are read', async () => {
  const getPage = jest.fn(async () => ({ items: [story('approved')], next_cursor: 'more' }));
  await expect(countActivity(getPage)).resolves.toEqual({ published: 20, reactions: 0 });
  expect(getPage).toHaveBeenCalledTimes(20);
});

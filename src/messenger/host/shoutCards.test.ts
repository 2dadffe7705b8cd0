jest.mock('#/boards/shared', () => ({ getShoutCard: jest.fn() }));

import { getShoutCard } from '#/boards/shared';
import { createShoutCards } from './shoutCards';

const ask = jest.mocked(getShoutCard);
const settle = () => new Promise((resolve) => setTimeout(resolve, 0));
const card = { status: 'live', typeLabel: 'Stay', headline: 'Flat in Leith' } as const;

test('a card shows from the second look on, and is asked for anew after half a minute', async () => {
  let now = 0;
  ask.mockResolvedValue({ ...card } as never);
  const resolve = createShoutCards(
    () => 'token',
    () => now,
  );
  expect(resolve('p1')).toBeNull();
  expect(resolve('p1')).toBeNull();
  await settle();
  expect(ask).toHaveBeenCalledTimes(1);
  now = 31_000;
  ask.mockRejectedValueOnce(new Error('offline'));
  expect(resolve('p1')).toEqual(card);
  await settle();
  expect(ask).toHaveBeenCalledTimes(2);
  expect(resolve('p1')).toEqual(card);
});

test('a card without its texts counts as removed', async () => {
  ask.mockResolvedValue({ status: 'live', typeLabel: 'Stay' } as never);
  const resolve = createShoutCards(() => 'token');
  resolve('p2');
  await settle();
  expect(resolve('p2')).toEqual({ status: 'removed' });
});

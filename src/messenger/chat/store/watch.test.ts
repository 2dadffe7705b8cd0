/*
 * Tests both halves of change tracking: when listeners are told, and when a watch runs its reader
 * again. Fake timers step through the pause between bursts.
 */
import { createChanges, createWatch } from './watch';

// For an app in the background, gathered changes would be told at once and no burst would form.
jest.mock('#/platform/appState', () => ({ isAppActive: () => true }));

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('what arrives alone is told at once, a burst in one go; what the user does never waits', () => {
  const changes = createChanges();
  const count = changes.cell(0);
  const heard: number[] = [];
  changes.subscribe(() => heard.push(count.get()));
  const arrive = () =>
    changes.gather(() => {
      // Both halves make one arrival: the inner gather ends without telling, so listeners never
      // hear 0.5.
      count.set(count.get() + 0.5);
      changes.gather(() => count.set(count.get() + 0.5));
    });

  arrive();
  expect(heard).toEqual([1]);
  for (let text = 0; text < 50; text += 1) arrive();
  expect(count.get()).toBe(51);
  expect(heard).toEqual([1]);
  jest.advanceTimersByTime(100);
  expect(heard).toEqual([1, 51]);

  // This arrival sets 52 and starts a timer. Setting 100 tells at once and clears that timer, so
  // 52 is never heard.
  arrive();
  count.set(100);
  expect(heard).toEqual([1, 51, 100]);
  jest.advanceTimersByTime(1000);
  expect(heard).toEqual([1, 51, 100]);
  arrive();
  expect(heard).toEqual([1, 51, 100, 101]);
});

test('a watch reads anew after a change that concerns it, also through another watch', () => {
  const changes = createChanges();
  const [shown, other] = [changes.cell(1), changes.cell(1)];
  const [inner, outer] = [createWatch<boolean>(), createWatch<{ isLarge: boolean }>()];
  let reads = 0;
  const readInner = () => shown.get() > 10;
  const readOuter = () => {
    reads += 1;
    return { isLarge: inner(readInner) };
  };
  const first = outer(readOuter);
  other.set(2);
  // The inner reader runs again, since its cell changed, but gives false as before. The outer
  // check compares that result, so the outer reader stays at one run.
  shown.set(2);
  expect(outer(readOuter)).toBe(first);
  expect(reads).toBe(1);
  shown.set(11);
  expect(outer(readOuter)).toEqual({ isLarge: true });
  expect(reads).toBe(2);
});

import { createReading } from './reading';

/** A read whose answer comes when the test says so. */
function later<Value>() {
  let answer: (value: Value) => void = () => {};
  let fail: () => void = () => {};
  const promise = new Promise<Value>((resolve, reject) => {
    answer = resolve;
    fail = () => reject(new Error());
  });
  return { read: () => promise, answer, fail };
}

test('a failed read keeps what was known, and says so', async () => {
  const reading = createReading<string>();
  await reading.load(async () => 'known');
  await reading.load(() => Promise.reject(new Error()));
  expect(reading.get()).toEqual({ value: 'known', hasFailed: true, isLoading: false });
});

test('an answer that was asked for earlier never replaces a later one', async () => {
  const reading = createReading<string>();
  const [slow, quick] = [later<string>(), later<string>()];
  const loads = [reading.load(slow.read), reading.load(quick.read)];
  quick.answer('new');
  await loads[1];
  slow.answer('old');
  await loads[0];
  expect(reading.get()).toEqual({ value: 'new', hasFailed: false, isLoading: false });
});

test('until then an earlier answer is shown, and its failure is not news', async () => {
  const reading = createReading<string>();
  const [first, second, third] = [later<string>(), later<string>(), later<string>()];
  const loads = [first, second, third].map(({ read }) => reading.load(read));
  first.fail();
  second.answer('first to arrive');
  await Promise.all(loads.slice(0, 2));
  expect(reading.get()).toEqual({ value: 'first to arrive', hasFailed: false, isLoading: true });
  third.fail();
  await loads[2];
  expect(reading.get()).toEqual({ value: 'first to arrive', hasFailed: true, isLoading: false });
});

test('what an action has answered outlives a read that was out before it', async () => {
  const reading = createReading<string>();
  const slow = later<string>();
  const load = reading.load(slow.read);
  reading.put('extended');
  slow.answer('before the extension');
  await load;
  expect(reading.get().value).toBe('extended');
});

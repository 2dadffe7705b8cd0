import { createLoaded } from './loaded';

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

test('a failed load keeps what was known, and says so', async () => {
  const loaded = createLoaded<string>();
  await loaded.load(async () => 'known');
  await loaded.load(() => Promise.reject(new Error()));
  expect(loaded.get()).toEqual({ value: 'known', error: expect.any(Error), isLoading: false });
});

test('an answer that was asked for earlier never replaces a later one', async () => {
  const loaded = createLoaded<string>();
  const [slow, quick] = [later<string>(), later<string>()];
  const loads = [loaded.load(slow.read), loaded.load(quick.read)];
  quick.answer('new');
  await loads[1];
  slow.answer('old');
  await loads[0];
  expect(loaded.get()).toEqual({ value: 'new', error: null, isLoading: false });
});

test('until then an earlier answer is shown, and its failure is not news', async () => {
  const loaded = createLoaded<string>();
  const [first, second, third] = [later<string>(), later<string>(), later<string>()];
  const loads = [first, second, third].map(({ read }) => loaded.load(read));
  first.fail();
  second.answer('first to arrive');
  await Promise.all(loads.slice(0, 2));
  expect(loaded.get()).toEqual({ value: 'first to arrive', error: null, isLoading: true });
  third.fail();
  await loads[2];
  expect(loaded.get()).toEqual({ value: 'first to arrive', error: expect.any(Error), isLoading: false });
});

test('what an action has answered outlives a read that was out before it', async () => {
  const loaded = createLoaded<string>();
  const slow = later<string>();
  const load = loaded.load(slow.read);
  loaded.put('extended');
  slow.answer('before the extension');
  await load;
  expect(loaded.get().value).toBe('extended');
});

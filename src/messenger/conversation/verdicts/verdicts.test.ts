import type { LookupVerdict } from '#/caveo/lookup';
import { createVerdicts, VERDICT_DEBOUNCE_MS, VERDICT_ERROR_TTL_MS, VERDICT_TTL_MS } from './verdicts';

const clear = { flagged: false, count: 0, categories: [] } as unknown as LookupVerdict;
const numbers = (count: number) => Array.from({ length: count }, (_, index) => `+44770090${1000 + index}`);

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

function setUp(key: string | undefined = 'key') {
  const lookup = jest.fn(async (_: string, asked: readonly string[]) => new Map(asked.map((each) => [each, clear])));
  const verdicts = createVerdicts({ appKey: () => key, lookup });
  const pass = (ms = VERDICT_DEBOUNCE_MS) => jest.advanceTimersByTimeAsync(ms);
  return { lookup, verdicts, pass };
}

test('numbers asked for together go out together, 50 in a call', async () => {
  const { lookup, verdicts, pass } = setUp();
  for (const number of numbers(120)) verdicts.request([number, number]);
  await pass();
  expect(lookup.mock.calls.map(([, asked]) => asked.length)).toEqual([50, 50, 20]);
  expect(verdicts.get('+447700901000')).toMatchObject({ status: 'done', verdict: clear });
});

test('an answer holds for ten minutes, a failure for one', async () => {
  const { lookup, verdicts, pass } = setUp();
  const ask = async () => {
    verdicts.request(['+447700900123']);
    await pass();
  };
  lookup.mockRejectedValueOnce(new Error('offline'));
  await ask();
  expect(verdicts.get('+447700900123')).toMatchObject({ status: 'error' });
  await ask();
  expect(lookup).toHaveBeenCalledTimes(1);
  await pass(VERDICT_ERROR_TTL_MS);
  await ask();
  await ask();
  expect(lookup).toHaveBeenCalledTimes(2);
  await pass(VERDICT_TTL_MS);
  await ask();
  expect(lookup).toHaveBeenCalledTimes(3);
});

test('a number that the answer lacks has failed, and without a key nothing is asked', async () => {
  const { lookup, verdicts, pass } = setUp();
  lookup.mockResolvedValueOnce(new Map());
  verdicts.request(['+447700900123']);
  await pass();
  expect(verdicts.get('+447700900123')).toMatchObject({ status: 'error' });

  const other = setUp('');
  other.verdicts.request(['+447700900123']);
  await other.pass();
  expect(other.lookup).not.toHaveBeenCalled();
});

test('after a night every number is asked about again, and a warning stays until there is an answer', async () => {
  const { lookup, verdicts, pass } = setUp();
  const warning = { ...clear, flagged: true, count: 2 };
  lookup.mockResolvedValueOnce(
    new Map([
      ['+447700900123', warning],
      ['+447700900999', clear],
    ]),
  );
  verdicts.request(['+447700900123', '+447700900999']);
  await pass();
  await pass(VERDICT_TTL_MS);
  lookup.mockRejectedValueOnce(new Error('offline'));
  verdicts.renew();
  await pass();
  expect(verdicts.get('+447700900123')).toMatchObject({ verdict: warning });
  expect(verdicts.get('+447700900999')).toMatchObject({ status: 'error' });
  expect(lookup).toHaveBeenCalledTimes(2);
});

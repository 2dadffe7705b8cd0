import { createRelayClock, relayTime } from './relayClock';

const AT = Date.UTC(2027, 0, 1, 8);
const MINUTE = 60_000;

test.each([
  [AT, AT],
  [AT / 1000, AT],
  ['2027-01-01T08:00:00Z', AT],
  ['soon', undefined],
  [undefined, undefined],
  [Number.NaN, undefined],
])('the stamp %j', (stamp, time) => {
  expect(relayTime(stamp)).toBe(time);
});

describe('the age of a frame', () => {
  /** The phone's clock, and the one that only runs while the phone is awake. */
  let [clock, awake] = [0, 0];
  beforeEach(() => {
    [clock, awake] = [AT, 0];
    jest.spyOn(Date, 'now').mockImplementation(() => clock);
    jest.spyOn(performance, 'now').mockImplementation(() => awake);
  });
  afterEach(() => jest.restoreAllMocks());

  test('counts from the fastest frame, after the clock was set, too', () => {
    const { ageOf } = createRelayClock();
    expect(ageOf(AT + 3 * MINUTE)()).toBe(0);
    expect(ageOf(AT + MINUTE)()).toBe(2 * MINUTE);
    expect(ageOf(undefined)()).toBe(0);
    // An hour forward.
    clock += 61 * MINUTE;
    awake += MINUTE;
    expect(ageOf(AT + 4 * MINUTE)()).toBe(0);
    expect(ageOf(AT + MINUTE)()).toBe(3 * MINUTE);
    clock -= 30 * MINUTE;
    expect(ageOf(AT + 4 * MINUTE)()).toBe(0);
  });

  test('goes on while the phone sleeps', () => {
    const { ageOf } = createRelayClock();
    ageOf(AT);
    clock += 60 * MINUTE;
    expect(ageOf(AT + 20 * MINUTE)()).toBe(40 * MINUTE);
    expect(ageOf(AT + 60 * MINUTE)()).toBe(0);
  });

  test('is known from the first frame on, since an answer of the back end has told its time', () => {
    const { ageOf, noteAnswer } = createRelayClock();
    let isAhead = 300 * MINUTE;
    const minutesAgo = (minutes: number) => clock - isAhead - minutes * MINUTE;
    const answer = () => noteAnswer(new Date(minutesAgo(0)).toUTCString(), clock - 500, clock + 500);
    answer();
    expect(ageOf(minutesAgo(600))()).toBeGreaterThan(590 * MINUTE);
    expect(ageOf(minutesAgo(0))()).toBe(0);
    // The phone sleeps, and its clock is set meanwhile: only the next answer can tell which was how long.
    clock += 90 * MINUTE;
    isAhead += 30 * MINUTE;
    const age = ageOf(minutesAgo(0));
    expect(age()).toBe(30 * MINUTE);
    answer();
    expect(age()).toBeLessThanOrEqual(0);
  });

  test.each([-1, 1])('is right where the servers have clocks of their own (%i minute apart)', (apart) => {
    const { ageOf, noteAnswer } = createRelayClock();
    const answer = () => noteAnswer(new Date(clock + apart * MINUTE).toUTCString(), clock - 500, clock + 500);
    answer();
    expect(ageOf(clock)()).toBe(0);
    answer();
    expect(ageOf(clock)()).toBe(0);
    expect(ageOf(clock - 600 * MINUTE)()).toBeGreaterThan(590 * MINUTE);
  });
});

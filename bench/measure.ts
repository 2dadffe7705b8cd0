import { setImmediate as nextTurn } from 'node:timers/promises';

export interface Measured {
  /** How long the work takes once, in milliseconds. */
  ms: number;
  /** The same, divided by the time of the yardstick. */
  ratio: number;
}

export const median = (values: readonly number[]): number =>
  values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)] ?? Number.NaN;

/** The median of several runs of each, taken in turns, so that a busy moment of the machine affects both alike. */
export async function compare(work: () => unknown, bare: () => unknown, times: number, rounds = 15): Promise<Measured> {
  const measure = async (run: () => unknown) => {
    const start = performance.now();
    for (let time = 0; time < times; time += 1) await run();
    return (performance.now() - start) / times;
  };
  const [worked, yardstick]: [number[], number[]] = [[], []];
  for (let round = 0; round < rounds; round += 1) {
    worked.push(await measure(work));
    yardstick.push(await measure(bare));
  }
  return { ms: median(worked), ratio: median(worked) / median(yardstick) };
}

/** The longest time for which `work` blocks the event loop, in milliseconds; the median of several runs. */
export async function longestPiece(work: () => unknown, rounds = 7): Promise<number> {
  const longest: number[] = [];
  for (let round = 0; round < rounds; round += 1) {
    let last = performance.now();
    let most = 0;
    const beat = () => {
      const now = performance.now();
      most = Math.max(most, now - last);
      last = now;
    };
    const done = Promise.resolve(work()).then(() => true);
    beat();
    while (!(await Promise.race([done, nextTurn(false)]))) beat();
    beat();
    longest.push(most);
  }
  return median(longest);
}

const columns = (what: string, ...values: string[]) =>
  console.log([`  ${what.padEnd(50)}`, ...values.map((value) => value.padStart(14))].join('').trimEnd());

export function title(text: string) {
  console.log(`\n${text}`);
  columns('(beside the same primitives, called alone)', 'a second', 'once', 'beside alone');
}

const inMs = (ms: number) => `${ms < 10 ? ms.toFixed(2) : ms.toFixed(0)} ms`;

/** One line of the table. Where there is a limit for the ratio, the line says whether it holds. */
export function line(what: string, { ms, ratio }: Measured, limit?: number) {
  const verdict = limit === undefined ? '' : judge(ratio, limit, `${limit} times`);
  columns(
    what,
    ms < 50 ? Math.round(1000 / ms).toLocaleString('en') : '',
    inMs(ms),
    `${ratio.toFixed(2)} times`,
    verdict,
  );
}

/** One line for a time without a yardstick. */
export function time(what: string, ms: number, limit?: number) {
  columns(what, '', inMs(ms), '', limit === undefined ? '' : judge(ms, limit, `${limit} ms`));
}

export const judge = (value: number, limit: number, text: string) =>
  `   ${value <= limit ? 'good' : 'TOO SLOW'}: at most ${text}`;

import { type Change, settle } from '#/api/outcome';

interface Options {
  /** What the server holds, as far as is known while nothing is being sent. */
  known(): boolean;
  change(on: boolean): Change;
  show(on: boolean): void;
}

/**
 * A switch whose value is stored on the server. It shows each change at once and sends the changes in their order. After
 * the last one it shows the value that the server holds.
 */
export function createServerSwitch({ known, change, show }: Options) {
  let last: Promise<void> = Promise.resolve();
  let waiting = 0;
  let held = false;
  return (on: boolean): Promise<void> => {
    if (waiting === 0) held = known();
    waiting++;
    show(on);
    last = last.then(async () => {
      if ((await settle(change(on))).end === 'done') held = on;
      waiting--;
      if (waiting === 0) show(held);
    });
    return last;
  };
}

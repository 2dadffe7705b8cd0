import { ignoreFailure } from '#/inBackground';

interface Options {
  /** What the server holds, as far as is known while nothing is being sent. */
  known(): boolean;
  /** Resolves with the value that the server holds afterwards. */
  send(on: boolean): Promise<boolean>;
  show(on: boolean): void;
}

/**
 * A switch whose value is stored on the server. It shows each change at once and sends the changes in their order. After
 * the last one it shows the value that the server holds.
 */
export function createServerSwitch({ known, send, show }: Options) {
  let last: Promise<void> = Promise.resolve();
  let waiting = 0;
  let held = false;
  return (on: boolean): Promise<void> => {
    if (waiting === 0) held = known();
    waiting++;
    show(on);
    last = last.then(async () => {
      held = await send(on).catch((error) => {
        ignoreFailure(error);
        return held;
      });
      waiting--;
      if (waiting === 0) show(held);
    });
    return last;
  };
}

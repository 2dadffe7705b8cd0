import { ignoreFailure } from '#/inBackground';

interface Options {
  /** What the server holds at first. */
  held: boolean;
  /** Gives what the server holds then. */
  send(on: boolean): Promise<boolean>;
  show(on: boolean): void;
}

/**
 * A switch whose place the server keeps. It moves at once; every flip is sent, one after the other, and after the last
 * one it shows what the server holds.
 */
export function createServerSwitch({ held, send, show }: Options) {
  let last: Promise<void> = Promise.resolve();
  let waiting = 0;
  return (on: boolean): Promise<void> => {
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

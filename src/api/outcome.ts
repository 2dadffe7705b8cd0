import { growingPauses } from '#/base/wait';
import { ApiError, messageOf, withTimeLimit } from './http';

/**
 * Something that changes what a back end holds: how it is sent, and how one can see that it was made. Only `settle`
 * runs it, so a page cannot claim more of a change than is known.
 */
export interface Change<Answer = unknown> {
  /** Sends it, with the client's own attempts and pauses. */
  send(): Promise<Answer>;
  /** Reads what the call would have answered, or false where the change is not made. Missing where no call tells. */
  find?(): Promise<Answer | false>;
}

/** A change that can be looked up. */
export type Findable<Answer = unknown> = Required<Change<Answer>>;

/** With "unknown" the change may have been made, or may still be. */
export type Outcome<Answer = unknown> =
  { end: 'done'; answer: Answer } | { end: 'refused' | 'unknown'; error: ApiError };

/** How long the page waits for a look at the back end. */
const LOOK_MS = 6000;
/** Longer than a call may still be on its way. */
const FIRST_PAUSE_MS = 30_000;

/**
 * Makes a change and tells how it ended. A success counts, and a refusal; after anything else, the change is looked up.
 * `isAgain`: an earlier attempt at the same change has ended unknown, so it is looked up before anything is sent again.
 */
export async function settle<Answer>(change: Change<Answer>, isAgain = false): Promise<Outcome<Answer>> {
  const earlier = isAgain && (await look(change));
  if (earlier) return earlier;
  try {
    return { end: 'done', answer: await change.send() };
  } catch (caught) {
    const error = caught instanceof ApiError ? caught : new ApiError(0, messageOf(caught));
    // One that was sent before may be refused because it had arrived.
    const mayBeMade = !error.isClientError || error.maybeSentTwice || isAgain;
    return (mayBeMade && (await look(change))) || { end: error.isClientError ? 'refused' : 'unknown', error };
  }
}

async function look<Answer>({ find }: Change<Answer>): Promise<Outcome<Answer> | false> {
  const found = find ? await withTimeLimit(LOOK_MS, find).catch(() => false as const) : false;
  return found !== false && { end: 'done', answer: found };
}

/**
 * Makes changes and remembers the last one whose end is unknown. `about` names what is sent: where the same is sent
 * again, it is looked up first.
 */
export function createAttempts() {
  let unknown: { about: string; find: Change['find'] } | null = null;

  return async function make<Answer>(change: Change<Answer>, about = ''): Promise<Outcome<Answer>> {
    const before = unknown?.about === about ? unknown : null;
    // The first attempt knows what was there before it; the new one may count what has arrived since as known.
    const find = before ? (before.find as Change<Answer>['find']) : change.find;
    const outcome = await settle({ send: () => change.send(), find }, before !== null);
    unknown = outcome.end === 'unknown' ? { about, find } : null;
    return outcome;
  };
}

/**
 * For a change that adds an entry to a list: finds the one that was not among those that the page had loaded. Where
 * nothing is known of these, it finds nothing.
 */
export const newEntry =
  <Entry extends { id: string }>(known: readonly { id: string }[] | undefined, list: () => Promise<readonly Entry[]>) =>
  async (): Promise<Entry | false> =>
    (known && (await list()).find(({ id }) => !known.some((entry) => entry.id === id))) ?? false;

/** For steps that go on only once a change is certain: gives its answer, or fails with the reason. */
export async function answerOf<Answer>(made: Promise<Outcome<Answer>>): Promise<Answer> {
  const outcome = await made;
  if (outcome.end !== 'done') throw outcome.error;
  return outcome.answer;
}

/**
 * Looks a change with an unknown end up again and again, until the back end tells whether it was made. False also where
 * `isOver` says that it matters no more.
 */
export async function learnEnd({ find }: Findable, isOver: () => boolean): Promise<boolean> {
  const pauses = growingPauses(FIRST_PAUSE_MS);
  for (;;) {
    await pauses.wait();
    if (isOver()) return false;
    const found = await withTimeLimit(LOOK_MS, find).catch(() => undefined);
    if (found !== undefined) return found !== false;
  }
}

import { growingPauses } from '#/base/wait';
import { ApiError, messageOf, messages, withTimeLimit } from './http';

/**
 * Something that changes what a back end holds: how it is sent, and how one can see that it was made. Only `settle`
 * runs it, so a page cannot claim more of a change than is known.
 */
export interface Change<Answer = unknown> {
  /** Sends it, with the client's own attempts and pauses. */
  send(): Promise<Answer>;
  /** Reads what the call would have answered, or false where the change is not made. Missing where no call tells. */
  find?(): Promise<Answer | false>;
  /** What a success answers says nothing of the change, so it is looked up then, too. */
  isSilent?: true;
}

/** "refused" is the back end's own word. With "unknown" the change may have been made, or may still be. */
export type Outcome<Answer = unknown> =
  { end: 'done'; answer: Answer } | { end: 'refused' | 'unknown'; error: ApiError };

/** How long the page waits for a look at the back end. */
const LOOK_MS = 6000;
/** Longer than a call may still be on its way. */
const FIRST_PAUSE_MS = 30_000;

/**
 * Makes a change and tells how it ended. `before` is how the last attempt at the same change ended: where that is
 * unknown, nothing is sent again before it has been looked up.
 */
export async function settle<Answer>(change: Change<Answer>, before?: Outcome): Promise<Outcome<Answer>> {
  const earlier = before?.end === 'unknown' && (await look(change));
  if (earlier && 'found' in earlier) return { end: 'done', answer: earlier.found };

  const sent = await send(change);
  if ('answer' in sent && !change.isSilent) return { end: 'done', answer: sent.answer };

  // A refusal is looked up, too: the call may have been sent twice, and the second one found the change made.
  const now = await look(change);
  if ('found' in now) return { end: 'done', answer: now.found };
  // Where only the line has failed since, a success counts.
  if ('answer' in sent && now.why === 'unread') return { end: 'done', answer: sent.answer };
  // To the user, a stranger's answer is none.
  const hasAnswer = 'error' in sent && (sent.error.status === 0 || !sent.error.isForeign);
  const error = hasAnswer ? sent.error : new ApiError(0, messages.unreachable);
  return { end: error.isRefusal ? 'refused' : 'unknown', error };
}

/** For steps that go on only once a change is certain: gives its answer, or fails with the reason. */
export async function answerOf<Answer>(change: Change<Answer>): Promise<Answer> {
  const outcome = await settle(change);
  if (outcome.end !== 'done') throw outcome.error;
  return outcome.answer;
}

/**
 * Looks a change with an unknown end up again and again, until the back end tells whether it was made. False also where
 * `isOver` says that it matters no more.
 */
export async function learnEnd(change: Change, isOver: () => boolean): Promise<boolean> {
  const pauses = growingPauses(FIRST_PAUSE_MS);
  for (;;) {
    await pauses.wait();
    if (isOver()) return false;
    const now = await look(change);
    if ('found' in now || now.why === 'not made') return 'found' in now;
  }
}

/**
 * For a success that answers nothing, and could be a stranger's: it does not count where something else answers in the
 * back end's place. `ask` is a call that only the back end can answer.
 */
export async function witnessed<Answer>(call: Promise<Answer>, ask: () => Promise<unknown>): Promise<Answer> {
  const answer = await call;
  await withTimeLimit(LOOK_MS, ask).catch((error) => {
    if (error instanceof ApiError && error.isForeign) throw error;
  });
  return answer;
}

async function send<Answer>(change: Change<Answer>): Promise<{ answer: Answer } | { error: ApiError }> {
  try {
    return { answer: await change.send() };
  } catch (error) {
    return { error: error instanceof ApiError ? error : new ApiError(0, messageOf(error)) };
  }
}

/** "unread" means that no answer came, "foreign" that something else answers in the back end's place. */
type Look<Answer> = { found: Answer } | { why: 'not made' | 'unread' | 'foreign' };

async function look<Answer>({ find }: Change<Answer>): Promise<Look<Answer>> {
  if (!find) return { why: 'unread' };
  try {
    const found = await withTimeLimit(LOOK_MS, find);
    return found === false ? { why: 'not made' } : { found };
  } catch (error) {
    return { why: error instanceof ApiError && error.isForeign ? 'foreign' : 'unread' };
  }
}

/** The time stamp of an answer has whole seconds. */
const SECOND_MS = 1000;

/** How far the phone's clock is ahead. It counts as right for as long as no answer says otherwise. */
let ahead = 0;

/** `date` is the header of an answer that was written between these two times of the phone's clock. */
export function noteAnswerDate(date: string | null, askedAt: number, answeredAt: number) {
  const writtenAt = Date.parse(date ?? '');
  // Where somebody has set the clock back meanwhile, the next answer tells.
  if (Number.isNaN(writtenAt) || answeredAt < askedAt) return;
  ahead = Math.min(Math.max(ahead, askedAt - writtenAt - SECOND_MS), answeredAt - writtenAt);
}

/** The present time by the back end's clock, to compare with the times that it gives: the phone's may be hours off. */
export const backEndNow = (): number => Date.now() - ahead;

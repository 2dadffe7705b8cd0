/** The time stamp of an answer has whole seconds. */
const SECOND_MS = 1000;

/** The clock of a back end, by the dates of its answers: the phone's may be hours off. */
export function createBackEndClock() {
  /** How far the phone's clock is ahead. It counts as right for as long as no answer says otherwise. */
  let ahead = 0;
  return {
    /** `date` is the header of an answer that was written between these two times of the phone's clock. */
    noteAnswer(date: string | null, askedAt: number, answeredAt: number) {
      const writtenAt = Date.parse(date ?? '');
      // Where somebody has set the clock back meanwhile, the next answer tells.
      if (Number.isNaN(writtenAt) || answeredAt < askedAt) return;
      ahead = Math.min(Math.max(ahead, askedAt - writtenAt - SECOND_MS), answeredAt - writtenAt);
    },
    now: () => Date.now() - ahead,
  };
}

const mainClock = createBackEndClock();
export const noteAnswerDate = mainClock.noteAnswer;
/** The present time by the main back end's clock, to compare with the times that it gives. */
export const backEndNow = mainClock.now;

import { type Change, createAttempts, type Outcome } from '#/api/outcome';
import { prolongTap } from '#/platform/touch';
import { useDraft } from '../drafts';

interface Sending<Answer> {
  /** What is sent. */
  about: string;
  attempt: ReturnType<typeof createAttempts>;
  /** Missing while it is on its way. */
  outcome?: Outcome<Answer>;
}

/**
 * Sends what was typed into a page, once. The app lock, or a message, may take the page away meanwhile, so this is kept
 * in memory beside the draft: the page that is opened anew shows how it goes, and does not send it a second time.
 */
export function useSending<Answer>(key: string) {
  const kept = useDraft<Sending<Answer> | null>(`${key}.sending`, null);
  const { outcome, about = null } = kept.value ?? {};

  return {
    isBusy: kept.value !== null && !outcome,
    /** What is on its way, if anything is. */
    underWay: outcome ? null : about,
    /** Why the last one has failed, and what it was about. */
    failure: outcome && outcome.end !== 'done' && about !== null ? { about, error: outcome.error } : null,

    /**
     * Resolves with how it ended; with undefined while another one is under way, and once the session is over: the next
     * user learns nothing of it. `about` names what is sent: while it stays the same, an attempt with an unknown end is
     * looked up before anything is sent again.
     */
    async send(next: string, change: Change<Answer>): Promise<Outcome<Answer> | undefined> {
      const last = kept.get();
      if (last && !last.outcome) return undefined;
      const mine: Sending<Answer> = { about: next, attempt: last?.attempt ?? createAttempts() };
      kept.set(mine);
      const ended = await mine.attempt(change, next);
      prolongTap();
      if (kept.get() !== mine) return undefined;
      if (ended.end === 'done') kept.clear();
      else kept.set({ ...mine, outcome: ended });
      return ended;
    },
  };
}

import type { OveloPage } from './client';

/** Only the stories on the first pages are counted. */
const MOST_PAGES = 20;

interface Activity {
  published: number;
  /** On stories in every state. */
  reactions: number;
}

/** Counts what a member has published, and how often others have reacted. Rejects when a page is missing. */
export async function countActivity(getPage: (cursor?: string | null) => Promise<OveloPage>): Promise<Activity> {
  const activity = { published: 0, reactions: 0 };
  let cursor: string | null | undefined;
  for (let pages = 0; pages < MOST_PAGES; pages += 1) {
    const page = await getPage(cursor);
    for (const { state, reaction_counts } of page.items) {
      if (state === 'approved') activity.published += 1;
      for (const count of Object.values(reaction_counts ?? {})) activity.reactions += Number(count) || 0;
    }
    cursor = page.next_cursor;
    if (!cursor) break;
  }
  return activity;
}

import { clearDrafts, setDraft, useDraft } from '#/ui/drafts';

const BEGINNING = 'message to ';

/** What is typed to a person or a group and not sent yet. */
export const useMessageDraft = (thread: string) => useDraft(BEGINNING + thread, '');

/** For a thread that was deleted. */
export const forgetMessageDraft = (thread: string): void => setDraft(BEGINNING + thread, undefined);

export const forgetMessageDrafts = (): void => clearDrafts(BEGINNING);

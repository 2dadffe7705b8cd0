import { clearDrafts, useDraft } from '#/ui/drafts';

const BEGINNING = 'message to ';

/** What is typed to a person or a group and not sent yet. */
export const useMessageDraft = (thread: string) => useDraft(BEGINNING + thread, '');

export const forgetMessageDrafts = (): void => clearDrafts(BEGINNING);

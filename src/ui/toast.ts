import { toast } from '#/platform/feedback';

/** A short message that needs no answer; callers translate it. */
export const showToast = (text: string): void => toast(text);

export const notifyComingSoon = (app: string): void => showToast(`${app} is coming soon.`);

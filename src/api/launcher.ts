import { apiRequest } from './client';

/** A short-lived token for one target: the only way in which another back end or a page acts for the user. */
export interface HandoffTokenResult {
  token: string;
}

export const handoffToken = (token: string, targetApp: string) =>
  apiRequest<HandoffTokenResult>('/launcher/handoff-token', {
    method: 'POST',
    token,
    body: { targetApp },
    idempotent: true,
  });

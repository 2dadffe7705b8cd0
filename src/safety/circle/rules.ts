import { ApiError } from '#/api/http';
import type { Translate } from '#/i18n';
import type { AskedYouEntry, CircleMember } from './client';

export const LARGEST_CIRCLE = 3;

export const hasAccepted = ({ state }: { state: string }) => state === 'accepted';

/**
 * Whether this person, who has the user in their circle, is in the user's own one too. The back end's two lists have no
 * identifier in common, only the name: where two people share it, the answer is no.
 */
export const isMutual = (entry: AskedYouEntry, asked: AskedYouEntry[], members: CircleMember[]): boolean =>
  hasAccepted(entry) &&
  asked.filter((other) => hasAccepted(other) && other.name === entry.name).length === 1 &&
  members.some(({ reciprocal_state, member_name }) => reciprocal_state === 'accepted' && member_name === entry.name);

/** Why an invitation failed, for the user to read. */
export function inviteErrorText(error: unknown, t: Translate): string {
  const { code, message } = error instanceof ApiError ? error : { code: undefined, message: '' };
  if (code === 'self') return t('circleInvite.error_self');
  if (code === 'full') return t('circleInvite.error_full');
  if (code === 'exists') return t('circleInvite.error_exists');
  return message || t('circleInvite.error_generic');
}

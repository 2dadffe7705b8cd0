import { ApiError } from '#/api/http';
import type { Translate } from '#/i18n';
import type { CircleMember } from './client';

export const LARGEST_CIRCLE = 3;

export const hasAccepted = ({ state }: { state: string }) => state === 'accepted';

/** Why an invitation failed, for the user to read. */
export function inviteErrorText(error: unknown, t: Translate): string {
  const { code, message } = error instanceof ApiError ? error : { code: undefined, message: '' };
  if (code === 'self') return t('circleInvite.error_self');
  if (code === 'full') return t('circleInvite.error_full');
  if (code === 'exists') return t('circleInvite.error_exists');
  return message || t('circleInvite.error_generic');
}

/** Whether the circle has a new entry: an invitation whose answer got lost has then arrived. */
export const hasNewEntry = (before: CircleMember[] | undefined, now: CircleMember[]) =>
  before !== undefined && now.some(({ id }) => !before.some((member) => member.id === id));

import type { UserProfile } from '#/api/account';
import type { CachedUser } from '#/api/auth';
import type { AccessibleApp } from '#/api/launcher';
import { writeDate } from '#/base/days';
import type { TextKey } from '#/i18n';

export interface AppRoles {
  isProfessional: boolean;
  isLandlord: boolean;
  isDual: boolean;
}

export interface RoleBadge {
  label: string;
  tone: 'verified' | 'pending' | 'plain';
}

/** The user's roles, taken from all sub-apps together. */
export function rolesFromApps(apps: readonly Pick<AccessibleApp, 'roles'>[]): AppRoles {
  const roles = new Set(apps.flatMap((app) => app?.roles ?? []));
  const isProfessional = roles.has('professional');
  const isLandlord = roles.has('landlord');
  return { isProfessional, isLandlord, isDual: isProfessional && isLandlord };
}

const BADGES = new Map<unknown, RoleBadge>([
  ['approved', { label: 'Verified professional', tone: 'verified' }],
  ['pending', { label: 'Professional, verification pending', tone: 'pending' }],
  ['rejected', { label: 'Professional, verification rejected', tone: 'plain' }],
]);

export function roleBadges({ isProfessional }: AppRoles, verificationStatus: unknown): RoleBadge[] {
  return isProfessional ? [BADGES.get(verificationStatus) ?? { label: 'Professional', tone: 'plain' }] : [];
}

/** Only professionals file reports, which outlive their account. */
export const showsCaveoCopy = ({ isProfessional }: AppRoles): boolean => isProfessional;

type ShownAccount = Pick<UserProfile, 'workingName' | 'email' | 'username' | 'usernameChangeAvailable'> & {
  verificationStatus?: string;
};

/** Values of the profile; until it is loaded, those of the session's record. */
export function shownAccount(profile: UserProfile | null, user: CachedUser | null): ShownAccount {
  return {
    workingName: profile?.workingName ?? user?.workingName ?? '',
    email: profile?.email ?? user?.email ?? '',
    username: profile?.username ?? user?.username ?? '',
    usernameChangeAvailable: profile?.usernameChangeAvailable ?? false,
    verificationStatus: profile?.verificationStatus ?? user?.verificationStatus,
  };
}

/** Fields that were edited. A field that is missing shows the stored value. */
export interface DetailsDraft {
  workingName?: string;
  phone?: string;
}

interface StoredDetails {
  workingName: string;
  /** Null for none, undefined while the profile is not loaded. */
  phone?: string | null;
}

export const shownDetails = (draft: DetailsDraft, stored: StoredDetails) => ({
  workingName: draft.workingName ?? stored.workingName,
  phone: draft.phone ?? stored.phone ?? '',
});

/** What a save sends: only fields that were edited and differ from what is stored. A phone of null removes it. */
export function changedDetails(draft: DetailsDraft, stored: StoredDetails) {
  const workingName = draft.workingName?.trim();
  const phone = draft.phone?.trim();
  return {
    ...(workingName && workingName !== stored.workingName && { workingName }),
    ...(phone !== undefined && phone !== (stored.phone ?? '') && { phone: phone || null }),
  };
}

/** "5 March 1990", for a day or a moment; null for what is no date. Months are English in every language of the app. */
export const longDate = (text: string | null | undefined): string | null =>
  writeDate(text ?? '', { day: 'numeric', month: 'long', year: 'numeric' });

export function verificationText(status: string | undefined): TextKey {
  if (status === 'approved') return 'account.verified_professional';
  return status === 'rejected' ? 'account.not_approved' : 'account.pending_review';
}

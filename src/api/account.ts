import { ignoreFailure, inBackground } from '#/base/inBackground';
import { markDeletion, unmarkDeletion } from '#/platform/sweep';
import { apiRequest } from './client';
import { ApiError, isRefusal, whole } from './http';
import { type Change, type Findable, witnessed } from './outcome';
import { idOf } from './records';

export interface UserProfile {
  id: string;
  workingName: string;
  email: string;
  username: string;
  usernameChangeAvailable: boolean;
  verificationStatus: 'approved' | 'pending' | 'rejected';
  createdAt: string;
  dateOfBirth?: string;
  phone: string | null;
  marketingConsent: boolean;
  avatarKey?: string;
  avatarUrl: string | null;
  avatarPhotoStatus?: string;
}

export type AvatarPhoto = Pick<UserProfile, 'avatarUrl' | 'avatarPhotoStatus'>;

export async function getMe(token: string): Promise<UserProfile> {
  const profile = await whole(apiRequest<UserProfile>('/users/me', { token }), ({ id }) => idOf(id) !== '');
  // A deletion that got no answer was not made.
  inBackground(unmarkDeletion(idOf(profile.id)));
  return profile;
}

/** No call reads a password, but the new one replaces itself only where it holds. */
export function changePassword(token: string, current: string, newPassword: string): Findable {
  const changeFrom = (currentPassword: string) =>
    witnessed(
      apiRequest('/users/me/password', { method: 'PATCH', token, body: { currentPassword, newPassword } }),
      () => getMe(token),
    );
  return {
    send: () => changeFrom(current),
    find: () =>
      changeFrom(newPassword).then(
        () => true,
        (error) => {
          if (error instanceof ApiError && error.isRefusal) return false;
          throw error;
        },
      ),
  };
}

/** Refused with the code "taken", "reserved", "already_changed", or another one for a handle of the wrong form. */
export const changeUsername = (token: string, username: string): Change => ({
  async send() {
    const { status } = await whole(
      apiRequest<{ status: string }>('/users/me/username', { method: 'PATCH', token, body: { username } }),
      (answer) => typeof answer.status === 'string',
    );
    // The refusal has no words of its own.
    if (status !== 'ok') throw new ApiError(409, '', undefined, status, true);
  },
  find: async () => (await getMe(token)).username === username,
});

/** `status`: "taken", "reserved", "invalid", or a value that means free. */
export const checkUsername = (token: string, username: string) =>
  apiRequest<{ status: string }>(`/users/me/username/check?username=${encodeURIComponent(username)}`, { token });

/**
 * With the account its sessions end. One that had ended before says nothing, so that is looked up first.
 *
 * A mark on the phone lets the end of the session erase the account's records, also when the answer gets lost or the app
 * is ended. A refusal takes it away, and so does `getMe` where the account is still there.
 */
export function deleteAccount(token: string): Change {
  let userId = '';
  const mark = () => markDeletion(userId).catch(ignoreFailure);
  return {
    isSilent: true,
    async send() {
      userId = idOf((await getMe(token)).id);
      await mark();
      await apiRequest('/users/me', { method: 'DELETE', token }).catch(async (error) => {
        const isRefused = error instanceof ApiError && error.isRefusal && error.status !== 401;
        if (isRefused) await unmarkDeletion(userId).catch(ignoreFailure);
        throw error;
      });
    },
    find: () =>
      getMe(token).then(
        () => false,
        async (error) => {
          if (!userId || !isRefusal(error, 401)) throw error;
          // An answer from before the deletion may have come late.
          await mark();
          return true;
        },
      ),
  };
}

const isPhoto = (answer: AvatarPhoto) => answer.avatarUrl === null || typeof answer.avatarUrl === 'string';

/** `before` is the picture that the new one replaces. */
export const uploadAvatarPhoto = (
  token: string,
  before: AvatarPhoto,
  imageBase64: string,
  mime: string,
): Change<AvatarPhoto> => ({
  send: () =>
    whole(
      apiRequest<AvatarPhoto>('/users/me/avatar/photo', { method: 'POST', token, body: { imageBase64, mime } }),
      isPhoto,
    ),
  async find() {
    const now = await getMe(token);
    // The rest of an address may be a signature that changes with each answer.
    const [placeNow, placeBefore] = [now, before].map(({ avatarUrl }) => avatarUrl?.replace(/\?.*/, ''));
    return placeNow !== undefined && placeNow !== placeBefore && now;
  },
});

export const removeAvatarPhoto = (token: string): Change<AvatarPhoto> => ({
  send: () => whole(apiRequest<AvatarPhoto>('/users/me/avatar/photo', { method: 'DELETE', token }), isPhoto),
  async find() {
    const now = await getMe(token);
    return now.avatarUrl === null && now.avatarPhotoStatus !== 'pending' && now;
  },
});

/** Sends a link to the new address. No call tells whether it is out. */
export const requestEmailChange = (token: string, newEmail: string): Change => ({
  send: () =>
    witnessed(apiRequest('/users/me/email/request-change', { method: 'POST', token, body: { newEmail } }), () =>
      getMe(token),
    ),
});

/** The date as "YYYY-MM-DD". */
export function setDateOfBirth(token: string, dateOfBirth: string): Change {
  let isClosed = false;
  return {
    isSilent: true,
    async send() {
      await apiRequest('/users/me/date-of-birth', { method: 'POST', token, body: { dateOfBirth } }).catch((error) => {
        isClosed = error.code === 'UNDER_18';
        throw error;
      });
    },
    // Another call of a closed account would sign out before its owner has read why.
    find: async () => !isClosed && (await getMe(token)).dateOfBirth === dateOfBirth,
  };
}

export const setUserLanguage = (token: string, language: string) =>
  apiRequest('/users/me/language', { method: 'PATCH', token, body: { language } });

type OneOf<Name extends keyof UserProfile> = Pick<UserProfile, Name>;

/** Changes one member of the profile. `isSame` tells whether what is stored is what was sent. */
const updateProfile = <Name extends 'workingName' | 'phone' | 'marketingConsent'>(
  token: string,
  path: string,
  name: Name,
  value: UserProfile[Name],
  isSame = (stored: UserProfile[Name]) => stored === value,
): Change<OneOf<Name>> => ({
  send: () =>
    whole(
      apiRequest<OneOf<Name>>(`/users/me/${path}`, { method: 'PATCH', token, body: { [name]: value } }),
      (answer) => answer[name] === null || typeof answer[name] === typeof (value ?? ''),
    ),
  async find() {
    const now = await getMe(token);
    return isSame(now[name]) && now;
  },
});

export const updateAvatar = (token: string, avatarKey: string): Change => ({
  send: () => apiRequest('/users/me/avatar', { method: 'PATCH', token, body: { avatarKey } }),
  find: async () => (await getMe(token)).avatarKey === avatarKey,
});

export const updateMarketingConsent = (token: string, marketingConsent: boolean) =>
  updateProfile(token, 'marketing-consent', 'marketingConsent', marketingConsent);

export const updateName = (token: string, workingName: string) =>
  updateProfile(token, 'name', 'workingName', workingName);

/** Without the area's prefix, which the back end writes in another form than people do. */
const lastDigits = (phone: string | null) => phone?.replace(/\D/g, '').slice(-8) ?? null;

/** Null removes the number. */
export const updatePhone = (token: string, phone: string | null) =>
  updateProfile(token, 'phone', 'phone', phone, (stored) => lastDigits(stored) === lastDigits(phone));

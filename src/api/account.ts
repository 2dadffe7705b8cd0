import { ignoreFailure } from '#/base/inBackground';
import { markDeletion } from '#/platform/sweep';
import { apiRequest } from './client';
import { ApiError, isRefusal, unreadable } from './http';
import type { Change, Findable } from './outcome';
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
  const profile = await apiRequest<UserProfile | null>('/users/me', { token });
  if (!profile || !idOf(profile.id)) throw unreadable();
  return profile;
}

/** No call reads a password, but the new one replaces itself only where it holds. */
export function changePassword(token: string, current: string, newPassword: string): Findable {
  const changeFrom = (currentPassword: string) =>
    apiRequest('/users/me/password', { method: 'PATCH', token, body: { currentPassword, newPassword } });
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
    const answer = await apiRequest<{ status?: string } | null>('/users/me/username', {
      method: 'PATCH',
      token,
      body: { username },
    });
    // The refusal has no words of its own.
    if (answer?.status !== 'ok') throw new ApiError(409, '', undefined, answer?.status);
  },
  find: async () => (await getMe(token)).username === username,
});

/** `status`: "taken", "reserved", "invalid", or a value that means free. */
export const checkUsername = (token: string, username: string) =>
  apiRequest<{ status: string }>(`/users/me/username/check?username=${encodeURIComponent(username)}`, { token });

/** Once the back end has answered, a mark on the phone lets the end of the session erase what it keeps of the account. */
export function deleteAccount(token: string, userId: string): Change {
  let wasThere = false;
  const mark = () => markDeletion(userId).catch(ignoreFailure);
  return {
    async send() {
      wasThere = await getMe(token).then(
        () => true,
        () => false,
      );
      await apiRequest('/users/me', { method: 'DELETE', token });
      await mark();
    },
    find: () =>
      getMe(token).then(
        () => {
          // What ends the session from now on may be something else.
          wasThere = false;
          return false;
        },
        async (error) => {
          // With the account its sessions end. One that had ended before says nothing of the account.
          if (!wasThere || !isRefusal(error, 401)) throw error;
          await mark();
          return true;
        },
      ),
  };
}

/** `before` is the picture that the new one replaces. */
export const uploadAvatarPhoto = (
  token: string,
  before: AvatarPhoto,
  imageBase64: string,
  mime: string,
): Change<AvatarPhoto | null> => ({
  send: () => apiRequest('/users/me/avatar/photo', { method: 'POST', token, body: { imageBase64, mime } }),
  async find() {
    const now = await getMe(token);
    // The rest of an address may be a signature that changes with each answer.
    const [placeNow, placeBefore] = [now, before].map(({ avatarUrl }) => avatarUrl?.replace(/\?.*/, ''));
    return placeNow !== undefined && placeNow !== placeBefore && now;
  },
});

export const removeAvatarPhoto = (token: string): Change<AvatarPhoto | null> => ({
  send: () => apiRequest('/users/me/avatar/photo', { method: 'DELETE', token }),
  async find() {
    const now = await getMe(token);
    return now.avatarUrl === null && now.avatarPhotoStatus !== 'pending' && now;
  },
});

/** Sends a link to the new address. No call tells whether it is out. */
export const requestEmailChange = (token: string, newEmail: string): Change => ({
  send: () => apiRequest('/users/me/email/request-change', { method: 'POST', token, body: { newEmail } }),
});

/** The date as "YYYY-MM-DD". Not looked up: one that has arrived is refused with "DOB_ALREADY_SET" the next time. */
export const setDateOfBirth = (token: string, dateOfBirth: string): Change => ({
  send: () => apiRequest('/users/me/date-of-birth', { method: 'POST', token, body: { dateOfBirth } }),
});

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
  async send() {
    const sent = { [name]: value } as OneOf<Name>;
    const answer = await apiRequest<OneOf<Name> | null>(`/users/me/${path}`, { method: 'PATCH', token, body: sent });
    // What the answer does not tell is what was sent.
    return answer && typeof answer[name] === typeof value ? answer : sent;
  },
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

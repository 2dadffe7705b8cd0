import { apiRequest } from './client';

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

export const getMe = (token: string) => apiRequest<UserProfile>('/users/me', { token });

export const changePassword = (token: string, currentPassword: string, newPassword: string) =>
  apiRequest('/users/me/password', { method: 'PATCH', token, body: { currentPassword, newPassword } });

/** `status`: "ok", "taken", "reserved", "already_changed", or another value for a handle of the wrong form. */
export const changeUsername = (token: string, username: string) =>
  apiRequest<{ status: string }>('/users/me/username', { method: 'PATCH', token, body: { username } });

/** `status`: "taken", "reserved", "invalid", or a value that means free. */
export const checkUsername = (token: string, username: string) =>
  apiRequest<{ status: string }>(`/users/me/username/check?username=${encodeURIComponent(username)}`, { token });

export const deleteAccount = (token: string) => apiRequest('/users/me', { method: 'DELETE', token });

export const removeAvatarPhoto = (token: string) =>
  apiRequest<AvatarPhoto>('/users/me/avatar/photo', { method: 'DELETE', token });

export const requestEmailChange = (token: string, newEmail: string) =>
  apiRequest('/users/me/email/request-change', { method: 'POST', token, body: { newEmail } });

/** The date as "YYYY-MM-DD". */
export const setDateOfBirth = (token: string, dateOfBirth: string) =>
  apiRequest('/users/me/date-of-birth', { method: 'POST', token, body: { dateOfBirth } });

export const setUserLanguage = (token: string, language: string) =>
  apiRequest('/users/me/language', { method: 'PATCH', token, body: { language } });

export const updateAvatar = (token: string, avatarKey: string) =>
  apiRequest('/users/me/avatar', { method: 'PATCH', token, body: { avatarKey } });

export const updateMarketingConsent = (token: string, marketingConsent: boolean) =>
  apiRequest<{ marketingConsent: boolean }>('/users/me/marketing-consent', {
    method: 'PATCH',
    token,
    body: { marketingConsent },
  });

export const updateName = (token: string, workingName: string) =>
  apiRequest<{ workingName: string }>('/users/me/name', { method: 'PATCH', token, body: { workingName } });

/** Null removes the number. */
export const updatePhone = (token: string, phone: string | null) =>
  apiRequest<{ phone: string | null }>('/users/me/phone', { method: 'PATCH', token, body: { phone } });

export const uploadAvatarPhoto = (token: string, imageBase64: string, mime: string) =>
  apiRequest<AvatarPhoto>('/users/me/avatar/photo', { method: 'POST', token, body: { imageBase64, mime } });

import { deviceInfo } from '#/platform/native/deviceInfo';
import { apiRequest } from './client';

export interface DeviceInfo {
  deviceId: string | null;
  label: string;
  platform: string;
}

interface DeviceRegistration extends DeviceInfo {
  appVersion: string;
  firstSignIn: boolean;
}

export interface SignedInDevice {
  id: string;
  label: string;
  isCurrent: boolean;
  /** Milliseconds since 1970. */
  lastActive: number;
}

export const getDeviceInfo = (): DeviceInfo => ({
  deviceId: deviceInfo.deviceId || null,
  label: deviceInfo.label || 'This phone',
  platform: deviceInfo.platform || 'android',
});

/** Resolves with a new access token when the back end hands one out. */
export async function registerDevice(token: string, registration: DeviceRegistration): Promise<string | null> {
  const answer = await apiRequest<{ accessToken?: string } | null>('/devices', {
    method: 'POST',
    token,
    body: registration,
    idempotent: true,
  });
  return answer?.accessToken ?? null;
}

export const listDevices = async (token: string) =>
  (await apiRequest<{ devices: SignedInDevice[] }>('/devices', { token })).devices;

export async function revokeDevice(token: string, id: string): Promise<void> {
  await apiRequest(`/devices/${encodeURIComponent(id)}/revoke`, { method: 'POST', token });
}

export const revokeOtherDevices = (token: string) =>
  apiRequest<{ revoked: number }>('/devices/revoke-others', { method: 'POST', token });

export async function signOutCurrentDevice(token: string): Promise<void> {
  await apiRequest('/devices/signout-current', { method: 'POST', token });
}

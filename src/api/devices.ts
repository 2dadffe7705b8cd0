/*
 * Describes this phone to the back end and lists or signs out the devices of an account. The two
 * revocations are changes with a `send` and a `find`: the second reads the device list again to
 * tell whether the first took effect, so both depend on `listDevices` throwing rather than giving
 * a wrong list.
 */
import { deviceInfo } from '#/platform/native/deviceInfo';
import { apiRequest } from './client';
import { unreadable } from './http';
import type { Change } from './outcome';
import { idOf } from './records';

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

/**
 * An empty id counts as none, which `??` would let through.
 */
export const getDeviceId = (): DeviceInfo['deviceId'] => deviceInfo.deviceId || null;

export const getDeviceInfo = (): DeviceInfo => ({
  deviceId: getDeviceId(),
  label: deviceInfo.label || 'This phone',
  platform: deviceInfo.platform || 'android',
});

/** Resolves with a new access token when the back end hands one out. */
export async function registerDevice(token: string, registration: DeviceRegistration): Promise<string | null> {
  // Marked as idempotent, so `apiRequest` may repeat this POST as it does a GET.
  const answer = await apiRequest<{ accessToken?: string } | null>('/devices', {
    method: 'POST',
    token,
    body: registration,
    idempotent: true,
  });
  return answer?.accessToken ?? null;
}

export async function listDevices(token: string): Promise<SignedInDevice[]> {
  const answer = await apiRequest<{ devices: SignedInDevice[] } | null>('/devices', { token });
  // A missing list must not pass for an empty one: both `find` methods below would take that as
  // proof that the devices are gone.
  if (!Array.isArray(answer?.devices)) throw unreadable();
  return answer.devices;
}

export const revokeDevice = (token: string, id: string): Change => ({
  send: () => apiRequest(`/devices/${encodeURIComponent(id)}/revoke`, { method: 'POST', token }),
  find: async () => !(await listDevices(token)).some((device) => idOf(device?.id) === id),
});

/** Signs out all devices but this one. `known` are those that were signed in; it answers how many have gone. */
export const revokeOtherDevices = (token: string, known: SignedInDevice[]): Change<{ revoked: number }> => ({
  async send() {
    const answer = await apiRequest<{ revoked: number } | null>('/devices/revoke-others', { method: 'POST', token });
    if (typeof answer?.revoked !== 'number') throw unreadable();
    return answer;
  },
  async find() {
    const isAlone = (await listDevices(token)).every((device) => device?.isCurrent);
    // The devices that have gone are no longer in the list, so the number comes from `known`:
    // three devices, one of them current, give 2. If another device is still signed in, the answer
    // is false.
    return isAlone && { revoked: known.filter(({ isCurrent }) => !isCurrent).length };
  },
});

export async function signOutCurrentDevice(token: string): Promise<void> {
  await apiRequest('/devices/signout-current', { method: 'POST', token });
}

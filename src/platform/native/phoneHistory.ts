import { hasNativeModule, nativeModule } from './module';

export interface RecentContact {
  /** As the phone has stored it. */
  number: string;
  /** "call" for a call; anything else is a text message. */
  kind: string;
  /** Milliseconds since 1970. */
  at: number;
}

export interface PhoneHistoryPermissions {
  sms: boolean;
  callLog: boolean;
}

interface PhoneHistory {
  hasPermissions(): Promise<PhoneHistoryPermissions>;
  requestPermissions(): Promise<PhoneHistoryPermissions>;
  recentNumbers(days: number): Promise<RecentContact[]>;
}

const phoneHistory = nativeModule<PhoneHistory>('PhoneHistory');

export const phoneHistoryAvailable = hasNativeModule('PhoneHistory');

/** Asks the user for access to text messages and to the call log. */
export async function requestPhoneHistoryPermissions(): Promise<PhoneHistoryPermissions> {
  const refused = { sms: false, callLog: false };
  try {
    return (await phoneHistory.requestPermissions?.()) ?? refused;
  } catch {
    return refused;
  }
}

/**
 * Who called or texted this phone lately. Fails when the phone's history cannot be read, also where the user has taken
 * back the access to half of it: the other half would pass for everybody.
 */
export async function recentContactNumbers(days = 30): Promise<RecentContact[]> {
  const access = await phoneHistory.hasPermissions?.();
  if (access && !(access.sms && access.callLog)) throw new Error('no access to texts and calls');
  return (await phoneHistory.recentNumbers?.(days)) ?? [];
}

export const PIN_LENGTH = 4;

const RELOCK_AFTER_MS = 120000;

/** Just longer than it takes, on a slow line, to have a call refused for its old access token and get a new one. */
export const LATE_TOKEN_MS = 40_000;

/** Also true when the phone's clock was set back meanwhile. */
export const isAwayTooLong = (leftAt: number, now: number): boolean => now < leftAt || now - leftAt > RELOCK_AFTER_MS;

export interface LockFacts {
  biometricLockEnabled: boolean;
  hasPin: boolean;
  /** The kind of biometric check the phone offers, or null. */
  biometryType: string | null;
  /** The user chose to unlock by biometrics alone. */
  hasDeclinedPin: boolean;
}

/** A PIN is the only way in where the phone offers no other. */
export const isPinNeeded = ({ biometricLockEnabled, hasPin, biometryType, hasDeclinedPin }: LockFacts): boolean =>
  biometricLockEnabled && !hasPin && (biometryType === null || !hasDeclinedPin);

export type LockMode = 'setup-enter' | 'setup-confirm' | 'biometric' | 'pin';

interface LockSituation {
  needsPinSetup: boolean;
  manualPinSetupRequested: boolean;
  isLocked: boolean;
  biometryType: string | null;
}

/** What the lock screen begins with. A wish for a new PIN waits until the app is unlocked. */
export function firstMode({ needsPinSetup, manualPinSetupRequested, isLocked, biometryType }: LockSituation): LockMode {
  if (needsPinSetup || (manualPinSetupRequested && !isLocked)) return 'setup-enter';
  return biometryType ? 'biometric' : 'pin';
}

export const isFaceCheck = (biometryType: string | null): boolean =>
  biometryType === 'Face' || biometryType === 'FaceID';

export function biometryName(biometryType: string | null): string {
  if (isFaceCheck(biometryType)) return 'Face unlock';
  return biometryType === 'Iris' ? 'Iris unlock' : 'Fingerprint';
}

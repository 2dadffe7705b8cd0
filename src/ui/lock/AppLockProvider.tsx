import { createContext, type ReactNode, useContext, useEffect, useState } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { onAppActive } from '#/platform/appState';
import { startCounting } from '#/platform/elapsed';
import { storage } from '#/platform/storage';
import { isAwayTooLong, isPinNeeded, LATE_TOKEN_MS, type LockFacts } from './rules';
import { clearAccountPin, getSupportedBiometryType, hasPin, savePin, verifyBiometrics, verifyPin } from './unlocking';

/** One switch for the phone, shared by all accounts. */
const SWITCH_KEY = 'caveo_biometric_lock_enabled';
const pinDeclinedKey = (userId: string) => `caveo_pin_setup_declined_${userId}` as const;

interface AppLockContextValue {
  /** The lock's settings have been read, or nobody is signed in. */
  hydrated: boolean;
  /** They have been read for the user who is signed in now. Until then the app counts as locked. */
  isSettled: boolean;
  biometricLockEnabled: boolean;
  hasPin: boolean;
  biometryType: string | null;
  needsPinSetup: boolean;
  manualPinSetupRequested: boolean;
  isLocked: boolean;
  /** Only a renewed session has locked: nobody has left the phone, and the lock may wait for a better moment. */
  canWait: boolean;
  setBiometricLockEnabled(on: boolean): Promise<void>;
  completePinSetup(pin: string): Promise<void>;
  /** Chooses biometric unlock without a PIN. */
  declinePinSetup(): Promise<void>;
  requestManualPinSetup(): void;
  cancelManualPinSetup(): void;
  unlockWithBiometrics(): Promise<boolean>;
  unlockWithPin(pin: string): Promise<boolean>;
  forgetAccount(userId: string): Promise<void>;
}

interface LockState extends LockFacts {
  hydrated: boolean;
  /** Whose facts these are; null without a session. */
  userId: string | null;
  /** The user has started the app, signed in, stayed away or turned the lock on; or only the session was renewed. */
  lockedBy: 'user' | 'session' | null;
  /** Milliseconds since the app was last unlocked. */
  sinceUnlock: () => number;
  manualPinSetupRequested: boolean;
}

const atStart: LockState = {
  hydrated: false,
  userId: null,
  biometricLockEnabled: true,
  hasPin: false,
  biometryType: null,
  hasDeclinedPin: false,
  lockedBy: 'user',
  sinceUnlock: () => Number.POSITIVE_INFINITY,
  manualPinSetupRequested: false,
};

async function readFacts(userId: string): Promise<LockFacts> {
  const [lockSwitch, pin, declined, biometryType] = await Promise.all([
    storage.get(SWITCH_KEY).catch(() => null),
    hasPin(userId),
    // Taken for a choice of biometrics alone: else whoever holds the phone could set a PIN, and be in.
    storage.get(pinDeclinedKey(userId)).catch(() => 'true'),
    getSupportedBiometryType(),
  ]);
  return {
    biometricLockEnabled: lockSwitch === null || lockSwitch === 'true',
    hasPin: pin,
    biometryType,
    hasDeclinedPin: declined === 'true',
  };
}

const AppLockContext = createContext<AppLockContextValue | null>(null);

/** Keeps a signed-in session behind the phone's biometric check or a PIN. */
export function AppLockProvider({ children }: { children: ReactNode }) {
  const { token, lockingTokens, user } = useAuth();
  const userId = token ? (user?.id ?? null) : null;
  const [state, setState] = useState(atStart);
  const { biometricLockEnabled } = state;
  const update = (changes: Partial<LockState>) => setState((current) => ({ ...current, ...changes }));

  // A new access token locks again, unless its user has just unlocked: on a slow line it comes after her PIN.
  useEffect(() => {
    if (!userId) {
      update({ hydrated: true, userId: null, lockedBy: null, manualPinSetupRequested: false });
      return;
    }
    let isCurrent = true;
    void readFacts(userId).then((facts) => {
      if (!isCurrent) return;
      setState((current) => {
        const next = { ...current, ...facts, hydrated: true, userId };
        if (current.userId === userId && current.sinceUnlock() < LATE_TOKEN_MS) return next;
        const by = current.userId !== userId || current.lockedBy === 'user' ? 'user' : 'session';
        return { ...next, lockedBy: facts.biometricLockEnabled ? by : null };
      });
    });
    return () => {
      isCurrent = false;
    };
  }, [lockingTokens, userId]);

  useEffect(() => {
    let leftAt: number | null = null;
    return onAppActive((active) => {
      if (active && leftAt !== null && biometricLockEnabled && isAwayTooLong(leftAt, Date.now())) {
        update({ lockedBy: 'user' });
      }
      leftAt = active ? null : Date.now();
    });
  }, [biometricLockEnabled]);

  const isSettled = state.userId === userId;

  const unlockIf = (isRight: boolean) => {
    if (isRight) update({ lockedBy: null, sinceUnlock: startCounting() });
    return isRight;
  };
  const value: AppLockContextValue = {
    hydrated: state.hydrated,
    isSettled,
    biometricLockEnabled,
    hasPin: state.hasPin,
    biometryType: state.biometryType,
    needsPinSetup: isSettled && isPinNeeded(state),
    manualPinSetupRequested: state.manualPinSetupRequested,
    isLocked: state.lockedBy !== null || !isSettled,
    canWait: isSettled && state.lockedBy === 'session' && !isPinNeeded(state),

    async setBiometricLockEnabled(on) {
      update({ biometricLockEnabled: on });
      await storage.set(SWITCH_KEY, String(on));
      update({ lockedBy: on ? 'user' : null });
    },
    async completePinSetup(pin) {
      if (!userId) return;
      await savePin(userId, pin);
      update({ hasPin: true, manualPinSetupRequested: false, lockedBy: null, sinceUnlock: startCounting() });
    },
    async declinePinSetup() {
      if (!userId) return;
      update({ hasDeclinedPin: true });
      await storage.set(pinDeclinedKey(userId), 'true');
    },
    requestManualPinSetup: () => update({ manualPinSetupRequested: true }),
    cancelManualPinSetup: () => update({ manualPinSetupRequested: false }),
    unlockWithBiometrics: async () => unlockIf(await verifyBiometrics()),
    unlockWithPin: async (pin) => userId !== null && unlockIf(await verifyPin(userId, pin)),
    async forgetAccount(id) {
      await Promise.all([clearAccountPin(id), storage.remove(pinDeclinedKey(id))]);
    },
  };
  return <AppLockContext value={value}>{children}</AppLockContext>;
}

export function useAppLock(): AppLockContextValue {
  const value = useContext(AppLockContext);
  if (!value) throw new Error('useAppLock must be used within an AppLockProvider');
  return value;
}

import { ignoreFailure } from '#/base/inBackground';
import { credentials } from '#/platform/credentials';
import { bytesToHex, randomBytes, sha256, utf8ToBytes } from '#/platform/crypto';

// What opens the app lock: a PIN of the user's, or the phone's own biometric check.

const BIOMETRIC_GATE = 'caveo_biometric_gate';

interface PinRecord {
  salt: string;
  hash: string;
}

export const pinServiceFor = (userId: string) => `caveo_pin_${userId}` as const;
export const randomSalt = () => bytesToHex(randomBytes(8));

const hashPin = (salt: string, pin: string) => bytesToHex(sha256(utf8ToBytes(salt + pin)));

/** A store that cannot be read counts as holding one: without a PIN the lock offers to set a new one, and opens. */
export const hasPin = (userId: string) => credentials.has(pinServiceFor(userId)).catch(() => true);

export async function savePin(userId: string, pin: string) {
  const salt = randomSalt();
  const record: PinRecord = { salt, hash: hashPin(salt, pin) };
  await credentials.set(pinServiceFor(userId), { username: 'pin', password: JSON.stringify(record) });
}

export async function verifyPin(userId: string, pin: string): Promise<boolean> {
  try {
    const { salt, hash } = JSON.parse((await credentials.get(pinServiceFor(userId)))?.password ?? 'null') as PinRecord;
    return hashPin(salt, pin) === hash;
  } catch {
    return false;
  }
}

export const clearAccountPin = (userId: string) => credentials.remove(pinServiceFor(userId));

export const getSupportedBiometryType = () => credentials.biometryType().catch(() => null);

/**
 * The phone asks for a biometric check. The gate entry, whose key needs the same check, then confirms the answer; what
 * it holds does not matter. Reading it alone would ask nothing shortly after the phone was unlocked.
 */
export async function verifyBiometrics(): Promise<boolean> {
  const prompt = { title: 'Unlock Kestrava', cancel: 'Use PIN instead' };
  try {
    if (!(await credentials.confirm(prompt))) return false;
    if (!(await credentials.has(BIOMETRIC_GATE))) {
      await credentials.set(BIOMETRIC_GATE, { username: 'gate', password: 'open' }, prompt);
    }
    return (await credentials.get(BIOMETRIC_GATE, prompt)) !== null;
  } catch {
    // A changed screen lock makes the entry unreadable for good: the next check begins with a new one.
    await credentials.remove(BIOMETRIC_GATE).catch(ignoreFailure);
    return false;
  }
}

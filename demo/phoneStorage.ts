import { createHash } from 'node:crypto';
import { DEMO_PASSWORD } from '../standin/seed.ts';
import type { PhoneStorage } from './page/writeStorage.ts';

export interface StartOptions {
  mode?: 'light' | 'dark';
  /** A phone on which the app has never run: every gate of a first start is up, and the app lock is on. */
  isFirstStart?: boolean;
  /** Signed in as this demo person; with a PIN, the app lock is on. */
  signedInAs?: { username: string; pin?: string };
  /** What else the phone holds. */
  holds?: PhoneStorage;
}

/** What a phone holds whose owner has picked a language, accepted the disclaimer and switched the app lock off. */
const PAST_THE_GATES = {
  'lang.picked': '1',
  kestrava_disclaimer_acceptance: JSON.stringify({ version: 99, code: 99999 }),
  caveo_biometric_lock_enabled: 'false',
};

/** What the app finds on a phone, so that nobody has to tap her way to this point. Signing in takes a new session. */
export async function prepareStorage(
  standInUrl: string,
  { mode, isFirstStart, signedInAs, holds }: StartOptions,
): Promise<PhoneStorage> {
  const session = signedInAs && (await openSession(standInUrl, signedInAs));
  return {
    ...holds,
    'kestrava values': {
      ...holds?.['kestrava values'],
      ...(!isFirstStart && PAST_THE_GATES),
      ...(mode && { kestrava_mode: mode }),
      ...session?.values,
    },
    'kestrava-credentials entries': { ...holds?.['kestrava-credentials entries'], ...session?.secrets },
  };
}

async function openSession(standInUrl: string, { username, pin }: { username: string; pin?: string }) {
  const response = await fetch(`${standInUrl}/auth/login`, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify({ email: `${username}@example.com`, password: DEMO_PASSWORD }),
  });
  if (!response.ok) throw new Error(`${username} cannot sign in: ${response.status} ${await response.text()}`);
  const { accessToken, refreshToken, user } = (await response.json()) as {
    accessToken: string;
    refreshToken: string;
    user: { id: string };
  };
  const secret = (password: string) => ({ username: 'test', password, biometric: false });
  const hash = createHash('sha256').update(`salt${pin}`).digest('hex');
  return {
    values: { caveo_user: JSON.stringify(user), ...(pin && { caveo_biometric_lock_enabled: 'true' }) },
    secrets: {
      caveo_session: secret(accessToken),
      caveo_refresh: secret(refreshToken),
      ...(pin && { [`caveo_pin_${user.id}`]: secret(JSON.stringify({ salt: 'salt', hash })) }),
    },
  };
}

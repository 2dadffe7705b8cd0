import { credentials } from '#/platform/credentials';
import { storage } from '#/platform/storage';

/** The token of a sign-up on its way lets its bearer finish it: a credential, kept as one. */
const SERVICE = 'signup_v2_token';
/** Older versions kept it among the plain values, under the same name. */
const OLD_KEY = SERVICE;

export const saveSignupToken = (token: string): Promise<void> =>
  credentials.set(SERVICE, { username: 'signup', password: token });

export async function readSignupToken(): Promise<string | null> {
  const entry = await credentials.get(SERVICE);
  const old = await storage.get(OLD_KEY);
  if (old === null) return entry?.password ?? null;
  if (!entry) await saveSignupToken(old);
  await storage.remove(OLD_KEY);
  return entry?.password ?? old;
}

export async function forgetSignupToken(): Promise<void> {
  await Promise.allSettled([credentials.remove(SERVICE), storage.remove(OLD_KEY)]);
}

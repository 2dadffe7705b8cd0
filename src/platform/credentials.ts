import { authenticateAsync, cancelAuthenticate } from 'expo-local-authentication';
import * as Keychain from 'react-native-keychain';
import { wait, within } from '#/base/wait';
import { isAppActive, onAppActive } from './appState';
import type { Credential, CredentialPrompt, CredentialStore } from './credentials.types';
import { clearLostKey, isKeyGone, isKeyLost } from './lostKeys';

/** Also named when reading: entries of older installs would otherwise open with the phone's own PIN. */
const onlyBiometrics = (authenticationPrompt: CredentialPrompt) => ({
  accessControl: Keychain.ACCESS_CONTROL.BIOMETRY_ANY,
  authenticationPrompt,
});

/** The start, an alarm and each notification read an entry first: a store that hangs must not hold them up for good. */
const LONGEST_READ_MS = 8000;

/** Entries that failed to the last: nobody waits for one of them again until it has answered. */
const givenUp = new Set<string>();

/** The phone's store fails for some seconds after a restart, and while the phone is busy. */
async function insist<Answer>(service: string, ask: () => Promise<Answer>, mayWait = () => true): Promise<Answer> {
  for (let left = givenUp.has(service) ? 0 : 5; ; left -= 1) {
    try {
      const answer = await ask();
      givenUp.delete(service);
      return answer;
    } catch (error) {
      if (left === 0) givenUp.add(service);
      if (left === 0 || isKeyGone(error) || !mayWait()) throw error;
    }
    await wait(1000);
  }
}

/** What each entry was last given: an older value that still waits must not undo a newer one, nor a removal. */
const newest = new Map<string, Credential>();

/**
 * Settles once the app is in front. Behind another app the phone shows no prompt and never answers, and the libraries wait
 * for that answer for ever: one of them with the whole store.
 */
async function comeToFront() {
  if (isAppActive()) return;
  await new Promise<void>((resolve) => {
    const stop = onAppActive((isActive) => {
      if (!isActive) return;
      stop();
      resolve();
    });
  });
}

export const credentials: CredentialStore = {
  async get(service, prompt) {
    if (prompt) await comeToFront();
    const options = { service, ...(prompt && onlyBiometrics(prompt)) };
    const ask = () => Keychain.getGenericPassword(options);
    // In the background timers stand still, and a call may be ringing.
    const reading = (prompt ? ask() : insist(service, ask, isAppActive)).catch(async (error) => {
      if (!isKeyLost(service, error)) throw error;
      await Keychain.resetGenericPassword({ service });
      return false as const;
    });
    const entry = await (prompt ? reading : within(LONGEST_READ_MS, reading));
    if (entry === undefined) throw new Error('The credential store does not answer');
    if (!entry) return null;
    clearLostKey(service);
    return { username: entry.username, password: entry.password };
  },
  async set(service, entry, prompt) {
    if (prompt) await comeToFront();
    newest.set(service, entry);
    const options = { service, ...(prompt && onlyBiometrics(prompt)) };
    const save = async () =>
      newest.get(service) !== entry || Keychain.setGenericPassword(entry.username, entry.password, options);
    // In the background, too: leaving the app is often what renews the tokens.
    const saved = await (prompt ? save() : insist(service, save));
    if (!saved) throw new Error('The credential store did not take the entry');
  },
  async confirm({ title, cancel }) {
    await comeToFront();
    const result = await authenticateAsync({
      promptMessage: title,
      cancelLabel: cancel,
      biometricsSecurityLevel: 'strong',
      disableDeviceFallback: true,
    });
    // It still waits for an earlier prompt, which the phone may have lost: the next attempt begins anew.
    if (!result.success && result.error === 'app_cancel') await cancelAuthenticate();
    return result.success;
  },
  has: (service) => Keychain.hasGenericPassword({ service }),
  async remove(service) {
    newest.delete(service);
    await Keychain.resetGenericPassword({ service });
    clearLostKey(service);
  },
  names: () => Keychain.getAllGenericPasswordServices(),
  biometryType: () => Keychain.getSupportedBiometryType(),
};

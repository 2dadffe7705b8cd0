import { authenticateAsync, cancelAuthenticate } from 'expo-local-authentication';
import * as Keychain from 'react-native-keychain';
import { within } from '#/base/wait';
import { isAppActive, onAppActive } from './appState';
import type { CredentialPrompt, CredentialStore } from './credentials.types';
import { clearLostKey, isKeyLost } from './lostKeys';

/** Also named when reading: entries of older installs would otherwise open with the phone's own PIN. */
const onlyBiometrics = (authenticationPrompt: CredentialPrompt) => ({
  accessControl: Keychain.ACCESS_CONTROL.BIOMETRY_ANY,
  authenticationPrompt,
});

/** The start, an alarm and each notification read an entry first: a store that hangs must not hold them up for good. */
const LONGEST_READ_MS = 8000;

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
    const reading = Keychain.getGenericPassword(options).catch(async (error) => {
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
  async set(service, { username, password }, prompt) {
    if (prompt) await comeToFront();
    const saved = await Keychain.setGenericPassword(username, password, {
      service,
      ...(prompt && onlyBiometrics(prompt)),
    });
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
    await Keychain.resetGenericPassword({ service });
    clearLostKey(service);
  },
  names: () => Keychain.getAllGenericPasswordServices(),
  biometryType: () => Keychain.getSupportedBiometryType(),
};

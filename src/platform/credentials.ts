import { authenticateAsync } from 'expo-local-authentication';
import * as Keychain from 'react-native-keychain';
import type { CredentialPrompt, CredentialStore } from './credentials.types';
import { clearLostKey, isKeyLost } from './lostKeys';

/** Also named when reading: entries of older installs would otherwise open with the phone's own PIN. */
const onlyBiometrics = (authenticationPrompt: CredentialPrompt) => ({
  accessControl: Keychain.ACCESS_CONTROL.BIOMETRY_ANY,
  authenticationPrompt,
});

export const credentials: CredentialStore = {
  async get(service, prompt) {
    const options = { service, ...(prompt && onlyBiometrics(prompt)) };
    const entry = await Keychain.getGenericPassword(options).catch(async (error) => {
      if (!isKeyLost(service, error)) throw error;
      await Keychain.resetGenericPassword({ service });
      return false as const;
    });
    clearLostKey(service);
    return entry ? { username: entry.username, password: entry.password } : null;
  },
  async set(service, { username, password }, prompt) {
    const saved = await Keychain.setGenericPassword(username, password, {
      service,
      ...(prompt && onlyBiometrics(prompt)),
    });
    if (!saved) throw new Error('The credential store did not take the entry');
  },
  async confirm({ title, cancel }) {
    const { success } = await authenticateAsync({
      promptMessage: title,
      cancelLabel: cancel,
      biometricsSecurityLevel: 'strong',
      disableDeviceFallback: true,
    });
    return success;
  },
  has: (service) => Keychain.hasGenericPassword({ service }),
  async remove(service) {
    await Keychain.resetGenericPassword({ service });
    clearLostKey(service);
  },
  names: () => Keychain.getAllGenericPasswordServices(),
  biometryType: () => Keychain.getSupportedBiometryType(),
};

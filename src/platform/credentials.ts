import { authenticateAsync } from 'expo-local-authentication';
import * as Keychain from 'react-native-keychain';
import type { CredentialPrompt, CredentialStore } from './credentials.types';

/** Also named when reading: entries of older installs would otherwise open with the phone's own PIN. */
const onlyBiometrics = (authenticationPrompt: CredentialPrompt) => ({
  accessControl: Keychain.ACCESS_CONTROL.BIOMETRY_ANY,
  authenticationPrompt,
});

export const credentials: CredentialStore = {
  async get(service, prompt) {
    const entry = await Keychain.getGenericPassword({ service, ...(prompt && onlyBiometrics(prompt)) });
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
  },
  names: () => Keychain.getAllGenericPasswordServices(),
  biometryType: () => Keychain.getSupportedBiometryType(),
};

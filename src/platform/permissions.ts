import { Alert, Linking, type Permission, PermissionsAndroid, Platform } from 'react-native';
import type { PermissionReason } from './permissions.types';

/**
 * Asks for a permission at the moment when it is needed. The system asks no more after a second refusal; then the way
 * to the settings is offered.
 */
async function ask(permission: Permission, { title, message }: PermissionReason): Promise<boolean> {
  const answer = await PermissionsAndroid.request(permission, {
    title,
    message,
    buttonPositive: 'Allow',
    buttonNegative: 'Not now',
  });
  if (answer === PermissionsAndroid.RESULTS.NEVER_ASK_AGAIN) {
    Alert.alert(title, message, [
      { text: 'Not now', style: 'cancel' },
      { text: 'Open settings', onPress: () => void Linking.openSettings() },
    ]);
  }
  return answer === PermissionsAndroid.RESULTS.GRANTED;
}

export const requestMicrophone = (reason: PermissionReason): Promise<boolean> =>
  ask(PermissionsAndroid.PERMISSIONS.RECORD_AUDIO, reason);

export const requestCamera = (reason: PermissionReason): Promise<boolean> =>
  ask(PermissionsAndroid.PERMISSIONS.CAMERA, reason);

/** Since Android 10 (API level 29) an app may add photos to the gallery without asking. */
export const requestPhotoSaving = async (reason: PermissionReason): Promise<boolean> =>
  Number(Platform.Version) >= 29 || ask(PermissionsAndroid.PERMISSIONS.WRITE_EXTERNAL_STORAGE, reason);

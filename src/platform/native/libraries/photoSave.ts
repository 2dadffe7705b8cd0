import { Asset } from 'expo-media-library';
import { Platform } from 'react-native';
import { cacheFolder, phoneFile, pickFolder } from '../../phoneFiles';
import type { PhotoSave } from '../photoSave';

const ANDROID_10 = 29;

export const photoSave: PhotoSave = {
  async save(mime, base64) {
    const name = `kestrava-${Date.now()}.${mime === 'image/png' ? 'png' : 'jpg'}`;
    if (Number(Platform.Version) === ANDROID_10) {
      // There the library needs a permission that this system no longer has for apps: the user chooses the folder.
      (await pickFolder()).createFile(name, mime).write(base64, { encoding: 'base64' });
      return;
    }
    const file = phoneFile(cacheFolder(), name);
    file.write(base64, { encoding: 'base64' });
    try {
      await Asset.create(file.uri);
    } finally {
      file.delete();
    }
  },
};

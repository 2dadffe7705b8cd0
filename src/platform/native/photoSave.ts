import { requestPhotoSaving } from '../permissions';
import { nativeModule } from './module';

export interface PhotoSave {
  /** Adds a picture to the phone's gallery. */
  save(mime: string, base64: string): Promise<void>;
}

const photoSave = nativeModule<PhotoSave>('PhotoSave');

const REASON = { title: 'Save photo', message: 'Allow access to storage to save this photo to your phone.' };

export async function savePhoto(mime: string, base64: string): Promise<void> {
  if (!photoSave.save) throw new Error('Saving is unavailable on this build.');
  if (!(await requestPhotoSaving(REASON))) throw new Error('Storage permission is needed to save.');
  await photoSave.save(mime, base64);
}

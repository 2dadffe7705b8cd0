import { ImageManipulator, type ImageRef, SaveFormat } from 'expo-image-manipulator';
import { type ImagePickerOptions, launchCameraAsync, launchImageLibraryAsync } from 'expo-image-picker';
import { deleteFile } from '../../files';
import { requestCamera } from '../../permissions';
import { phoneFile } from '../../phoneFiles';
import type { CropBox } from '../idCheck';
import type { MediaPicker, PickedImage } from '../mediaPicker';
import { JPEG_QUALITIES, PICKED_PHOTO_MAX_BYTES, PICKED_PHOTO_MAX_DIM, WHOLE_PHOTO } from '../photoLimits';
import { eraseTraces } from './videoTraces';

const CAMERA_REASON = { title: 'Camera access', message: 'Allow the camera to take a photo.' };

/**
 * Writes the part of a photo that lies in the box anew, small enough in pixels and then in bytes. The new file holds the
 * picture alone: no place and no time at which it was taken.
 */
async function shrink(photo: ImageRef, box: CropBox, maxSide: number, maxBytes: number) {
  const part = {
    originX: Math.round(box.left * photo.width),
    originY: Math.round(box.top * photo.height),
    width: Math.round((box.right - box.left) * photo.width),
    height: Math.round((box.bottom - box.top) * photo.height),
  };
  for (let scale = Math.min(1, maxSide / Math.max(part.width, part.height)); ; scale *= 0.8) {
    const size = { width: Math.round(part.width * scale), height: Math.round(part.height * scale) };
    const drawn = await ImageManipulator.manipulate(photo).crop(part).resize(size).renderAsync();
    for (const compress of JPEG_QUALITIES) {
      const saved = await drawn.saveAsync({ format: SaveFormat.JPEG, compress });
      const bytes = phoneFile(saved.uri).size;
      if (bytes <= maxBytes) {
        drawn.release();
        return { ...size, uri: saved.uri, bytes };
      }
      deleteFile(saved.uri);
    }
    drawn.release();
  }
}

/** The photo as it is seen: turned the way its file says. */
async function read(uri: string): Promise<ImageRef> {
  return ImageManipulator.manipulate(uri).renderAsync();
}

async function compressPhoto(uri: string, maxSide: number, maxBytes: number) {
  const photo = await read(uri);
  const small = await shrink(photo, WHOLE_PHOTO, maxSide, maxBytes);
  photo.release();
  return small;
}

const IMAGES: ImagePickerOptions = { mediaTypes: ['images'], quality: 1 };

/** Takes a photo over from the file that the picker has written. */
async function take(file: string): Promise<PickedImage> {
  const { uri, width, height } = await compressPhoto(file, PICKED_PHOTO_MAX_DIM, PICKED_PHOTO_MAX_BYTES);
  const base64 = await phoneFile(uri).base64();
  deleteFile(file);
  deleteFile(uri);
  return { base64, mime: 'image/jpeg', width, height };
}

export const mediaPicker: MediaPicker = {
  async pickImage(source) {
    if (source === 'camera' && !(await requestCamera(CAMERA_REASON))) return null;
    const launch = source === 'camera' ? launchCameraAsync : launchImageLibraryAsync;
    const { assets } = await launch(IMAGES);
    return assets?.[0] ? take(assets[0].uri) : null;
  },

  async pickImages(limit) {
    const options = { ...IMAGES, allowsMultipleSelection: true, selectionLimit: limit };
    const { assets } = await launchImageLibraryAsync(options);
    const images: PickedImage[] = [];
    // One after the other: each takes the memory of a whole photo.
    for (const { uri } of assets ?? []) images.push(await take(uri));
    return images;
  },

  async pickVideo() {
    const { assets } = await launchImageLibraryAsync({ mediaTypes: ['videos'] });
    const picked = assets?.[0];
    if (!picked) return null;
    const { uri, mimeType, duration } = picked;
    return { uri, mime: mimeType, durationMs: duration ?? undefined, sizeBytes: phoneFile(uri).size };
  },

  async uploadVideo(uri, url, authorization, mime) {
    const file = phoneFile(uri);
    const open = file.open();
    eraseTraces(open);
    open.close();
    const headers = { Authorization: authorization, 'Content-Type': mime };
    const { status, body } = await file.upload(url, { httpMethod: 'POST', headers });
    return { status, body };
  },

  async compressPhotoCropped(uri, left, top, right, bottom, maxSide, maxBytes) {
    let photo = await read(uri);
    if (photo.width > photo.height) {
      // The box belongs to the photo as the phone was held: upright.
      photo = await ImageManipulator.manipulate(photo).rotate(90).renderAsync();
    }
    const small = await shrink(photo, { left, top, right, bottom }, maxSide, maxBytes);
    photo.release();
    return small;
  },

  compressPhoto,
};

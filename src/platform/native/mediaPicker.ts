import { nativeModule } from './module';

export interface PickedImage {
  base64?: string;
  mime?: string;
}

interface MediaPicker {
  pickImage(source: 'library' | 'camera'): Promise<PickedImage | null>;
}

export const mediaPicker = nativeModule<MediaPicker>('MediaPicker');

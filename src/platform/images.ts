import { Image } from 'react-native';
import { inBackground } from '#/base/inBackground';

/** Loads a picture into the cache before it is shown. */
export function prefetchImage(url: string): void {
  inBackground(Image.prefetch(url));
}

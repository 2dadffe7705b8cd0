import { Image } from 'react-native';

/** Loads a picture into the cache before it is shown. */
export function prefetchImage(url: string): void {
  Image.prefetch(url).catch(() => {});
}

import { hasNativeModule, nativeModule } from './module';

export interface ShareCard {
  /** Opens the system's share sheet with a picture. */
  sharePng(base64: string): Promise<void>;
}

const shareCard = nativeModule<ShareCard>('ShareCard');

export const shareCardAvailable = (): boolean => hasNativeModule('ShareCard');

export async function shareCardPng(base64: string): Promise<void> {
  if (!shareCard.sharePng) throw new Error('Sharing is not available on this device.');
  await shareCard.sharePng(base64);
}

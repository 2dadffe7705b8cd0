import { clearSharedPayloads, getSharedPayloads, shareAsync } from 'expo-sharing';
import { inBackground } from '#/base/inBackground';
import { onAppActive } from '../../appState';
import { onLink } from '../../links';
import { cacheFolder, phoneFile } from '../../phoneFiles';
import type { ShareCard } from '../shareCard';
import type { ShareIntake } from '../shareIntake';

export const shareCard: ShareCard = {
  async sharePng(base64) {
    // It stays until the next card or start: the app that gets it may read it after the sheet has closed.
    const card = phoneFile(cacheFolder(), 'warning-card.png');
    card.write(base64, { encoding: 'base64' });
    await shareAsync(card.uri, { mimeType: 'image/png' });
  },
};

/** A text that another app has shared, and that was not taken yet. */
async function takeSharedText(): Promise<string | null> {
  const text = getSharedPayloads()[0]?.value;
  if (!text) return null;
  clearSharedPayloads();
  return text;
}

export const shareIntake: ShareIntake = { getInitialShare: takeSharedText };

/** Texts that arrive while the app runs: the library announces them as a link, or they wait until it is in front. */
export function onSharedText(listener: (text: string) => void): () => void {
  const take = () =>
    inBackground(
      takeSharedText().then((text) => {
        if (text) listener(text);
      }),
    );
  const stops = [onLink(take), onAppActive((isActive) => isActive && take())];
  return () => {
    for (const stop of stops) stop();
  };
}

import { config } from '#/base/config';
import { hasShareIntake, onShared, shareIntake } from '#/platform/native/shareIntake';

/** What every share link begins with; the contact code follows after a "#", which no server gets to see. */
export const SHARE_LINK_BASE = config.shareLinkBase;

export const shareLinkForCode = (code: string): string => `${SHARE_LINK_BASE}#${encodeURIComponent(code)}`;

/** The code in a link, or null. The address before the "#" is the caller's to check. */
export function codeFromShareLink(link: string | null | undefined): string | null {
  if (!link?.includes('#')) return null;
  try {
    return decodeURIComponent(link.slice(link.indexOf('#') + 1).trim()) || null;
  } catch {
    return null;
  }
}

export const shareIntakeAvailable = hasShareIntake();

/** The text whose sharing launched the app, or null. */
export async function getInitialShare(): Promise<string | null> {
  try {
    return (await shareIntake.getInitialShare?.()) ?? null;
  } catch {
    return null;
  }
}

/** Texts that other apps share into this one while it runs. */
export const onShareReceived = (listener: (text: string) => void): (() => void) =>
  onShared((payload) => {
    if (typeof payload === 'string' && payload.trim()) listener(payload);
  });

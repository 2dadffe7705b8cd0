import type { ImageSourcePropType } from 'react-native';
import arrangements from '#/assets/images/arrangements-icon-512.png';
import creator from '#/assets/images/creator-icon-512.png';
import escorts from '#/assets/images/escorts-icon-512.png';
import caveo from '#/assets/images/logo.png';
import ovelo from '#/assets/images/ovelo-icon-512.png';
import type { ValueName } from '#/platform/kept';
import type { IconName } from '#/ui/frame';

interface WelcomeCode {
  /** Raised when the five points change: everybody is then asked again. */
  version: number;
  storageKey: ValueName;
  icon: IconName;
  logo: ImageSourcePropType;
}

/** The sub-apps that first show a page with their rules. */
export const WELCOME_CODES = {
  caveo: { version: 1, storageKey: 'kestrava_welcome_caveo', icon: 'shield-checkmark-outline', logo: caveo },
  ovelo: { version: 1, storageKey: 'kestrava_welcome_ovelo', icon: 'book-outline', logo: ovelo },
  escorts: { version: 2, storageKey: 'kestrava_welcome_escorts', icon: 'person-outline', logo: escorts },
  arrangements: { version: 2, storageKey: 'kestrava_welcome_arrangements', icon: 'heart-outline', logo: arrangements },
  creator: { version: 2, storageKey: 'kestrava_welcome_creator', icon: 'videocam-outline', logo: creator },
} satisfies Record<string, WelcomeCode>;

export type WelcomeKey = keyof typeof WELCOME_CODES;

export const WELCOME_KEYS = Object.keys(WELCOME_CODES) as WelcomeKey[];

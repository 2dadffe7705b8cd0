import type { ImageSourcePropType } from 'react-native';
import aurora from '#/assets/images/aurora-app-still.png';
import tide from '#/assets/images/aurora-calm-still.png';
import rouge from '#/assets/images/aurora-danger-still.png';
import ember from '#/assets/images/aurora-warn-still.png';
import type { TextKey } from '#/i18n';
import type { ThemeMode } from './themes';

export interface BackgroundOption {
  id: string;
  labelKey: TextKey;
  mode: ThemeMode | 'any';
  image?: ImageSourcePropType;
}

export const DEFAULT_BACKGROUND = 'none';

const none: BackgroundOption = { id: 'none', labelKey: 'prefs.bg.none', mode: 'any' };

export const BACKGROUNDS: readonly BackgroundOption[] = [
  none,
  { id: 'aurora', labelKey: 'prefs.bg.aurora', mode: 'dark', image: aurora },
  { id: 'tide', labelKey: 'prefs.bg.tide', mode: 'dark', image: tide },
  { id: 'ember', labelKey: 'prefs.bg.ember', mode: 'dark', image: ember },
  { id: 'rouge', labelKey: 'prefs.bg.rouge', mode: 'dark', image: rouge },
];

export const backgroundById = (id: string) => BACKGROUNDS.find((option) => option.id === id) ?? none;

export const backgroundsForMode = (mode: ThemeMode) =>
  BACKGROUNDS.filter((option) => option.mode === 'any' || option.mode === mode);

export const isBackgroundValidForMode = (id: string, mode: ThemeMode) =>
  backgroundsForMode(mode).some((option) => option.id === id);

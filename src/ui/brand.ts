import type { ImageSourcePropType } from 'react-native';
import lockup from '#/assets/images/kestrava-lockup-transparent.png';
import metrova from '#/assets/images/metrova-icon-512.png';
import metrovaDark from '#/assets/images/metrova-icon-512-dark.png';
import type { AppTheme } from './theme';

/** One transparent picture, tinted to read on the night and the day theme alike. */
export const kestravaLockup = (): ImageSourcePropType => lockup;
export const kestravaLockupTint = (theme: AppTheme) => theme.textPrimary;

export const metrovaIcon = (theme: AppTheme): ImageSourcePropType =>
  theme.lockupVariant === 'onLight' ? metrovaDark : metrova;

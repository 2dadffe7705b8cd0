import { colors } from './colors';

export type ThemeMode = 'light' | 'dark';

export type AppTheme = typeof colors & {
  id: 'night' | 'day';
  isDark: boolean;
  card: string;
  accentInk: string;
  gold: string;
  goldBright: string;
  /** Which variant of a brand picture to show. */
  lockupVariant: 'onDark' | 'onLight';
};

const night: AppTheme = {
  ...colors,
  id: 'night',
  isDark: true,
  card: colors.surface,
  accentInk: colors.background,
  gold: '#c9a24b',
  goldBright: '#e8c987',
  lockupVariant: 'onDark',
};

const day: AppTheme = {
  id: 'day',
  isDark: false,
  background: '#f7f5f0',
  backgroundDeep: '#efeae2',
  surface: '#ffffff',
  surfaceAlt: '#ffffff',
  border: '#e3ddd2',
  card: '#ffffff',
  accent: '#d63d5d',
  accentInk: '#ffffff',
  textPrimary: '#17141c',
  textSecondary: '#5c5566',
  textMuted: '#847e90',
  success: '#2e7d32',
  successBg: '#eaf4ea',
  successBorder: '#bcdcbc',
  warning: '#b25e08',
  warningBg: '#faf0e2',
  warningBorder: '#e8caa0',
  soon: '#9a6a00',
  danger: '#c62222',
  dangerText: '#c62222',
  dangerBg: '#fbeaea',
  dangerBorder: '#eabcbc',
  dangerInk: '#ffffff',
  safe: '#2e9e57',
  safeInk: '#ffffff',
  warn: '#b25e08',
  warnInk: '#ffffff',
  ringTrack: '#e3ddd2',
  gold: '#8a6508',
  goldBright: '#a67c1a',
  white: '#FFFFFF',
  black: '#000000',
  lockupVariant: 'onLight',
};

/** Always the same record for a mode, so that styles can be made once for each. */
export const buildTheme = (mode: ThemeMode): AppTheme => (mode === 'light' ? day : night);

export const themeIdForMode = (mode: ThemeMode) => buildTheme(mode).id;

export const DEFAULT_MODE: ThemeMode = 'dark';

export const MODE_OPTIONS = [
  { id: 'light', labelKey: 'prefs.mode.light' },
  { id: 'dark', labelKey: 'prefs.mode.dark' },
] as const;

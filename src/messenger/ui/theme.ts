import { tokens } from './tokens';

const { color, accent } = tokens;

export const DEFAULT_MODE = 'dark';
export const DEFAULT_ACCENT = 'rose';
export const ACCENT_OPTIONS = [{ id: 'rose', label: 'Rose', swatch: color.rose }] as const;

const palette = {
  bg: color.ground,
  bar: color.bar,
  surface: color.panelRaised,
  surface2: color.panel,
  border: color.border,
  hairline: color.hairline,
  text: color.text,
  textSecondary: color.text2,
  muted: color.text3,
  faint: color.text4,
  eyebrow: color.eyebrow,
  bubbleIn: color.panelRaised,
  bubbleInText: color.bubbleInText,
  failedBubble: color.roseDull,
  failedBubbleText: color.roseDullText,
  danger: color.rose,
  ok: color.green,
  readTick: color.readTick,
  gold: color.gold,
  goldBg: color.goldBg,
  goldBorder: color.goldBorder,
  ...accent,
};

export type MessagesTheme = { mode: string; accentId: string } & typeof palette;

/** The colours are the same for every mode and accent: there is one palette. */
export const buildTheme = (mode: string = DEFAULT_MODE, accentId: string = DEFAULT_ACCENT): MessagesTheme => ({
  mode,
  accentId,
  ...palette,
});

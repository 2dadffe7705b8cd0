import type { AppTheme } from '#/ui/theme';

export const SERIF = 'serif';

/**
 * One of the handbook's colours as letters. They are made for a dark ground; by day each is darkened until small text
 * in it can be read.
 */
export function inkOf(color: string, { isDark }: AppTheme): string {
  if (isDark || !/^#[0-9a-f]{6}$/i.test(color)) return color;
  const channels = [1, 3, 5].map((at) => Math.round(Number.parseInt(color.slice(at, at + 2), 16) * 0.56));
  return `#${channels.map((channel) => channel.toString(16).padStart(2, '0')).join('')}`;
}

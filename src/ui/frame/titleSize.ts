import { StyleSheet } from 'react-native';
import { typography } from '#/ui/theme';

/** Letters of a header grow with the phone's text size up to this: its height is fixed. */
export const LARGEST_TEXT = 1.3;

/** A letter's width as a part of its height. */
const LATIN = 0.51;
const THAI = 0.61;

/** Thai vowels and tones above and below a letter take no width. */
const MARKS = /[\u0e31\u0e34-\u0e3a\u0e47-\u0e4e]/g;

const sizes = StyleSheet.create({
  large: { fontSize: 17 },
  middle: { fontSize: typography.body.fontSize },
  small: { fontSize: typography.small.fontSize },
});

/** The largest size in which a header's title fits into its room on one line. */
export function titleSize(title: string, room: number, fontScale: number) {
  const width = title.replace(MARKS, '').length * (/[\u0e00-\u0e7f]/.test(title) ? THAI : LATIN);
  const fits = ({ fontSize }: { fontSize: number }) => width * fontSize * Math.min(fontScale, LARGEST_TEXT) <= room;
  return [sizes.large, sizes.middle].find(fits) ?? sizes.small;
}

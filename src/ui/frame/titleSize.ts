import { StyleSheet } from 'react-native';
import { typography } from '#/ui/theme';

/** Letters of a header grow with the phone's text size up to this: its height is fixed. */
export const LARGEST_TEXT = 1.3;

/** A letter's width as a part of its height. */
const LETTER = 0.58;

/** Marks above and below a letter, as in Thai, take no width. */
const MARKS = /\p{M}/gu;

const sizes = StyleSheet.create({
  large: { fontSize: typography.h3.fontSize },
  middle: { fontSize: typography.body.fontSize },
  small: { fontSize: typography.small.fontSize },
});

/** The largest size in which a header's title fits into its room on one line. */
export function titleSize(title: string, room: number, fontScale: number) {
  const letters = title.replace(MARKS, '').length;
  const fits = ({ fontSize }: { fontSize: number }) =>
    letters * LETTER * fontSize * Math.min(fontScale, LARGEST_TEXT) <= room;
  return [sizes.large, sizes.middle].find(fits) ?? sizes.small;
}

import { useWindowDimensions } from 'react-native';

/**
 * The style of boxes in a wrapping row: as many stand side by side as fit at the phone's text size. `least` is the width
 * that a box needs at the usual size.
 */
export const useColumn = (least: number) => ({
  flexGrow: 1,
  flexBasis: least * useWindowDimensions().fontScale,
  maxWidth: '100%' as const,
});

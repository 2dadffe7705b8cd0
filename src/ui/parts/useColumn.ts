import { useWindowDimensions } from 'react-native';

/**
 * The style of boxes that share a wrapping row: as many stand side by side as have room for their words, in the size
 * that the reader has set for letters. `least` is the width that one needs at the usual size.
 */
export const useColumn = (least: number) => ({
  flexGrow: 1,
  flexBasis: least * useWindowDimensions().fontScale,
  maxWidth: '100%' as const,
});

import { useWindowDimensions } from 'react-native';

const LOW = 700;

/** On a low phone emblems make room for what has to be read and pressed. */
export const useLowWindow = (): boolean => useWindowDimensions().height < LOW;

const CRAMPED = 600;

/** The window is low for its letters: the lowest phones, and low ones with large letters. */
export function useCrampedWindow(): boolean {
  const { height, fontScale } = useWindowDimensions();
  return height / fontScale < CRAMPED;
}

import { useWindowDimensions } from 'react-native';

const LOW = 700;

/** On a low phone emblems make room for what has to be read and pressed. */
export const useLowWindow = (): boolean => useWindowDimensions().height < LOW;

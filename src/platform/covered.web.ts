import type { ViewProps } from 'react-native';

/** Out of reach for the Tab key, too. The browser keeps the places of its lists. */
export const coveredStyle = { display: 'none' } as const;

/** Also from the Tab key. */
export const outOfReach = (isCovered: boolean): ViewProps =>
  ({ 'aria-hidden': isCovered, inert: isCovered }) as ViewProps;

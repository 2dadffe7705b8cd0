import type { ViewProps } from 'react-native';

/**
 * The style of what lies whole under another layer. On a phone it stays as it is: a view without a layout is taken
 * down, and its lists would begin at their top again.
 */
export const coveredStyle = {};

/** Hides what lies behind something else from a screen reader. */
export const outOfReach = (isCovered: boolean): ViewProps => ({ 'aria-hidden': isCovered });

export { BackgroundField } from './BackgroundField';
export { homeRoute, setHomeRoute } from './homeRoute';
export { useCrampedWindow, useLowWindow } from './lowWindow';
export * from './palettes';
export { ReadingViewProvider, useReadingView } from './readingView';
export { ScreenContainer } from './ScreenContainer';
export { type IconName, ScreenHeader } from './ScreenHeader';
export * from './tabBarMetrics';
export { LARGEST_TEXT, titleSize } from './titleSize';

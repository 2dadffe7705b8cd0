export { BackgroundField } from './BackgroundField';
export { bannerRoom, isBannerHidden } from './bannerRoom';
export { homeRoute, setHomeRoute } from './homeRoute';
export { useLowWindow } from './lowWindow';
export * from './palettes';
export { ReadingViewProvider, useReadingView } from './readingView';
export { ScreenContainer } from './ScreenContainer';
export { type IconName, ScreenHeader } from './ScreenHeader';
export * from './tabBarMetrics';

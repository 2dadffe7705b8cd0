export { dismissTourCard, getTourCard } from './client';
export { FullGuideScreen } from './FullGuideScreen';
export { TourPlayerScreen } from './TourPlayerScreen';
export { UserGuideScreen } from './UserGuideScreen';

import { plainPage } from '#/ui/plainPage';

export { dismissTourCard, getTourCard } from './client';
export const UserGuideScreen = plainPage('UserGuide');
export const FullGuideScreen = plainPage('FullGuide');
export const TourPlayerScreen = plainPage('TourPlayer');

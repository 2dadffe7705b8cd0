import { plainPage } from '#/ui/plainPage';

export const UserGuideScreen = plainPage('UserGuide');
export const FullGuideScreen = plainPage('FullGuide');
export const TourPlayerScreen = plainPage('TourPlayer');

import { plainPage } from '#/ui/plainPage';

export const DisclaimerScreen = plainPage('Disclaimer');

import { plainPage } from '#/ui/plainPage';

export const TheCodeScreen = plainPage('TheCode');

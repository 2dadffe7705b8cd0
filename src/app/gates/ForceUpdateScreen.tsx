import { plainPage } from '#/ui/plainPage';

export const ForceUpdateScreen = plainPage('ForceUpdate');

import { plainPage } from '#/ui/plainPage';

export const DobGateScreen = plainPage('DobGate');

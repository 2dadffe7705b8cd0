import { plainPage } from '#/ui/plainPage';

export { AlertScreen } from './alarm/AlertScreen';
export { CountdownScreen } from './alarm/CountdownScreen';
export { PressScreen } from './alarm/PressScreen';
export { raisePanicAlarm } from './alarm/raise';
export { TruthScreen } from './alarm/TruthScreen';
export { SafetyCard } from './card/SafetyCard';
export { ArmedScreen } from './checkin/ArmedScreen';
export { type CheckinSession, getCurrentCheckin } from './checkin/client';
export { LogCheckinScreen } from './checkin/LogCheckinScreen';
export { NineNineNineScreen } from './checkin/NineNineNineScreen';
export { NudgeScreen } from './checkin/NudgeScreen';

export const YourThreeScreen = plainPage('YourThree');
export const InvitationScreen = plainPage('CircleInvitation');
export const DrillScreen = plainPage('PanicDrill');

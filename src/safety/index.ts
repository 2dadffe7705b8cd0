import { plainPage } from '#/ui/plainPage';

export { raisePanicAlarm } from './alarm/raise';
export { SafetyCard } from './card/SafetyCard';
export { type CheckinSession, getCurrentCheckin } from './checkin/client';

export const LogCheckinScreen = plainPage('CheckinLog');
export const ArmedScreen = plainPage('CheckinArmed');
export const NineNineNineScreen = plainPage('NineNineNine');
export const YourThreeScreen = plainPage('YourThree');
export const InvitationScreen = plainPage('CircleInvitation');
export const TruthScreen = plainPage('AlarmTruth');
export const AlertScreen = plainPage('AlarmAlert');
export const PressScreen = plainPage('AlarmPress');
export const CountdownScreen = plainPage('AlarmCountdown');
export const DrillScreen = plainPage('PanicDrill');
export const NudgeScreen = plainPage('Nudge');

// Clears a stored record at sign-out, also where no alarm's page was opened.
import './alarm/ownAlarm';

export { AlertScreen } from './alarm/AlertScreen';
export { CountdownScreen } from './alarm/CountdownScreen';
export { PressScreen } from './alarm/PressScreen';
export { raisePanicAlarm } from './alarm/raise';
export { TruthScreen } from './alarm/TruthScreen';
export { useSafetyNeedsApp } from './alarm/useSafetyNeedsApp';
export { ArmedScreen } from './checkin/ArmedScreen';
export { type CheckinSession, getCurrentCheckin } from './checkin/client';
export { LogCheckinScreen } from './checkin/LogCheckinScreen';
export { NineNineNineScreen } from './checkin/NineNineNineScreen';
export { NudgeScreen } from './checkin/NudgeScreen';
export { InvitationScreen } from './circle/InvitationScreen';
export { YourThreeScreen } from './circle/YourThreeScreen';
export { DrillScreen } from './drill/DrillScreen';
export { findMissed } from './missed';
export { readerAction, useRaiseAction } from './readerAction';
export { SafetyCard } from './strip/SafetyCard';

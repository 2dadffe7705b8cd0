/** Everything that decides which gate is shown in place of the navigation stack. */
interface GateState {
  isLoading: boolean;
  hasSession: boolean;
  /** An alarm, a check-in, an emergency card or a call is in front or about to be, or an alarm is being raised. */
  needsApp: boolean;
  forceUpdate: boolean;
  languagePicked: boolean;
  disclaimerAccepted: boolean;
  needsPinSetup: boolean;
  isLocked: boolean;
  /** Only a renewed session has locked the app. */
  canLockWait: boolean;
  dobRequired: boolean;
}

export type Gate = 'splash' | 'update' | 'language' | 'disclaimer' | 'lock' | 'dateOfBirth';

/** The one gate that is up, or null when the stack shows. */
export function gateFor(state: GateState): Gate | null {
  const { hasSession, needsApp } = state;
  if (state.isLoading) return 'splash';
  if (state.forceUpdate && !needsApp) return 'update';
  // The session has ended, and with it the circle: the emergency number comes before the gates of a new sign-in.
  if (!hasSession && needsApp) return null;
  if (!state.languagePicked && !hasSession) return 'language';
  if (!state.disclaimerAccepted) return 'disclaimer';
  const isLocked = state.isLocked && !(needsApp && state.canLockWait);
  if (hasSession && (state.needsPinSetup || isLocked)) return 'lock';
  if (hasSession && state.dobRequired) return 'dateOfBirth';
  return null;
}

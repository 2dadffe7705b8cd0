/** Everything that decides which gate is shown in place of the navigation stack. */
interface GateState {
  isLoading: boolean;
  hasSession: boolean;
  forceUpdate: boolean;
  languagePicked: boolean;
  disclaimerAccepted: boolean;
  needsPinSetup: boolean;
  isLocked: boolean;
  dobRequired: boolean;
}

export type Gate = 'splash' | 'update' | 'language' | 'disclaimer' | 'lock' | 'dateOfBirth';

/** The one gate that is up, or null when the stack shows. */
export function gateFor(state: GateState): Gate | null {
  if (state.isLoading) return 'splash';
  if (state.forceUpdate) return 'update';
  if (!state.languagePicked && !state.hasSession) return 'language';
  if (!state.disclaimerAccepted) return 'disclaimer';
  if (state.hasSession && (state.needsPinSetup || state.isLocked)) return 'lock';
  if (state.hasSession && state.dobRequired) return 'dateOfBirth';
  return null;
}

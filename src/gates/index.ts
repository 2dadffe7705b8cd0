/** The pages that block the app until they are passed, and the sub-apps that are open to this user. */
// Registers what a sign-out clears, and so runs at the start.
import './accessibleApps';

export { DisclaimerProvider, useDisclaimer } from './DisclaimerProvider';
export { DisclaimerScreen } from './DisclaimerScreen';
export { DobGateScreen } from './DobGateScreen';
export { ForceUpdateScreen } from './ForceUpdateScreen';
export { type Gate, gateFor } from './gate';
export { LanguagePickerScreen } from './LanguagePickerScreen';
export { MaintenanceCardHost } from './MaintenanceCardHost';
export { appState, isClosedForMaintenance, maintenanceOf, showMaintenance } from './maintenance';
export { UpdateBanner } from './UpdateBanner';
export { UpdateProvider, useUpdate } from './UpdateProvider';
export { useAccessibleApps } from './useAccessibleApps';
export { useMaintenanceGate } from './useMaintenanceGate';
export { useWelcomeCodes, WelcomeCodesProvider } from './WelcomeCodesProvider';
export { WelcomeGate } from './WelcomeGate';
export { WELCOME_CODES } from './welcomeCodes';

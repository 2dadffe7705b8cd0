export { SettingsListScreen } from './SettingsListScreen';
export { SettingsRow } from './SettingsRow';

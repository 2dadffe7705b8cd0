export { RowCard } from './RowCard';
export { SettingsListScreen } from './SettingsListScreen';
export { ROW_TEXT_LEFT, SettingsRow } from './SettingsRow';

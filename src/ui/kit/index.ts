/** The main app's shared controls. */
export { Avatar, InitialAvatar } from '#/ui/avatars';
export { ScreenContainer, ScreenHeader } from '#/ui/frame';
export { LaunchSplash } from '#/ui/LaunchSplash';
export { AppLockScreen } from '#/ui/lock/AppLockScreen';
export { AppButton } from './AppButton';
export { AppTextInput } from './AppTextInput';
export { AppTile } from './AppTile';
export { BackButton } from './BackButton';
export { BottomNav } from './BottomNav';
export { Card } from './Card';
export { CategorySelect } from './CategorySelect';
export { ErrorBanner } from './ErrorBanner';
export { ErrorBoundary } from './ErrorBoundary';
export { FieldLabel } from './FieldLabel';
export { IconField } from './IconField';
export { PasswordField } from './PasswordField';

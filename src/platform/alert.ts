import { Alert } from 'react-native';

type PlatformAlert = typeof Alert.alert;

/** Hands every alert that anything raises through the platform's own call to `show`. */
export function redirectAlerts(show: (...alert: Parameters<PlatformAlert>) => void): void {
  Alert.alert = show;
}

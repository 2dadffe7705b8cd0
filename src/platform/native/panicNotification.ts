import { nativeModule } from './module';

export interface PanicNotification {
  showSession(id: string, dueAtMs: number, address: string, accessToken: string, apiBaseUrl: string): void;
  hideSession(): void;
  showNudge(minutesLeft: number): void;
  hideNudge(): void;
  ensureFullScreenIntentPermission(): Promise<string>;
  consumeLaunchAction(): Promise<string | null>;
}

export const panicNotification = nativeModule<PanicNotification>('PanicNotification');

/** What a push carries: texts by name. */
export type PushData = Record<string, string>;

export interface PushClient {
  hasPermission(): Promise<boolean>;
  /** The system would not ask any more: only its settings can change the answer. */
  isRefusedForGood(): Promise<boolean>;
  /** May show the system's prompt. */
  requestPermission(): Promise<boolean>;
  /** The address under which the push service reaches this phone. */
  token(): Promise<string | null>;
  onTokenRenewed(listener: () => void): () => void;
  /** Makes the push service forget the token: what is sent to it reaches this phone no more. */
  giveUpToken(): Promise<void>;
  /** Shows a notification with sound, also while the app is in front. Its `data` comes back when the user opens it. */
  show(notification: { title: string; body: string; data: PushData }): Promise<void>;
  /** Takes down every notification, and what was to be shown later. */
  hideAll(): Promise<void>;
  /** Takes away the notification of this alarm that `show` has made. */
  hide(alarmId: string): Promise<void>;
  /** Takes away the notification of this conversation's messages. */
  hideMessages(threadId: string): Promise<void>;
  /** Pushes that arrive while the app is in front. */
  onReceived(listener: (data: PushData) => void): () => void;
  /** Notifications that the user opens while the app runs. */
  onOpened(listener: (data: PushData) => void): () => void;
  /** What the notification that launched the app carried, or null. */
  launchData(): Promise<PushData | null>;
  /** From now on `launchData` leaves out the push that was opened last. */
  forgetOpened(): void;
  /**
   * Called while the program loads. Takes pushes that arrive while the app is not in front, also when the phone starts
   * it only for them.
   */
  handleInBackground(handler: (data: PushData) => Promise<void>): void;
}

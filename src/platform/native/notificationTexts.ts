/** The app's texts that notifications show. This layer knows no dictionary, so the app hands them in. */
type NotificationText =
  | 'armed.title_running'
  | 'armed.title_expired'
  | 'armed.grace_note'
  | 'armed.raise_now'
  | 'checkin.title'
  | 'notifications.notifications'
  | 'push.alarm_title'
  | 'push.checkin_nudge_title'
  | 'push.checkin_nudge_body'
  | 'messages.accountTab.calls'
  | 'messages.misc.call'
  | 'messages.conversation.accept'
  | 'circleInvite.decline';

export type ReadText = (key: NotificationText, params?: Record<string, string | number>) => Promise<string>;

let read: ReadText = async (key) => key;

/** Called while the program loads: a push may start it only to show a notification. */
export function provideTexts(reader: ReadText): void {
  read = reader;
}

export const text: ReadText = (key, params) => read(key, params);

import * as Notifications from 'expo-notifications';
import { within } from '#/base/wait';
import { type ChannelName, channelId, makeChannels } from './channels';

/** Marks what the app itself shows: it is no push that has arrived. */
const SHOWN_BY_APP = 'shownByApp';

export const isShownByApp = ({ request }: Notifications.Notification): boolean =>
  SHOWN_BY_APP in (request.content.data ?? {});

interface OwnNotification {
  /** The next one with the same id takes its place. */
  id: string;
  title: string;
  body?: string;
  /** Comes back when the notification is tapped. Nothing secret: the system keeps it. */
  data: Record<string, string>;
  channel: ChannelName;
  /** When it is to be shown, in milliseconds since 1970; at once when missing. The phone does it, app or no app. */
  at?: number;
  /** Stays until it is hidden. */
  isLasting?: boolean;
  actions?: Notifications.NotificationAction[];
}

/** What the phone hands back of one. */
type OwnContent = Pick<
  Notifications.NotificationContentInput,
  'title' | 'body' | 'data' | 'sticky' | 'autoDismiss' | 'categoryIdentifier'
>;

/** One that hangs must not keep a colleague's alarm from being shown. */
const LONGEST_MS = 10_000;

let work: Promise<unknown> = Promise.resolve();

/** One after the other: a notification that is hidden while it is being shown goes again. */
function inOrder(next: () => Promise<unknown>): Promise<void> {
  const done = work.then(next);
  // The caller gets the failure; the next one only waits for this one.
  work = within(
    LONGEST_MS,
    done.catch(() => {}),
  );
  return done.then(() => {});
}

export const showNotification = (compose: () => Promise<OwnNotification>): Promise<void> =>
  inOrder(async () => {
    await makeChannels();
    const { id, title, body, data, channel, at, isLasting = false, actions } = await compose();
    if (actions) await Notifications.setNotificationCategoryAsync(id, actions);
    const trigger = { channelId: channelId(channel) };
    await Notifications.scheduleNotificationAsync({
      identifier: id,
      content: {
        title,
        body,
        data: { ...data, [SHOWN_BY_APP]: '1' },
        sticky: isLasting,
        autoDismiss: !isLasting,
        ...(actions && { categoryIdentifier: id }),
      },
      trigger:
        at === undefined ? trigger : { ...trigger, type: Notifications.SchedulableTriggerInputTypes.DATE, date: at },
    });
  });

/** For one that the phone has given up before it appeared. */
export const showAgain = ({ request }: Notifications.Notification): Promise<void> =>
  inOrder(async () => {
    const { title, body, data, sticky, autoDismiss, categoryIdentifier } = request.content as OwnContent;
    const { channelId } = request.trigger as { channelId: string };
    await Notifications.scheduleNotificationAsync({
      identifier: request.identifier,
      content: { title, body, data, sticky, autoDismiss, ...(categoryIdentifier && { categoryIdentifier }) },
      trigger: { channelId },
    });
  });

/** When each notification was hidden last, in milliseconds since 1970, and when all were. */
const hiddenAt = new Map<string, number>();
let allHiddenAt = 0;

/** In front the phone asks the app before it shows a notification, which may have been hidden since. */
export function isHidden({ date, request }: Notifications.Notification): boolean {
  const at = Math.max(allHiddenAt, hiddenAt.get(request.identifier) ?? 0);
  // A clock that was set back says nothing.
  return date <= at && at <= Date.now();
}

async function dismiss(id: string) {
  hiddenAt.set(id, Date.now());
  await Notifications.dismissNotificationAsync(id);
}

export const hideNotification = (id: string): Promise<void> => inOrder(() => dismiss(id));

/** Also keeps a notification with this id from being shown later. */
export const cancelNotification = (id: string): Promise<void> =>
  inOrder(async () => {
    await Notifications.cancelScheduledNotificationAsync(id);
    await dismiss(id);
  });

export const hideAllNotifications = (): Promise<void> =>
  inOrder(async () => {
    await Notifications.cancelAllScheduledNotificationsAsync();
    allHiddenAt = Date.now();
    await Notifications.dismissAllNotificationsAsync();
  });

export interface Answer {
  data: Record<string, string>;
  /** The button that was pressed; null for a tap on the notification itself. */
  action: string | null;
}

function answerOf({ actionIdentifier, notification }: Notifications.NotificationResponse): Answer {
  return {
    data: (notification.request.content.data ?? {}) as Record<string, string>,
    action: actionIdentifier === Notifications.DEFAULT_ACTION_IDENTIFIER ? null : actionIdentifier,
  };
}

/** The latest answer to any notification, pushes included, when it is wanted. Once taken it does not come again. */
export function latestAnswer(isWanted: (answer: Answer) => boolean, takes: boolean): Answer | null {
  const response = Notifications.getLastNotificationResponse();
  const answer = response && answerOf(response);
  if (!answer || !isWanted(answer)) return null;
  if (takes) Notifications.clearLastNotificationResponse();
  return answer;
}

/** Listens for the life of the process. */
export function onAnswer(listener: (answer: Answer) => void): void {
  Notifications.addNotificationResponseReceivedListener((response) => listener(answerOf(response)));
}

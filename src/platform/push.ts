import * as Notifications from 'expo-notifications';
import * as TaskManager from 'expo-task-manager';
import { ignoreFailure, inBackground } from '#/base/inBackground';
import { isAppActive } from './appState';
import { makeChannels } from './native/libraries/channels';
import { endDeclinedCall } from './native/libraries/incomingCall';
import {
  hideAllNotifications,
  hideNotification,
  isHidden,
  isShownByApp,
  latestAnswer,
  showAgain,
  showNotification,
} from './native/libraries/notifications';
import type { PushClient, PushData } from './push.types';
import { storage } from './storage';

const BACKGROUND_TASK = 'kestrava-background-push';

/** A push that has arrived, or a button of a notification that was pressed while the app was away. */
interface TaskData {
  messageId?: string | null;
  data?: PushData;
  actionIdentifier?: string;
}

const dataOf = (notification: Notifications.Notification) => (notification.request.content.data ?? {}) as PushData;

/** The library reports each token that it reads as a new one: only another one than this has changed. */
let tokenAsRead: string | null = null;

/** The push that has launched the app last. */
const LAUNCH_KEY = 'kestrava_launch_push';

/**
 * When the system has ended the app, the push that had launched it is reported again at the next start. The app's own
 * notifications are not, and have fixed ids: another press on one counts.
 */
async function isFirstLaunch(notification: Notifications.Notification): Promise<boolean> {
  if (isShownByApp(notification)) return true;
  // An alarm that is raised again keeps its identifier.
  const launch = `${notification.request.identifier} ${notification.date}`;
  if ((await storage.get(LAUNCH_KEY).catch(() => null)) === launch) return false;
  await storage.set(LAUNCH_KEY, launch).catch(ignoreFailure);
  return true;
}

/** In front the phone shows only what the app itself has made: pushes reach their listeners. */
Notifications.setNotificationHandler({
  async handleNotification(notification) {
    const isShown = isShownByApp(notification) && !isHidden(notification);
    return { shouldShowBanner: isShown, shouldShowList: isShown, shouldPlaySound: isShown, shouldSetBadge: false };
  },
  // The phone waits three seconds for that answer. An app that is busy for longer would keep an alarm silent.
  handleError(_id, error) {
    if (!(error instanceof Notifications.NotificationTimeoutError)) return;
    const { notification } = error.info;
    if (isShownByApp(notification) && !isHidden(notification)) inBackground(showAgain(notification));
  },
});

const listeners = new Set<(data: PushData) => void>();
/** What has arrived in front while the app was still starting. */
const early: PushData[] = [];
const passedOn = new Set<string>();

/**
 * In front the phone shows no push, and each one comes twice: as an event and to the background task. An event is lost as
 * long as the program has not loaded, but the task waits for it.
 */
function passOn(messageId: string, data: PushData) {
  if (passedOn.has(messageId)) return;
  passedOn.add(messageId);
  if (listeners.size === 0) early.push(data);
  for (const listener of [...listeners]) listener(data);
}

/** Once the pages that are being drawn listen, too. */
async function passOnEarly() {
  await null;
  for (const data of early.splice(0)) for (const listener of [...listeners]) listener(data);
}

Notifications.addNotificationReceivedListener((notification) => {
  if (isShownByApp(notification)) return;
  const { trigger, identifier } = notification.request;
  const message = trigger && 'remoteMessage' in trigger ? trigger.remoteMessage : null;
  passOn(message?.messageId ?? identifier, dataOf(notification));
});

export const push: PushClient = {
  hasPermission: async () => (await Notifications.getPermissionsAsync()).granted,
  async isRefusedForGood() {
    const { granted, canAskAgain } = await Notifications.getPermissionsAsync();
    return !granted && !canAskAgain;
  },
  requestPermission: async () => (await Notifications.requestPermissionsAsync()).granted,
  async token() {
    tokenAsRead = (await Notifications.getDevicePushTokenAsync()).data ?? null;
    return tokenAsRead;
  },
  onTokenRenewed(listener) {
    const subscription = Notifications.addPushTokenListener(({ data }) => {
      if (data !== tokenAsRead) listener();
    });
    return () => subscription.remove();
  },
  giveUpToken: () => Notifications.unregisterForNotificationsAsync(),
  show: ({ title, body, data }) =>
    showNotification(async () => ({
      id: `alarm ${data.alarm_id}`,
      title,
      body,
      data,
      channel: 'alarms',
    })),
  hideAll: hideAllNotifications,
  hide: (alarmId) => hideNotification(`alarm ${alarmId}`),
  hideMessages: (threadId) => hideNotification(`thread ${threadId}`),
  onReceived(listener) {
    listeners.add(listener);
    if (early.length > 0) inBackground(passOnEarly());
    return () => {
      listeners.delete(listener);
    };
  },
  onOpened(listener) {
    const subscription = Notifications.addNotificationResponseReceivedListener(({ notification }) =>
      listener(dataOf(notification)),
    );
    return () => subscription.remove();
  },
  async launchData() {
    const notification = Notifications.getLastNotificationResponse()?.notification;
    return notification && (await isFirstLaunch(notification)) ? dataOf(notification) : null;
  },
  // What was pressed for a call or a check-in stays: the next page may have to follow it.
  forgetOpened: () => void latestAnswer(({ data }) => 'type' in data || 'event_type' in data, true),
  handleInBackground(handler) {
    TaskManager.defineTask<TaskData>(BACKGROUND_TASK, async ({ data }) => {
      if (data.actionIdentifier) return endDeclinedCall(data.actionIdentifier);
      if (!isAppActive()) await handler(data.data ?? {});
      else if (data.messageId) passOn(data.messageId, data.data ?? {});
    });
    inBackground(Notifications.registerTaskAsync(BACKGROUND_TASK));
    inBackground(makeChannels());
  },
};

import * as Notifications from 'expo-notifications';
import * as TaskManager from 'expo-task-manager';
import { isAppActive } from './appState';
import type { PushClient, PushData } from './push.types';

const BACKGROUND_TASK = 'kestrava-background-push';

const CHANNEL = 'alarms';
/** Marks what the app itself shows: it is no push that has arrived. */
const OWN = 'shownByApp';

const dataOf = (notification: Notifications.Notification) => (notification.request.content.data ?? {}) as PushData;

const isOwn = (notification: Notifications.Notification) => OWN in dataOf(notification);

Notifications.setNotificationHandler({
  async handleNotification(notification) {
    const isShown = isOwn(notification);
    return { shouldShowBanner: isShown, shouldShowList: isShown, shouldPlaySound: isShown, shouldSetBadge: false };
  },
});

export const push: PushClient = {
  hasPermission: async () => (await Notifications.getPermissionsAsync()).granted,
  async isRefusedForGood() {
    const { granted, canAskAgain } = await Notifications.getPermissionsAsync();
    return !granted && !canAskAgain;
  },
  requestPermission: async () => (await Notifications.requestPermissionsAsync()).granted,
  token: async () => (await Notifications.getDevicePushTokenAsync()).data ?? null,
  onTokenRenewed(listener) {
    const subscription = Notifications.addPushTokenListener(listener);
    return () => subscription.remove();
  },
  giveUpToken: () => Notifications.unregisterForNotificationsAsync(),
  async show({ title, body, data }) {
    await Notifications.setNotificationChannelAsync(CHANNEL, {
      name: 'Kestrava',
      importance: Notifications.AndroidImportance.MAX,
    });
    await Notifications.scheduleNotificationAsync({
      content: { title, body, data: { ...data, [OWN]: '1' }, sound: true },
      trigger: { channelId: CHANNEL },
    });
  },
  onReceived(listener) {
    const subscription = Notifications.addNotificationReceivedListener((notification) => {
      if (!isOwn(notification)) listener(dataOf(notification));
    });
    return () => subscription.remove();
  },
  onOpened(listener) {
    const subscription = Notifications.addNotificationResponseReceivedListener(({ notification }) =>
      listener(dataOf(notification)),
    );
    return () => subscription.remove();
  },
  async launchData() {
    const response = Notifications.getLastNotificationResponse();
    return response ? dataOf(response.notification) : null;
  },
  handleInBackground(handler) {
    TaskManager.defineTask<{ data?: PushData }>(BACKGROUND_TASK, async ({ data }) => {
      // The task hears pushes in front, too; the listener has them already.
      if (!isAppActive()) await handler(data?.data ?? {});
    });
    Notifications.registerTaskAsync(BACKGROUND_TASK).catch(() => {});
  },
};

import * as Notifications from 'expo-notifications';
import * as TaskManager from 'expo-task-manager';
import { isAppActive } from './appState';
import type { PushClient, PushData } from './push.types';

const BACKGROUND_TASK = 'kestrava-background-push';

const dataOf = (notification: Notifications.Notification) => (notification.request.content.data ?? {}) as PushData;

export const push: PushClient = {
  hasPermission: async () => (await Notifications.getPermissionsAsync()).granted,
  requestPermission: async () => (await Notifications.requestPermissionsAsync()).granted,
  token: async () => (await Notifications.getDevicePushTokenAsync()).data ?? null,
  onTokenRenewed(listener) {
    const subscription = Notifications.addPushTokenListener(listener);
    return () => subscription.remove();
  },
  onReceived(listener) {
    const subscription = Notifications.addNotificationReceivedListener((notification) =>
      listener(dataOf(notification)),
    );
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

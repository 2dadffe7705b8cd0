import { DeviceEventEmitter } from 'react-native';
import { nativeModules, play } from './nativeModules';

type Listener = (event: object) => void;

/** The push service's address of this phone. Each reading of it is reported as a new token, as on a phone. */
function playPushToken() {
  const listeners = new Set<Listener>();
  const report = () => {
    for (const listener of listeners) listener({ devicePushToken: phone.token });
  };
  const phone = {
    token: 'token 1',
    /** The push service gives the phone another address. */
    renew(token: string) {
      phone.token = token;
      report();
    },
  };
  play('ExpoPushTokenManager', {
    getDevicePushTokenAsync: async () => {
      setTimeout(report);
      return phone.token;
    },
  });
  Object.assign(nativeModules.ExpoPushTokenManager as object, {
    addListener(_event: string, listener: Listener) {
      listeners.add(listener);
      return { remove: () => listeners.delete(listener) };
    },
  });
  return phone;
}

interface Content {
  title?: string;
  body?: string;
  data?: object;
  sticky?: boolean;
  categoryIdentifier?: string;
}
type Trigger = { type: 'channel' | 'date'; channelId: string; timestamp?: number };
type Response = { actionIdentifier: string; notification: object };
interface Shown extends Content {
  channelId: string;
}

/**
 * The phone's notifications. The system keeps a channel as it was first made, also after a deletion; it shows scheduled
 * notifications itself; and a shown notification goes only when it is dismissed or replaced.
 */
export function playNotifications() {
  const former = new Map<string, object>();
  const asked = new Map<string, Shown>();
  function present(id: string, notification: Shown) {
    if (!phone.isInFront) return void phone.shown.set(id, notification);
    asked.set(id, notification);
    const { channelId, ...content } = notification;
    const event = {
      id,
      notification: { date: Date.now(), request: { identifier: id, trigger: { channelId }, content } },
    };
    const isTooLate = phone.isBusy;
    phone.isBusy = false;
    setTimeout(() => DeviceEventEmitter.emit(`onHandleNotification${isTooLate ? 'Timeout' : ''}`, event), 5);
  }
  const phone = {
    push: playPushToken(),
    /** People may take it back at any time. */
    permission: { granted: true, canAskAgain: true, status: 'granted' },
    channels: new Map<string, object>(),
    shown: new Map<string, Shown>(),
    scheduled: new Map<string, Shown & { at: number }>(),
    /** In front the phone asks the app, a moment later, whether it may show a notification. */
    isInFront: false,
    /** The app answers later than the phone waits: the next notification does not appear. */
    isBusy: false,
    /** What the user did last with a notification; it stays until it is taken. */
    latest: null as Response | null,
    /** The user taps a notification or one of its buttons, which also reaches those who listen. */
    answer(data: object, actionIdentifier = 'expo.modules.notifications.actions.DEFAULT', identifier = 'x', date = 1) {
      const request = { identifier, trigger: null, content: { data } };
      phone.latest = { actionIdentifier, notification: { date, request } };
      DeviceEventEmitter.emit('onDidReceiveNotificationResponse', phone.latest);
    },
    /** A push arrives in front. Its event is lost where nobody listens yet. */
    receive(messageId: string, data: object) {
      const request = {
        identifier: messageId,
        trigger: { type: 'push', remoteMessage: { messageId } },
        content: { data },
      };
      DeviceEventEmitter.emit('onDidReceiveNotification', { date: Date.now(), request });
    },
    /** Shows what is due by then. */
    passUntil(time: number) {
      for (const [id, { at, ...notification }] of phone.scheduled) {
        if (at > time) continue;
        phone.scheduled.delete(id);
        phone.shown.set(id, notification);
      }
    },
  };
  play('ExpoNotificationChannelManager', {
    async setNotificationChannelAsync(id: string, channel: object) {
      const made = former.get(id) ?? channel;
      former.set(id, made);
      phone.channels.set(id, made);
    },
    deleteNotificationChannelAsync: async (id: string) => void phone.channels.delete(id),
  });
  play('ExpoNotificationCategoriesModule', { setNotificationCategoryAsync: async () => null });
  play('ExpoNotificationScheduler', {
    async scheduleNotificationAsync(id: string, content: Content, { channelId, timestamp }: Trigger) {
      if (!phone.channels.has(channelId)) throw new Error(`There is no channel "${channelId}"`);
      if (timestamp === undefined) present(id, { ...content, channelId });
      else phone.scheduled.set(id, { ...content, channelId, at: timestamp });
      return id;
    },
    cancelScheduledNotificationAsync: async (id: string) => void phone.scheduled.delete(id),
    cancelAllScheduledNotificationsAsync: async () => phone.scheduled.clear(),
  });
  play('ExpoNotificationPresenter', {
    dismissNotificationAsync: async (id: string) => void phone.shown.delete(id),
    dismissAllNotificationsAsync: async () => phone.shown.clear(),
  });
  play('ExpoNotificationPermissionsModule', {
    getPermissionsAsync: async () => phone.permission,
    requestPermissionsAsync: async () => phone.permission,
  });
  play('ExpoNotificationsEmitter', {
    getLastNotificationResponse: () => phone.latest,
    clearLastNotificationResponse: () => {
      phone.latest = null;
    },
  });
  play('ExpoNotificationsHandlerModule', {
    async handleNotificationAsync(id: string, { shouldShowBanner }: { shouldShowBanner: boolean }) {
      const notification = asked.get(id);
      if (notification && shouldShowBanner) phone.shown.set(id, notification);
    },
  });
  play('ExpoBackgroundNotificationTasksModule', { registerTaskAsync: async () => null });
  play('NotificationsServerRegistrationModule', { getRegistrationInfoAsync: async () => null });
  return phone;
}

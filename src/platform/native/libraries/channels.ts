import * as Notifications from 'expo-notifications';
import { inBackground } from '#/base/inBackground';
import { text } from '../notificationTexts';

interface Channel {
  /**
   * The back end names it in its pushes (`src/platform/pushes.md`). The phone never changes the sound or importance of
   * a channel that exists, even after it was deleted: another sound needs another id.
   */
  id: string;
  /** What the phone's settings call it. */
  name: Parameters<typeof text>[0];
  importance: 'LOW' | 'HIGH' | 'MAX';
  /** A long sound of its own, with as long a vibration. `app.config.ts` puts the file into the Android project. */
  rings?: { sound: string; usage: 'ALARM' | 'NOTIFICATION_RINGTONE' };
}

const CHANNELS = {
  /** Heard like an alarm clock, also on a phone that is set to silent. */
  alarms: {
    id: 'alarms.2',
    name: 'push.alarm_title',
    importance: 'MAX',
    rings: { sound: 'alarm.wav', usage: 'ALARM' },
  },
  nudges: { id: 'nudge', name: 'checkin.title', importance: 'MAX' },
  calls: {
    id: 'call',
    name: 'messages.misc.call',
    importance: 'MAX',
    rings: { sound: 'incoming_call.wav', usage: 'NOTIFICATION_RINGTONE' },
  },
  ongoingCall: { id: 'ongoing-call', name: 'messages.accountTab.calls', importance: 'LOW' },
  checkin: { id: 'checkin', name: 'armed.title_running', importance: 'LOW' },
  /** For every push that names no channel. */
  others: { id: 'general', name: 'notifications.notifications', importance: 'HIGH' },
} as const satisfies Record<string, Channel>;

export type ChannelName = keyof typeof CHANNELS;
export const channelId = (name: ChannelName): string => CHANNELS[name].id;

/** Taken off phones that still have it: in this channel colleagues' alarms are quiet. */
const FORMER = 'alarms';

async function makeAll() {
  for (const { id, name, importance, rings } of Object.values<Channel>(CHANNELS)) {
    await Notifications.setNotificationChannelAsync(id, {
      name: await text(name),
      importance: Notifications.AndroidImportance[importance],
      lockscreenVisibility: Notifications.AndroidNotificationVisibility.PRIVATE,
      enableVibrate: importance !== 'LOW',
      ...(rings && {
        sound: rings.sound,
        audioAttributes: {
          usage: Notifications.AndroidAudioUsage[rings.usage],
          contentType: Notifications.AndroidAudioContentType.SONIFICATION,
        },
        // A pause before each pulse, in milliseconds.
        vibrationPattern: Array.from({ length: 15 }, () => [1200, 800]).flat(),
      }),
    });
  }
  inBackground(Notifications.deleteNotificationChannelAsync(FORMER));
}

let making: Promise<void> | null = null;

/** At every start, since the phone itself shows pushes while the app is closed. After a failure the next call tries again. */
export function makeChannels(): Promise<void> {
  making ??= makeAll().catch((error) => {
    making = null;
    throw error;
  });
  return making;
}

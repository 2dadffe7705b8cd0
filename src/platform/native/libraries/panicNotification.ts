import * as Notifications from 'expo-notifications';
import { text } from '../notificationTexts';
import type { PanicNotification } from '../panicNotification';
import { hideNotification, latestAnswer, showNotification } from './notifications';

const SESSION = 'checkin';
const NUDGE = 'nudge';
const HELP = 'help';

/** The key under which a notification names the page that it leads to. */
const LAUNCH = 'launch';

/** Like 21:30 or 9:30 PM, as the phone writes it. */
const timeOf = (ms: number) => new Date(ms).toLocaleTimeString(undefined, { hour: 'numeric', minute: '2-digit' });

export const panicNotification: Partial<PanicNotification> = {
  // The address and the token stay out: others may read the notification, and the system keeps it.
  showSession: (_id, dueAtMs) =>
    showNotification(async () => ({
      id: SESSION,
      title: await text('armed.title_running'),
      body: timeOf(dueAtMs),
      data: { [LAUNCH]: 'armed' },
      channel: { id: SESSION, name: await text('armed.title_running'), importance: 'LOW' },
      isLasting: true,
      actions: [
        { identifier: HELP, buttonTitle: await text('armed.raise_now'), options: { opensAppToForeground: true } },
      ],
    })),
  hideSession: () => hideNotification(SESSION),

  showNudge: (minutesLeft) =>
    showNotification(async () => ({
      id: NUDGE,
      title: await text('push.checkin_nudge_title', { minsLeft: minutesLeft }),
      body: await text('push.checkin_nudge_body'),
      data: { [LAUNCH]: 'nudge' },
      channel: { id: NUDGE, name: await text('checkin.title'), importance: 'MAX' },
    })),
  hideNudge: () => hideNotification(NUDGE),

  // Alarms and nudges come as notifications here, which the phone shows only where that is allowed.
  ensureFullScreenIntentPermission: async () => (await Notifications.requestPermissionsAsync()).status,

  async consumeLaunchAction() {
    // A tapped alarm is left for those who follow pushes.
    const answer = latestAnswer(({ data }) => LAUNCH in data, true);
    return answer && (answer.action ?? answer.data[LAUNCH] ?? null);
  },
};

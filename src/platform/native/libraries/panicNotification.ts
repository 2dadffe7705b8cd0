import * as Notifications from 'expo-notifications';
import { text } from '../notificationTexts';
import type { PanicNotification } from '../panicNotification';
import { cancelNotification, hideNotification, latestAnswer, showNotification } from './notifications';

const SESSION = 'checkin';
const NUDGE = 'nudge';
const HELP = 'help';

/** The key under which a notification names the page that it leads to. */
const LAUNCH = 'launch';

/** Like 21:30 or 9:30 PM, as the phone writes it. */
const timeOf = (ms: number) => new Date(ms).toLocaleTimeString(undefined, { hour: 'numeric', minute: '2-digit' });

const MINUTE_MS = 60_000;
const NUDGE_BEFORE_MS = 10 * MINUTE_MS;

const nudge = async (minutesLeft: number) => ({
  id: NUDGE,
  title: await text('push.checkin_nudge_title', { minsLeft: minutesLeft }),
  body: await text('push.checkin_nudge_body'),
  data: { [LAUNCH]: 'nudge' },
  channel: 'nudges' as const,
});

const helpButton = async () => ({
  identifier: HELP,
  buttonTitle: await text('armed.raise_now'),
  options: { opensAppToForeground: true },
});

/** The end of the check-in that the phone will warn of by itself. */
let warnsOf: number | null = null;

/** Without a connection, too, the phone warns her, and what it shows of the check-in does not outlive it. */
function scheduleWarnings(dueAtMs: number): Promise<void>[] {
  const left = dueAtMs - Date.now();
  // What is known of a wrong clock varies by some seconds, and the same end with it.
  const isSameEnd = warnsOf !== null && Math.abs(dueAtMs - warnsOf) < MINUTE_MS;
  if (isSameEnd || left <= 0) return [];
  warnsOf = dueAtMs;
  const before = left > NUDGE_BEFORE_MS ? NUDGE_BEFORE_MS : left / 2;
  return [
    // A warning that is shown already speaks of the end before.
    hideNotification(NUDGE),
    showNotification(async () => ({
      ...(await nudge(Math.max(1, Math.round(before / MINUTE_MS)))),
      at: dueAtMs - before,
    })),
    showNotification(async () => ({
      id: SESSION,
      title: await text('armed.title_expired'),
      body: await text('armed.grace_note'),
      data: { [LAUNCH]: 'armed' },
      channel: 'nudges',
      at: dueAtMs,
      actions: [await helpButton()],
    })),
  ];
}

export const panicNotification: Partial<PanicNotification> = {
  // The address and the token stay out: others may read the notification, and the system keeps it.
  async showSession(_id, dueAtMs) {
    const isShown = showNotification(async () => ({
      id: SESSION,
      title: await text('armed.title_running'),
      body: timeOf(dueAtMs),
      data: { [LAUNCH]: 'armed' },
      channel: 'checkin',
      isLasting: true,
      actions: [await helpButton()],
    }));
    // All are asked for at once: what ends the check-in then comes after them, and takes them back.
    await Promise.all([isShown, ...scheduleWarnings(dueAtMs)]).catch((error) => {
      warnsOf = null;
      throw error;
    });
  },
  async hideSession() {
    warnsOf = null;
    await Promise.all([SESSION, NUDGE].map(cancelNotification));
  },
  showNudge: (minutesLeft) => showNotification(() => nudge(minutesLeft)),
  hideNudge: () => hideNotification(NUDGE),
  // Alarms and nudges come as notifications here, which the phone shows only where that is allowed.
  ensureFullScreenIntentPermission: async () => (await Notifications.requestPermissionsAsync()).status,

  async consumeLaunchAction() {
    // A tapped alarm is left for those who follow pushes.
    const answer = latestAnswer(({ data }) => LAUNCH in data, true);
    return answer && (answer.action ?? answer.data[LAUNCH] ?? null);
  },
};

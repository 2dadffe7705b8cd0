import { panicNotification } from '#/platform/native/panicNotification';
import { backEndNow } from './backEndClock';
import { API_BASE_URL } from './client';
import type { SentId } from './records';

/** What the phone's own notifications show of a running check-in. */
interface ShownCheckin {
  id: SentId;
  due_at: string;
  address: string | null;
}

/** A native call may fail at once or later; either way the notification is only an addition. */
async function quietly<Answer>(call: () => Answer | Promise<Answer> | undefined): Promise<Answer | undefined> {
  try {
    return await call();
  } catch {
    return undefined;
  }
}

export function showSessionNotification(checkin: ShownCheckin, accessToken: string | null): void {
  if (!accessToken) return;
  const { id, due_at, address } = checkin;
  // By the phone's clock, which may be wrong: the phone warns by that one.
  const dueAt = Date.parse(due_at) + Date.now() - backEndNow();
  void quietly(() => panicNotification.showSession?.(`${id}`, dueAt, address ?? '', accessToken, API_BASE_URL));
}

export const hideSessionNotification = (): void => void quietly(() => panicNotification.hideSession?.());

export const showNudgeNotification = (minutesLeft: number): void =>
  void quietly(() => panicNotification.showNudge?.(minutesLeft));

export const hideNudgeNotification = (): void => void quietly(() => panicNotification.hideNudge?.());

export const ensureFullScreenIntentPermission = async (): Promise<string> =>
  (await quietly(() => panicNotification.ensureFullScreenIntentPermission?.())) ?? 'unavailable';

/** The action that a button of a notification left behind; the native side hands it out once. */
export const consumePanicLaunchAction = async (): Promise<string | null> =>
  (await quietly(() => panicNotification.consumeLaunchAction?.())) ?? null;

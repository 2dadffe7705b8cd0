import { ensureFullScreenIntentPermission, showSessionNotification } from '#/api/checkinNotification';
import { isRefusal } from '#/api/http';
import {
  type CheckinSession,
  type CheckinStart,
  extendCheckin,
  getCurrentCheckin,
  markCheckinSafe,
  startCheckin,
} from './client';

// None of these is sent a second time on a guess. When an answer got lost, the check-in itself tells what has happened.

/** Starts a check-in. True also when one runs already, whether started elsewhere or by this very call. */
export async function start(token: string, body: CheckinStart): Promise<boolean> {
  try {
    showSessionNotification(await startCheckin(token, body), token);
    void ensureFullScreenIntentPermission();
    return true;
  } catch (error) {
    if (isRefusal(error, 409)) return true;
    const current = await getCurrentCheckin(token).catch(() => null);
    return current?.state === 'running';
  }
}

/** The check-in with so many more minutes; it is looked up first where the page could not read it. */
export async function addTime(token: string, known: CheckinSession | null | undefined, minutes: number) {
  const before = known ?? (await getCurrentCheckin(token));
  if (!before) return null;
  try {
    return await extendCheckin(token, before.id, minutes);
  } catch (error) {
    const now = await getCurrentCheckin(token);
    if (now?.id === before.id && Date.parse(now.due_at) > Date.parse(before.due_at)) return now;
    throw error;
  }
}

/** Ends the check-in. False means that the back end has not confirmed it. */
export async function endSafely(token: string, known: CheckinSession | null | undefined): Promise<boolean> {
  try {
    const id = (known ?? (await getCurrentCheckin(token)))?.id;
    if (!id) return true;
    return await markCheckinSafe(token, id).then(
      () => true,
      async () => (await getCurrentCheckin(token))?.id !== id,
    );
  } catch {
    return false;
  }
}

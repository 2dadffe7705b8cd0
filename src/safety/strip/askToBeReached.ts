import { hasNotificationPermission, registerDeviceToken, requestNotificationPermission } from '#/api/pushRegistration';
import { holds } from '#/navigation';
import { getAskedYou } from '../circle/client';
import { hasAccepted } from '../circle/rules';

let hasAsked = false;

/**
 * An alarm does not reach a phone that may show no notifications, and a new phone may not until its owner was asked.
 * Whoever is in a colleague's three is asked here, once in a run of the app, unless `isOver` says that the moment has
 * passed.
 */
export async function askToBeReached(token: string, isOver: () => boolean): Promise<void> {
  if (hasAsked || (await hasNotificationPermission())) return;
  const isReliedOn = (await getAskedYou(token)).some(hasAccepted);
  // The phone's question would take a hold away from under the finger.
  if (!isReliedOn || hasAsked || isOver() || holds.isUnderWay()) return;
  hasAsked = true;
  if (await requestNotificationPermission()) await registerDeviceToken(token);
}

import { consumePanicLaunchAction } from '#/api/checkinNotification';
import { emergencyCard, type RouteRequest } from '#/navigation';

/** Where the buttons of the phone's own check-in and panic notifications lead. */
const LAUNCH_ACTION_ROUTES: Record<string, RouteRequest | undefined> = {
  help: { route: 'AlarmCountdown', params: {} },
  armed: { route: 'CheckinArmed' },
  nudge: { route: 'Nudge' },
};

/** The page of the waiting launch action. Without a session only the emergency number can help. */
export async function takeLaunchAction(hasSession: boolean): Promise<RouteRequest | undefined> {
  const action = (await consumePanicLaunchAction()) ?? '';
  if (hasSession) return Object.hasOwn(LAUNCH_ACTION_ROUTES, action) ? LAUNCH_ACTION_ROUTES[action] : undefined;
  return action === 'help' ? emergencyCard : undefined;
}

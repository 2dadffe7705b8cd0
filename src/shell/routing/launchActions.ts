import { consumePanicLaunchAction } from '#/api/checkinNotification';
import { type RouteRequest, routeRequests } from '#/navigation';

/** Without a session the countdown leads to the emergency number at once. */
const help: RouteRequest = { route: 'AlarmCountdown', params: {} };

export const callForHelp = (): void => routeRequests.ask({ ...help, asked: true });

/** Where the buttons of the phone's own check-in and panic notifications lead. */
const LAUNCH_ACTION_ROUTES: Record<string, RouteRequest | undefined> = {
  help,
  armed: { route: 'CheckinArmed' },
  nudge: { route: 'Nudge' },
};

/** The page of the waiting launch action. Without a session only a call for help leads anywhere. */
export async function takeLaunchAction(hasSession: boolean): Promise<RouteRequest | undefined> {
  const action = (await consumePanicLaunchAction()) ?? '';
  const request = Object.hasOwn(LAUNCH_ACTION_ROUTES, action) ? LAUNCH_ACTION_ROUTES[action] : undefined;
  return hasSession || request === help ? request : undefined;
}

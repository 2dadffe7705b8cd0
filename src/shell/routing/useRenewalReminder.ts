import { inBackground } from '#/base/inBackground';
import { routeRequests } from '#/navigation';
import { getInitialEscortsLiveTap, onEscortsLiveNotification } from '../push/notifications';
import { useInSession } from './useInSession';

let taps = 0;

/** Renews the listing's badge, once for each press on its reminder. */
function open() {
  taps += 1;
  routeRequests.ask({ route: 'EscortsAvailability', params: { renew: true, tap: taps }, asked: true });
}

export function useRenewalReminder() {
  useInSession('renewal', {
    atLaunch: () => inBackground(getInitialEscortsLiveTap().then((isTapped) => isTapped && open())),
    whileRunning: () => [onEscortsLiveNotification(open)],
  });
}

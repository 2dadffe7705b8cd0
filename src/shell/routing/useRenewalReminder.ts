import { inBackground } from '#/base/inBackground';
import { routeRequests } from '#/navigation';
import { getInitialEscortsLiveTap, onEscortsLiveNotification } from '../push/notifications';
import { useInSession } from './useInSession';

/** Renews the listing's badge. */
const open = () => routeRequests.ask({ route: 'EscortsAvailability', params: { renew: true }, asked: true });

export function useRenewalReminder() {
  useInSession('renewal', {
    atLaunch: () => inBackground(getInitialEscortsLiveTap().then((isTapped) => isTapped && open())),
    whileRunning: () => [onEscortsLiveNotification(open)],
  });
}

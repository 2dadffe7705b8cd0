import { createStore } from '#/base/store';
import { front } from './front';
import { holds } from './holds';
import { pageFacts } from './pages';

const isOwnAlarmUp = createStore(false);

/** An emergency card is in front: it may be held out to the police, or read in another person's presence. */
function isCardInFront() {
  const page = front.page();
  return page !== undefined && pageFacts(page.route).isCard === true && front.get().level === 'safety';
}

/**
 * The phone makes no sound by itself while its owner raises an alarm, has one up or reads an emergency card: it would give
 * her away.
 */
export const silence = {
  isOn: (): boolean => isOwnAlarmUp.get() || holds.isUnderWay() || isCardInFront(),
  subscribe(listener: () => void) {
    const stops = [isOwnAlarmUp, holds, front].map(({ subscribe }) => subscribe(listener));
    return () => {
      for (const stop of stops) stop();
    };
  },
  /** Told by those who know of her own alarm. */
  followOwnAlarm: (isUp: boolean) => {
    if (isUp !== isOwnAlarmUp.get()) isOwnAlarmUp.set(isUp);
  },
};

import { createStore } from '#/base/store';
import { front } from './front';
import { holds } from './holds';
import { pageFacts } from './pages';

/** Milliseconds since 1970; 0 without an alarm of her own. */
const ownAlarmUntil = createStore(0);
let end: ReturnType<typeof setTimeout> | undefined;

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
  isOn: (): boolean => Date.now() < ownAlarmUntil.get() || holds.isUnderWay() || isCardInFront(),
  subscribe(listener: () => void) {
    const stops = [ownAlarmUntil, holds, front].map(({ subscribe }) => subscribe(listener));
    return () => {
      for (const stop of stops) stop();
    };
  },
  /** Told by those who know of her own alarm: for how long it asks for silence. */
  followOwnAlarm(until: number) {
    if (until === ownAlarmUntil.get()) return;
    ownAlarmUntil.set(until);
    clearTimeout(end);
    const left = until - Date.now();
    // What has waited for the end is heard then.
    if (left > 0 && Number.isFinite(left)) end = setTimeout(() => ownAlarmUntil.set(0), left);
  },
};

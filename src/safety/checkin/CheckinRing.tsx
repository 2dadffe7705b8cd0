import { useWindowDimensions } from 'react-native';
import { CountdownRing } from './CountdownRing';
import type { CheckinSession } from './client';

/** The time left of a check-in. Each record is counted anew, by the clock that came with it. */
export function CheckinRing({ checkin }: { checkin: CheckinSession }) {
  const { height, fontScale } = useWindowDimensions();
  // A short phone has other things to show as well.
  const size = Math.min(208, Math.max(132, (height / fontScale - 220) / 3));
  return <CountdownRing key={checkin.now} dueAt={checkin.due_at} serverNow={checkin.now} size={size} />;
}

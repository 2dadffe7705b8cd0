import { useRoute } from '@react-navigation/native';
import { useRef, useState } from 'react';
import { useAuth } from '#/api/AuthProvider';
import type { SentId } from '#/api/records';
import { openOutcome } from '#/navigation';
import { raise } from './raise';

/** Raises the alarm for a page that then gives way to what has come of it, even if the user has left it by then. */
export function useRaise(checkinId?: SentId) {
  const { token } = useAuth();
  const { key } = useRoute();
  const [isRaising, setRaising] = useState(false);
  const underWay = useRef<Promise<void>>(undefined);

  const run = async () => {
    setRaising(true);
    await openOutcome(raise(token, checkinId), key);
    setRaising(false);
    underWay.current = undefined;
  };
  const start = () => {
    if (!underWay.current) underWay.current = run();
    return underWay.current;
  };
  return { isRaising, start };
}

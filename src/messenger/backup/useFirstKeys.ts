import { useContext, useEffect } from 'react';
import { inBackground } from '#/base/inBackground';
import { useAuth } from '../chat/AuthProvider';
import { records } from '../core/recordStore';
import { TileContext } from '../seams/tileSeams';
import { passwordsOf } from './backup';
import { makeFirstKeys } from './firstKeys';

/** For an account that still has to choose its handle. */
export function useFirstKeys(isNeeded: boolean) {
  const { session } = useAuth();
  const seams = useContext(TileContext);
  const userId = isNeeded ? session?.userId : undefined;
  const { passwordChangedAt } = seams;
  useEffect(() => {
    if (!userId || passwordsOf(seams).length === 0) return;
    const own = records.of(userId);
    inBackground(makeFirstKeys(own, seams));
    return () => own.close();
  }, [userId, passwordChangedAt]);
}

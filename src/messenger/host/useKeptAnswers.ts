import { useEffect, useState } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { inBackground } from '#/base/inBackground';
import { type InboundThread, useMessagesTile } from '#/navigation';
import { records } from '../core/recordStore';

const NAME = 'shoutAnswers';

/**
 * Keeps answers to Shout posts on the phone, sealed, until the messenger has taken them: the app may end before it has
 * signed in. The next time that it is opened, they are sent.
 */
export function useKeptAnswers() {
  const { user } = useAuth();
  const { waitingThreads, restoreThreads } = useMessagesTile();
  const [isRead, setRead] = useState(false);
  const userId = user?.id;

  useEffect(() => {
    if (!userId) return;
    let isCurrent = true;
    const read = async () => {
      const kept = records.of(userId);
      await kept.checkKey();
      const threads = await kept.loadSecure<InboundThread[]>(NAME);
      if (!isCurrent) return;
      if (threads) restoreThreads(threads);
      setRead(true);
    };
    inBackground(read());
    return () => {
      isCurrent = false;
    };
  }, [userId]);

  useEffect(() => {
    if (!isRead || !userId) return;
    const kept = records.of(userId);
    inBackground(waitingThreads.length > 0 ? kept.saveSecure(NAME, waitingThreads) : kept.removeSecure(NAME));
  }, [isRead, waitingThreads]);
}

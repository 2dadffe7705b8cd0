import { useEffect, useRef, useSyncExternalStore } from 'react';
import { onSessionLeft } from '#/api/signOut';
import { createStore } from '#/base/store';

const failures = createStore<Record<string, unknown>>({});
onSessionLeft(() => failures.set({}));

/**
 * What has gone wrong with an action of a page; `about` names what it was done to. The lock may take the page away before
 * that is known: then `reopen` brings it back, since the user believes that it worked.
 */
export function useFailure<Kind>(about: string, reopen: () => void) {
  const failure = useSyncExternalStore(failures.subscribe, failures.get)[about] as Kind | undefined;
  const isGone = useRef(false);
  useEffect(() => {
    isGone.current = false;
    return () => {
      isGone.current = true;
    };
  }, []);

  return {
    failure,
    clear: () => failures.patch({ [about]: undefined }),
    fail(kind: Kind) {
      failures.patch({ [about]: kind });
      if (isGone.current) reopen();
    },
  };
}

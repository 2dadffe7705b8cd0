import { useEffect, useRef, useState } from 'react';
import { useSending } from '#/ui/loading';

/**
 * Adds a photo or a video to the listing. An upload takes long on a bad line, and she may leave the page: the page that
 * she opens meanwhile shows that it is under way, and then what has been added.
 */
export function useUpload(kind: 'photo' | 'video', reload: () => Promise<void>) {
  const { isBusy, send } = useSending(`escorts.${kind}`);
  const [isOwn, setOwn] = useState(false);
  const isElsewhere = isBusy && !isOwn;
  const wasElsewhere = useRef(false);
  useEffect(() => {
    if (wasElsewhere.current && !isElsewhere) void reload();
    wasElsewhere.current = isElsewhere;
  }, [isElsewhere, reload]);

  return {
    isBusy: isBusy || isOwn,
    /** Resolves with how it ended, once the page shows what there is then. */
    async upload(...sent: Parameters<typeof send>) {
      const outcome = await send(...sent);
      await reload();
      return outcome;
    },

    /** The button is busy from its press on, also while a photo is chosen. */
    async press(add: () => Promise<unknown>, onFailure: (error: unknown) => void) {
      setOwn(true);
      await add().catch(onFailure);
      setOwn(false);
    },
  };
}

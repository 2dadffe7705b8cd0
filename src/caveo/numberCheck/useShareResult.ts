import { useLoaded, useReturnToApp } from '#/ui/loading';
import { checkNumbers, numbersFromText } from '../lookup';

interface Share {
  sharedText?: string;
}

const check = async (_: string, share: Share) => ({
  share,
  rows: await checkNumbers(numbersFromText(share.sharedText ?? '')),
});

/**
 * The verdicts on every number in a shared text. `share` is the route's record of it, a new one each time something is
 * shared: the same text is checked again, and the verdicts on an earlier one are never shown for it.
 *
 * They are checked again at each return to the page: the user may have filed a flag about one of them, or slept a night.
 * Warnings stay meanwhile, and after a check that has failed; "Nothing reported" does not.
 */
export function useShareResult(share: Share) {
  const { value, hasFailed, isLoading, reload } = useLoaded(check, share);
  useReturnToApp(reload);
  const known = value?.share === share ? value.rows : null;
  const hasWarning = known?.some(({ verdict }) => verdict.flagged);
  const isOutdated = isLoading || hasFailed;
  return {
    rows: hasWarning || !isOutdated ? known : null,
    /** Of these rows only the warnings still count. */
    isOutdated,
    hasFailed,
    isLoading,
    retry: reload,
  };
}

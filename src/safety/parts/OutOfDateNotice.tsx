import { useT } from '#/i18n';
import { LoadFailure } from '#/ui/parts/LoadFailure';
import { RetryBox } from '#/ui/parts/RetryBox';

interface Props {
  /** False while the page has nothing to show. */
  isKnown?: boolean;
  isLoading: boolean;
  onRetry: () => void;
  onRed?: boolean;
}

/** The newest load has failed: what the page shows, if anything, may be out of date. */
export function OutOfDateNotice({ isKnown = true, isLoading, onRetry, onRed }: Props) {
  const t = useT();
  const message = t('safety.error_title');
  if (!isKnown) {
    return <LoadFailure tone={onRed ? 'onRed' : 'neutral'} message={message} busy={isLoading} onRetry={onRetry} />;
  }
  return <RetryBox message={message} busy={isLoading} onRetry={onRetry} onRed={onRed} />;
}

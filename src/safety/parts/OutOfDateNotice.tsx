import { useT } from '#/i18n';
import { RetryBox } from '#/ui/parts/RetryBox';

interface Props {
  isLoading: boolean;
  onRetry: () => void;
  onRed?: boolean;
}

/** The newest load has failed: what the page shows, if anything, may be out of date. */
export function OutOfDateNotice({ isLoading, ...rest }: Props) {
  const t = useT();
  return <RetryBox message={t('safety.error_title')} busy={isLoading} {...rest} />;
}

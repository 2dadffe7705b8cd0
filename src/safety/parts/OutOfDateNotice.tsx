import { createTranslate, useLanguage } from '#/i18n';
import { messengerDictionary } from '#/i18n/dictionaries';
import { LoadFailure } from '#/ui/parts/LoadFailure';
import { RetryBox } from '#/ui/parts/RetryBox';

const translate = createTranslate(messengerDictionary);

interface Props {
  /** False while the page has nothing to show. */
  isKnown?: boolean;
  isLoading: boolean;
  onRetry: () => void;
  onRed?: boolean;
}

/** The newest load has failed: what the page shows, if anything, may be out of date. */
export function OutOfDateNotice({ isKnown = true, isLoading, onRetry, onRed }: Props) {
  const { lang } = useLanguage();
  const message = translate(lang, 'messages.shareCode.couldnt_reach_the_server_check');
  if (!isKnown) {
    return <LoadFailure tone={onRed ? 'onRed' : 'neutral'} message={message} busy={isLoading} onRetry={onRetry} />;
  }
  return <RetryBox message={message} busy={isLoading} onRetry={onRetry} onRed={onRed} />;
}

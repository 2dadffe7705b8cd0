import { createTranslate, useLanguage } from '#/i18n';
import { messengerDictionary } from '#/i18n/dictionaries';

const translateMessenger = createTranslate(messengerDictionary);

/** What the clients of the back ends say when nothing has answered. They know of no language. */
const NO_ANSWER = /^(Could not reach|The server took too long)\b/;

/** Why something has failed, in the member's language where the app has words for it. */
export const failureText = (lang: string, message: string): string =>
  lang !== 'en' && NO_ANSWER.test(message)
    ? translateMessenger(lang, 'messages.shareCode.couldnt_reach_the_server_check')
    : message;

export function useFailureText(message: string | null | undefined): string | undefined {
  const { lang } = useLanguage();
  return message ? failureText(lang, message) : undefined;
}

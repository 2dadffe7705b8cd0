import { useEffect, useRef } from 'react';
import { useLanguage } from '#/i18n';
import { useAuth } from './AuthProvider';
import { setUserLanguage } from './account';

/** Keeps the back end's copy of the user's language current; a failed send goes out with the next change. */
export function useLanguageSync() {
  const { token } = useAuth();
  const { lang } = useLanguage();
  const sent = useRef<string | null>(null);

  useEffect(() => {
    if (!token) {
      sent.current = null;
      return;
    }
    if (sent.current === lang) return;
    sent.current = lang;
    setUserLanguage(token, lang).catch(() => {
      if (sent.current === lang) sent.current = null;
    });
  }, [token, lang]);
}

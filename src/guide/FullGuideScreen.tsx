import { useEffect, useRef, useState } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { ApiError } from '#/api/http';
import { inBackground } from '#/base/inBackground';
import { type LanguageId, useLanguage } from '#/i18n';
import { useSecureScreen, useStack } from '#/navigation';
import { HtmlPage } from '#/platform/htmlPage';
import { ScreenContainer, ScreenHeader } from '#/ui/frame';
import { LoadFailure } from '#/ui/parts/LoadFailure';
import { Waiting } from '#/ui/parts/Waiting';
import { useTheme } from '#/ui/theme';
import { getGuideHtml } from './client';
import { readGuideHtmlCache, writeGuideHtmlCache } from './guideCache';
import { getGuideLang } from './languageChoice';

type GuideViewState = { kind: 'loading' | 'forbidden' | 'error' } | { kind: 'ready'; html: string };

/** The written guide, for verified members: a page of the back end's that the phone keeps. */
export function FullGuideScreen() {
  useSecureScreen(true);
  const stack = useStack();
  const { theme } = useTheme();
  const { token } = useAuth();
  const { lang: appLang, t } = useLanguage();
  const [view, setView] = useState<GuideViewState>({ kind: 'loading' });
  /** The app language whose guide is shown: a renewed token does not load it anew. */
  const shownFor = useRef<LanguageId | null>(null);

  useEffect(() => {
    if (shownFor.current === appLang) return;
    if (!token) return setView({ kind: 'forbidden' });
    let isCurrent = true;
    const show = (html: string) => {
      shownFor.current = appLang;
      setView({ kind: 'ready', html });
    };
    async function load(signedIn: string) {
      const lang = await getGuideLang(appLang);
      const kept = await readGuideHtmlCache(lang);
      if (!isCurrent) return;
      if (kept) return show(kept);
      const html = await getGuideHtml(signedIn, lang);
      if (!isCurrent) return;
      show(html);
      inBackground(writeGuideHtmlCache(lang, html));
    }
    setView({ kind: 'loading' });
    load(token).catch((error) => {
      // The guide is a page of its own, and so may be the answer that refuses it.
      const isForbidden = error instanceof ApiError && error.status === 403;
      if (isCurrent) setView({ kind: isForbidden ? 'forbidden' : 'error' });
    });
    return () => {
      isCurrent = false;
    };
  }, [token, appLang]);

  return (
    <ScreenContainer edges={['top']} homeBar style={{ paddingHorizontal: 0 }}>
      <ScreenHeader title={t('guideScreen.guide_title')} onBack={stack.goBack} />
      {view.kind === 'ready' ? (
        <HtmlPage html={view.html} title={t('guideScreen.guide_title')} background={theme.background} />
      ) : view.kind === 'loading' ? (
        <Waiting />
      ) : view.kind === 'forbidden' ? (
        <LoadFailure icon="lock-closed-outline" message={t('guideScreen.verified_line')} />
      ) : (
        <LoadFailure message={t('guideScreen.guide_unavailable')} />
      )}
    </ScreenContainer>
  );
}

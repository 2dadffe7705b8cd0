import { useEffect, useRef, useState, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useAuth } from '#/api/AuthProvider';
import { parseJson } from '#/api/http';
import { inBackground } from '#/base/inBackground';
import { GUIDE_LANGUAGES, guideLanguage, type LanguageId, useLanguage } from '#/i18n';
import { order, useSecureScreen, useStack } from '#/navigation';
import { HtmlPage } from '#/platform/htmlPage';
import type { HtmlPageHandle } from '#/platform/htmlPage.types';
import { LoadFailure } from '#/ui/parts/LoadFailure';
import { Waiting } from '#/ui/parts/Waiting';
import { colors, NightTheme } from '#/ui/theme';
import { dismissTourCard, getTourVideo } from './client';
import { setKeepScreenOn } from './keepScreenOn';
import { getTourLang, setTourLang } from './languageChoice';
import { PAUSE_SCRIPT, type PlayerMessage, playerHtml, setSourceScript } from './playerPage';
import { TourLanguageSheet } from './TourLanguageSheet';

/** The narrated tour, full screen. The page it plays in draws its own controls. */
export function TourPlayerScreen() {
  useSecureScreen(true);
  const stack = useStack();
  const { token } = useAuth();
  const { lang: appLang, t } = useLanguage();
  const insets = useSafeAreaInsets();
  const player = useRef<HtmlPageHandle>(null);
  /** The app language that the page was made for: a renewed token does not begin the tour anew. */
  const madeFor = useRef<LanguageId | null>(null);
  /** The language whose video is on its way. */
  const asked = useRef<LanguageId | null>(null);
  const [page, setPage] = useState<string | null>(null);
  const [hasFailed, setFailed] = useState(false);
  const [current, setCurrent] = useState(appLang);
  const [isSheetOpen, setSheetOpen] = useState(false);

  useEffect(() => {
    if (madeFor.current === appLang) return;
    if (!token) return setFailed(true);
    let isCurrent = true;
    async function load(signedIn: string) {
      const lang = await getTourLang(appLang);
      const { url } = await getTourVideo(signedIn, lang);
      if (!isCurrent) return;
      madeFor.current = appLang;
      setCurrent(lang);
      setFailed(false);
      setPage(playerHtml(url, guideLanguage(lang).name, colors.accent, insets.top, insets.bottom));
    }
    load(token).catch(() => isCurrent && setFailed(true));
    return () => {
      isCurrent = false;
    };
  }, [token, appLang]);

  // A page may come over it, and so may a call.
  const isInSight = useSyncExternalStore(order.subscribe, () => order.page()?.name === 'TourPlayer');
  useEffect(() => {
    if (!isInSight) player.current?.run(PAUSE_SCRIPT);
  }, [isInSight]);

  useEffect(() => () => setKeepScreenOn(false), []);

  function hear(text: string) {
    const message = parseJson(text) as PlayerMessage | null;
    switch (message?.type) {
      case 'wake':
        return setKeepScreenOn(message.on === true);
      case 'close':
        return stack.goBack();
      case 'lang':
        return setSheetOpen(true);
      case 'played30':
        return token && inBackground(dismissTourCard(token));
      case 'failed': {
        const before = GUIDE_LANGUAGES.find(({ name }) => name === message.name);
        if (before) return setCurrent(before.id);
        setPage(null);
        return setFailed(true);
      }
    }
  }

  async function choose(lang: LanguageId) {
    setSheetOpen(false);
    if (lang === (asked.current ?? current) || !token) return;
    setTourLang(lang);
    asked.current = lang;
    const video = await getTourVideo(token, lang).catch(() => null);
    if (asked.current !== lang) return;
    asked.current = null;
    // The tour goes on in its language, which stays marked, so that this one can be chosen again.
    if (!video?.url) return;
    setCurrent(lang);
    player.current?.run(setSourceScript(video.url, guideLanguage(lang).name));
  }

  return (
    <View style={styles.screen}>
      {page ? (
        <HtmlPage
          ref={player}
          html={page}
          title={t('guideScreen.tour_title')}
          background="#000"
          isPlayer
          onMessage={hear}
        />
      ) : (
        <View style={[styles.middle, { paddingTop: insets.top, paddingBottom: insets.bottom }]}>
          {hasFailed ? (
            <NightTheme>
              <LoadFailure
                message={t('guideScreen.tour_unavailable')}
                retryLabel={t('common.back')}
                onRetry={stack.goBack}
              />
            </NightTheme>
          ) : (
            <Waiting color={colors.accent} />
          )}
        </View>
      )}
      <TourLanguageSheet
        visible={isSheetOpen}
        current={current}
        onSelect={choose}
        onClose={() => setSheetOpen(false)}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: '#000' },
  middle: { flex: 1, alignItems: 'center', justifyContent: 'center' },
});

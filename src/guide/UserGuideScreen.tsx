import Ionicons from '@expo/vector-icons/Ionicons';
import { useEffect, useState } from 'react';
import { Image, Pressable, ScrollView, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import kestravaIcon from '#/assets/images/kestrava-icon-512.png';
import { guideLanguage, type LanguageId, useLanguage } from '#/i18n';
import { useSecureScreen, useStack } from '#/navigation';
import { BalancedText } from '#/platform/balancedText';
import { FOOTER_GAP, floatingBarClearance, type IconName, ScreenContainer, ScreenHeader } from '#/ui/frame';
import { useLoaded } from '#/ui/loading';
import { TouchLayer } from '#/ui/parts/TouchLayer';
import { radius, spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { getTourVideo } from './client';
import { getGuideLang, getTourLang, setGuideLang, setTourLang } from './languageChoice';
import { TourLanguageSheet } from './TourLanguageSheet';

const DEFAULT_TOUR_SECONDS = 182;

const clock = (seconds: number) => `${Math.floor(seconds / 60)}:${String(Math.floor(seconds) % 60).padStart(2, '0')}`;

/** The two ways into the guide: the narrated tour and the written page, each in a language of its own. */
export function UserGuideScreen() {
  useSecureScreen(true);
  const stack = useStack();
  const { bottom } = useSafeAreaInsets();
  const styles = useStyles();
  const { theme } = useTheme();
  const { lang: appLang, t } = useLanguage();
  const [tourLang, chooseTourLang] = useState(appLang);
  const [guideLang, chooseGuideLang] = useState(appLang);
  const { value: video } = useLoaded(getTourVideo, tourLang);
  // The last length stays in the badge until another one is known.
  const [tourSeconds, setTourSeconds] = useState(DEFAULT_TOUR_SECONDS);
  const seconds = video?.durationSeconds ?? 0;
  if (seconds > 0 && seconds !== tourSeconds) setTourSeconds(seconds);
  const [sheetFor, setSheetFor] = useState<'tour' | 'guide' | null>(null);

  useEffect(() => {
    let isCurrent = true;
    getTourLang(appLang).then((lang) => isCurrent && chooseTourLang(lang));
    getGuideLang(appLang).then((lang) => isCurrent && chooseGuideLang(lang));
    return () => {
      isCurrent = false;
    };
  }, [appLang]);

  function choose(lang: LanguageId) {
    if (sheetFor === 'tour') {
      chooseTourLang(lang);
      setTourLang(lang);
    } else {
      chooseGuideLang(lang);
      setGuideLang(lang);
    }
    setSheetFor(null);
  }

  return (
    <ScreenContainer edges={['top']} homeBar style={styles.page}>
      <ScreenHeader title={t('guideScreen.title')} onBack={stack.goBack} />
      <ScrollView contentContainerStyle={styles.column} showsVerticalScrollIndicator={false}>
        <Text style={styles.intro}>{t('guideScreen.intro')}</Text>
        <GuideCard
          badge={clock(tourSeconds)}
          title={t('guideScreen.tour_title')}
          line={t('guideScreen.tour_line')}
          lang={tourLang}
          onLanguage={() => setSheetFor('tour')}
          action={t('guideScreen.play')}
          icon="play"
          onOpen={() => stack.navigate('TourPlayer')}
        />
        <GuideCard
          badge={t('guideScreen.guide_sections')}
          title={t('guideScreen.guide_title')}
          line={t('guideScreen.guide_line')}
          lang={guideLang}
          onLanguage={() => setSheetFor('guide')}
          action={t('guideScreen.open')}
          onOpen={() => stack.navigate('FullGuide')}
        />
        <View style={styles.verified}>
          <Ionicons aria-hidden name="lock-closed-outline" size={14} color={theme.textSecondary} />
          <BalancedText style={styles.verifiedText}>{t('guideScreen.verified_line')}</BalancedText>
        </View>
      </ScrollView>
      <TourLanguageSheet
        visible={sheetFor !== null}
        current={sheetFor === 'guide' ? guideLang : tourLang}
        onSelect={choose}
        onClose={() => setSheetFor(null)}
        tabBarRoom={floatingBarClearance(bottom)}
        {...(sheetFor === 'guide' && { titleKey: 'guideScreen.read_in', subtitleKey: 'guideScreen.only_guide' })}
      />
    </ScreenContainer>
  );
}

interface CardProps {
  badge: string;
  title: string;
  line: string;
  lang: LanguageId;
  onLanguage(): void;
  action: string;
  icon?: IconName;
  onOpen(): void;
}

function GuideCard({ badge, title, line, lang, onLanguage, action, icon, onOpen }: CardProps) {
  const styles = useStyles();
  const { theme } = useTheme();
  const { name } = guideLanguage(lang);
  return (
    <View style={styles.card}>
      <View style={styles.band}>
        <Image source={kestravaIcon} style={styles.picture} />
        <Text style={styles.badge}>{badge}</Text>
      </View>
      <View style={styles.words}>
        <Text role="heading" aria-level={2} style={styles.title}>
          {title}
        </Text>
        <Text style={styles.line}>{line}</Text>
        <View style={styles.controls}>
          <Pressable
            role="button"
            aria-label={`${title} · ${name}`}
            hitSlop={8}
            onPress={onLanguage}
            style={({ pressed }) => [styles.language, pressed && styles.pressed]}
          >
            <Text style={styles.languageName}>{`🌐 ${name} ▾`}</Text>
          </Pressable>
          <View style={styles.open}>
            {icon && <Ionicons aria-hidden name={icon} size={16} color={theme.accentInk} />}
            <Text aria-hidden style={styles.openLabel}>
              {icon ? action : `${action} ›`}
            </Text>
            <TouchLayer label={title} onPress={onOpen} />
          </View>
        </View>
      </View>
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  page: { paddingHorizontal: 0 },
  column: { gap: spacing.md, paddingHorizontal: spacing.lg, paddingTop: spacing.md, paddingBottom: FOOTER_GAP },
  intro: { ...typography.body, lineHeight: 22, color: theme.textSecondary },
  card: {
    borderWidth: 1,
    borderRadius: radius.md,
    borderColor: theme.border,
    overflow: 'hidden',
    backgroundColor: theme.surface,
  },
  band: { height: 76, alignItems: 'center', justifyContent: 'center', backgroundColor: theme.backgroundDeep },
  picture: { width: 52, height: 52, borderRadius: 12 },
  badge: {
    position: 'absolute',
    right: 12,
    bottom: 10,
    ...typography.caption,
    lineHeight: 18,
    fontWeight: '600',
    fontVariant: ['tabular-nums'],
    paddingHorizontal: 10,
    paddingVertical: 2,
    borderRadius: 11,
    overflow: 'hidden',
    color: theme.textPrimary,
    backgroundColor: theme.surface,
  },
  words: { padding: spacing.md, gap: 4 },
  title: { ...typography.h3, lineHeight: 26, color: theme.textPrimary },
  line: { ...typography.body, lineHeight: 22, color: theme.textSecondary },
  controls: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 10,
    marginTop: 10,
  },
  language: {
    minHeight: 48,
    justifyContent: 'center',
    paddingHorizontal: 14,
    borderWidth: 1,
    borderRadius: radius.pill,
    borderColor: theme.border,
  },
  languageName: { ...typography.body, lineHeight: 22, color: theme.textPrimary },
  open: {
    minHeight: 48,
    minWidth: 104,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    paddingHorizontal: spacing.md,
    borderRadius: radius.pill,
    overflow: 'hidden',
    backgroundColor: theme.accent,
  },
  openLabel: { ...typography.button, color: theme.accentInk },
  pressed: { opacity: 0.7 },
  verified: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 8, paddingVertical: 8 },
  verifiedText: { ...typography.caption, lineHeight: 18, flexShrink: 1, color: theme.textSecondary },
}));

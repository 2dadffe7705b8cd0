import Ionicons from '@expo/vector-icons/Ionicons';
import { useEffect, useSyncExternalStore } from 'react';
import { Pressable, Text, View } from 'react-native';
import { useAuth } from '#/api/AuthProvider';
import { ignoreFailure } from '#/base/inBackground';
import { useLanguage } from '#/i18n';
import { useSecureScreen, useStack } from '#/navigation';
import { BalancedText } from '#/platform/balancedText';
import { ScreenContainer, useLowWindow } from '#/ui/frame';
import { openAddress } from '#/ui/links';
import { PageBody } from '#/ui/parts/PageBody';
import { radius, spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { languageName } from '../languageName';
import { WordToSay } from '../parts/WordToSay';
import { useParams } from '../useParams';
import { getCurrentCheckin } from './client';
import { lastCheckin } from './lastCheckin';

/** Speaks for a caller who has little English: what to read out, three words to say, and the number. */
export function NineNineNineScreen() {
  const styles = useStyles();
  const { theme } = useTheme();
  const { lang, t } = useLanguage();
  const { canGoBack, goBack, navigate } = useStack();
  const isLow = useLowWindow();
  const appeal = [styles.appeal, isLow && styles.lowAppeal];
  const address = useAddress(useParams<'NineNineNine'>()?.address);
  useSecureScreen(true);

  return (
    <ScreenContainer>
      <Pressable
        role="button"
        aria-label={t('nnn.back')}
        onPress={() => (canGoBack() ? goBack() : navigate('Launcher'))}
        style={styles.back}
      >
        <Ionicons aria-hidden name="arrow-back" size={26} color={theme.textPrimary} />
      </Pressable>
      <PageBody
        footer={
          <>
            <Pressable
              role="button"
              onPress={() => openAddress('tel:999')}
              style={({ pressed }) => [styles.call, pressed && styles.pressed]}
            >
              <Ionicons aria-hidden name="call" size={24} color={theme.dangerInk} />
              <Text style={styles.callLabel}>{t('nnn.call_now')}</Text>
            </Pressable>
            <BalancedText style={styles.note}>{t('nnn.call_note')}</BalancedText>
          </>
        }
      >
        <View style={styles.card}>
          <Text style={appeal}>{t('nnn.appeal_danger')}</Text>
          {!!address && <Text style={[appeal, styles.address]}>{address}</Text>}
          <Text style={appeal}>{t('nnn.appeal_send_police')}</Text>
        </View>
        <View>
          <WordToSay word={t('drill.word_police')} hint={t('nnn.say_police')} />
          <WordToSay word={t('drill.word_help')} hint={t('nnn.say_help')} />
          <WordToSay word={languageName(lang)} hint={t('nnn.language_to_ask')} />
        </View>
      </PageBody>
    </ScreenContainer>
  );
}

/** The address to read out: the one given, even if that is empty, else that of the user's own check-in. */
function useAddress(given: string | undefined) {
  const { token } = useAuth();
  const own = useSyncExternalStore(lastCheckin.subscribe, lastCheckin.address);
  const isOwn = given === undefined;
  useEffect(() => {
    if (token && isOwn) getCurrentCheckin(token).catch(ignoreFailure);
  }, [token, isOwn]);
  return given ?? own;
}

const useStyles = themedStyles((theme) => ({
  back: {
    width: 48,
    height: 48,
    marginLeft: -12,
    marginTop: spacing.xs,
    alignItems: 'center',
    justifyContent: 'center',
  },
  // White with dark ink at night, too: the user may hold it out for another person to read.
  card: { gap: spacing.md, padding: spacing.lg, borderRadius: radius.md, backgroundColor: '#ffffff' },
  appeal: { ...typography.h1, lineHeight: 36, fontWeight: '500', color: '#17141c' },
  // The words to say stay in sight below it.
  lowAppeal: { fontSize: typography.h2.fontSize, lineHeight: 30 },
  address: { fontWeight: '800' },
  call: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 12,
    minHeight: 64,
    paddingHorizontal: spacing.md,
    borderRadius: radius.pill,
    backgroundColor: theme.danger,
  },
  pressed: { opacity: 0.8 },
  callLabel: { flexShrink: 1, ...typography.h3, fontWeight: '700', textAlign: 'center', color: theme.dangerInk },
  note: { ...typography.body, lineHeight: 22, textAlign: 'center', color: theme.textSecondary },
}));

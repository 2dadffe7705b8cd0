import { Text, View } from 'react-native';
import { type TextKey, useT } from '#/i18n';
import { useStack } from '#/navigation';
import { themedStyles, typography } from '#/ui/theme';
import { Lead, Panel, PrimaryButton } from '../kit';

const ESCORTS_INTRO_STEPS: readonly { title: TextKey; text: TextKey }[] = [
  { title: 'escortsIntro.step1_title', text: 'escortsIntro.step1_sub' },
  { title: 'escortsIntro.step2_title', text: 'escortsIntro.step2_sub' },
  { title: 'escortsIntro.step3_title', text: 'escortsIntro.step3_sub' },
];

/** What a member without a listing sees. */
export function Introduction() {
  const styles = useStyles();
  const t = useT();
  return (
    <>
      <Text role="heading" style={styles.title}>
        {t('escorts.become_a_verified_provider')}
      </Text>
      <Lead>{t('escorts.list_yourself_on_escorts_you')}</Lead>
      {ESCORTS_INTRO_STEPS.map(({ title, text }, index) => (
        <View key={title} style={styles.step}>
          <View style={styles.number}>
            <Text style={styles.digit}>{index + 1}</Text>
          </View>
          <View style={styles.words}>
            <Text style={styles.stepTitle}>{t(title)}</Text>
            <Text style={styles.stepText}>{t(text)}</Text>
          </View>
        </View>
      ))}
      <Panel>
        <Text style={styles.stepText}>{t('escorts.your_listing_lives_in_escorts')}</Text>
      </Panel>
    </>
  );
}

export function StartButton() {
  const t = useT();
  const { navigate } = useStack();
  return <PrimaryButton label={t('escorts.start_your_listing')} onPress={() => navigate('EscortsApplication')} />;
}

const useStyles = themedStyles((theme) => ({
  title: { ...typography.h2, lineHeight: 30, color: theme.textPrimary },
  step: { flexDirection: 'row', alignItems: 'center', gap: 14 },
  number: {
    width: 34,
    height: 34,
    borderRadius: 17,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1.5,
    borderColor: theme.accent,
  },
  digit: { ...typography.body, lineHeight: 22, fontWeight: '700', color: theme.accent },
  words: { flex: 1, gap: 2 },
  stepTitle: { ...typography.bodyBold, lineHeight: 22, color: theme.textPrimary },
  stepText: { ...typography.body, lineHeight: 22, color: theme.textSecondary },
}));

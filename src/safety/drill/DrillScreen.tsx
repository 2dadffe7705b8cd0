import Ionicons from '@expo/vector-icons/Ionicons';
import { useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { useAuth } from '#/api/AuthProvider';
import { settle } from '#/api/outcome';
import { type TextKey, useT } from '#/i18n';
import { useSecureScreen, useStack } from '#/navigation';
import { useDraft } from '#/ui/drafts';
import { ScreenContainer, ScreenHeader, useLowWindow } from '#/ui/frame';
import { PageBody } from '#/ui/parts/PageBody';
import { SaidText } from '#/ui/reader';
import { spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { completeDrill } from '../circle/client';
import { Scene } from './Scene';

interface Step {
  caption?: TextKey;
  /** Shown in place of a button where doing what the step shows leads on. */
  hint?: TextKey;
}

const STEPS: Step[] = [
  { caption: 'drill.cap_ring' },
  { caption: 'drill.cap_hold', hint: 'drill.do_hint_hold' },
  { caption: 'drill.cap_bar', hint: 'drill.do_hint_hold' },
  { caption: 'drill.cap_alert', hint: 'drill.do_hint_tap' },
  {},
  { caption: 'drill.cap_cant_speak' },
];
const LAST = STEPS.length - 1;

/** A rehearsal that raises nothing. Check-ins open once the user has been through it, or has skipped it. */
export function DrillScreen() {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const { token } = useAuth();
  const { goBack, navigation } = useStack();
  const [step, setStep] = useState(0);
  const [isFinishing, setFinishing] = useState(false);
  const rehearsed = useDraft('safety.rehearsed', false);
  const { caption, hint } = STEPS[step] ?? {};
  const isLast = step === LAST;
  const isLow = useLowWindow();
  useSecureScreen(true);

  const finish = async () => {
    if (isFinishing) return;
    setFinishing(true);
    if (token && (await settle(completeDrill(token))).end === 'done') rehearsed.set(true);
    if (navigation.isFocused()) goBack();
  };
  const next = () => (isLast ? finish() : setStep(step + 1));

  const stepControl = (
    <>
      <View style={styles.dots} aria-hidden>
        {STEPS.map((_, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the steps are fixed.
          <View key={index} style={[styles.dot, index === step && styles.present]} />
        ))}
      </View>
      <View style={styles.control}>
        {hint ? (
          <Text style={styles.hint}>{t(hint)}</Text>
        ) : (
          <Pressable
            role="button"
            aria-label={t(isLast ? 'drill.done' : 'drill.next')}
            disabled={isFinishing}
            onPress={next}
            style={({ pressed }) => [styles.next, (pressed || isFinishing) && styles.dim]}
          >
            <Ionicons aria-hidden name={isLast ? 'checkmark' : 'chevron-forward'} size={30} color={theme.accentInk} />
          </Pressable>
        )}
      </View>
      <Pressable
        role="button"
        disabled={isFinishing}
        onPress={finish}
        style={({ pressed }) => [styles.skip, (pressed || isFinishing) && styles.dim]}
      >
        <Text style={styles.skipLabel}>{t('drill.skip')}</Text>
      </Pressable>
    </>
  );
  return (
    <ScreenContainer>
      <ScreenHeader title={t('drill.title')} onBack={goBack} />
      <PageBody centred footer={<View style={styles.footer}>{stepControl}</View>}>
        <View style={[styles.scene, isLow && styles.lowScene]}>
          <Scene step={step} onDone={next} />
          {caption && <SaidText style={[styles.caption, isLow && styles.lowCaption]}>{t(caption)}</SaidText>}
        </View>
      </PageBody>
    </ScreenContainer>
  );
}

const useStyles = themedStyles((theme) => ({
  scene: { alignSelf: 'stretch', alignItems: 'center', gap: spacing.lg },
  lowScene: { gap: 12 },
  // As high with one line as with two: the drawing stays where it is from step to step.
  caption: { ...typography.h2, minHeight: 60, lineHeight: 30, textAlign: 'center', color: theme.textPrimary },
  lowCaption: { fontSize: typography.h3.fontSize, lineHeight: 26 },
  footer: { alignItems: 'center' },
  dots: { flexDirection: 'row', gap: spacing.sm, marginBottom: spacing.md },
  dot: { width: 8, height: 8, borderRadius: 4, backgroundColor: theme.ringTrack },
  present: { width: 24, backgroundColor: theme.accent },
  // As high with a hint as with the button, so that the dots stay where they are.
  control: { minHeight: 64, justifyContent: 'center' },
  next: {
    width: 64,
    height: 64,
    borderRadius: 32,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: theme.accent,
  },
  hint: { ...typography.body, lineHeight: 22, textAlign: 'center', color: theme.textSecondary },
  skip: { minHeight: 48, minWidth: 96, alignItems: 'center', justifyContent: 'center' },
  skipLabel: { ...typography.bodyBold, color: theme.textSecondary },
  dim: { opacity: 0.5 },
}));

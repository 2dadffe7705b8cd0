import Ionicons from '@expo/vector-icons/Ionicons';
import { useEffect, useState } from 'react';
import { Image, Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { ignoreFailure, inBackground } from '#/base/inBackground';
import { onBackPress } from '#/platform/backButton';
import { kestravaLockup } from '#/ui/brand';
import { AboveKeyboard } from '#/ui/parts/AboveKeyboard';
import { ActionButton } from '#/ui/parts/ActionButton';
import { SaidText } from '#/ui/reader';
import { colors, NightTheme, spacing, typography } from '#/ui/theme';
import { useAppLock } from './AppLockProvider';
import { PinEntry } from './PinEntry';
import { biometryName, firstMode, isFaceCheck, type LockMode } from './rules';

/** Sets up, confirms and uses the app lock: in place of the stack, or over it when the user wants a new PIN. */
export function AppLockScreen() {
  const { isSettled } = useAppLock();
  const insets = useSafeAreaInsets();
  return (
    <NightTheme>
      <AboveKeyboard style={styles.screen}>
        <ScrollView
          showsVerticalScrollIndicator={false}
          keyboardShouldPersistTaps="handled"
          contentContainerStyle={[
            styles.content,
            { paddingTop: insets.top + spacing.xl, paddingBottom: insets.bottom + spacing.lg },
          ]}
        >
          <Image
            source={kestravaLockup()}
            tintColor={colors.textPrimary}
            style={styles.lockup}
            resizeMode="contain"
            alt="Kestrava"
          />
          {isSettled && <LockSteps />}
        </ScrollView>
      </AboveKeyboard>
    </NightTheme>
  );
}

interface Step {
  mode: LockMode;
  error?: string;
  /** What the PIN is confirmed against. */
  firstPin?: string;
}

function LockSteps() {
  const lock = useAppLock();
  const { biometryType, manualPinSetupRequested, cancelManualPinSetup } = lock;
  const [step, setStep] = useState<Step>(() => ({ mode: firstMode(lock) }));
  const biometry = biometryName(biometryType);

  useEffect(
    () =>
      onBackPress(() => {
        if (step.mode === 'setup-confirm') setStep({ mode: 'setup-enter' });
        else if (step.mode === 'setup-enter' && manualPinSetupRequested) cancelManualPinSetup();
        else return false;
        return true;
      }),
    [step.mode, manualPinSetupRequested, cancelManualPinSetup],
  );

  const handleSetupConfirm = (pin: string) => {
    // A PIN that could not be stored is asked for again.
    if (pin === step.firstPin) inBackground(lock.completePinSetup(pin));
    else setStep({ mode: 'setup-enter', error: "PINs didn't match. Start again." });
  };
  const handlePinSubmit = async (pin: string) => {
    // A second wrong PIN is said, too.
    setStep({ mode: 'pin' });
    const isRight = await lock.unlockWithPin(pin);
    setStep({ mode: 'pin', error: isRight ? undefined : 'Incorrect PIN. Try again.' });
  };
  const declinePin = () => lock.declinePinSetup().then(() => setStep({ mode: 'biometric' }), ignoreFailure);

  switch (step.mode) {
    case 'setup-enter':
      return (
        <>
          <Words title="Set a PIN" text="Used to unlock the app if fingerprint or face unlock isn't available." />
          <PinEntry
            title="Set a PIN"
            error={step.error}
            onSubmit={(firstPin) => setStep({ mode: 'setup-confirm', firstPin })}
          />
          {manualPinSetupRequested ? (
            <LockLink label="Cancel" onPress={cancelManualPinSetup} />
          ) : (
            biometryType && <LockLink label={`Use ${biometry} only`} onPress={declinePin} />
          )}
        </>
      );
    case 'setup-confirm':
      return (
        <>
          <Words isNews title="Confirm your PIN" text="Enter it once more." />
          <PinEntry title="Confirm your PIN" onSubmit={handleSetupConfirm} />
        </>
      );
    case 'biometric':
      return <BiometricStep onUsePin={() => setStep({ mode: 'pin' })} />;
    case 'pin':
      return (
        <>
          <Words title="Enter your PIN" />
          <PinEntry title="Enter your PIN" error={step.error} onSubmit={handlePinSubmit} />
          {biometryType && (
            <LockLink label={`Use ${biometry} instead`} onPress={() => setStep({ mode: 'biometric' })} />
          )}
        </>
      );
  }
}

function BiometricStep({ onUsePin }: { onUsePin: () => void }) {
  const { biometryType, hasPin, unlockWithBiometrics } = useAppLock();
  const [attempt, setAttempt] = useState(1);
  const [hasFailed, setFailed] = useState(false);

  useEffect(() => {
    let isCurrent = true;
    void unlockWithBiometrics().then((isOpen) => {
      if (isOpen || !isCurrent) return;
      setFailed(true);
      if (hasPin) onUsePin();
    });
    return () => {
      isCurrent = false;
    };
  }, [attempt]);

  return (
    <>
      <Words title="Unlock Kestrava" text={hasFailed ? 'Try again' : `Confirm with ${biometryName(biometryType)}`} />
      <View style={styles.check}>
        <Ionicons name={isFaceCheck(biometryType) ? 'scan-outline' : 'finger-print'} size={56} color={colors.accent} />
      </View>
      <ActionButton label="Try again" onPress={() => setAttempt(attempt + 1)} style={styles.button} />
      {hasPin && <LockLink label="Use PIN instead" onPress={onUsePin} />}
    </>
  );
}

interface WordsProps {
  title: string;
  text?: string;
  /** It takes the place of another title, while the PIN's field, which is named by it, keeps the focus. */
  isNews?: boolean;
}

function Words({ title, text, isNews = false }: WordsProps) {
  return (
    <View style={styles.words}>
      <SaidText says={isNews && title} style={styles.title} role="heading">
        {title}
      </SaidText>
      {text && <Text style={styles.text}>{text}</Text>}
    </View>
  );
}

function LockLink({ label, onPress }: { label: string; onPress: () => void }) {
  return (
    <Pressable role="button" onPress={onPress} style={({ pressed }) => [styles.link, pressed && styles.pressed]}>
      <Text style={styles.linkLabel}>{label}</Text>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  screen: { backgroundColor: colors.background },
  content: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', paddingHorizontal: spacing.lg },
  lockup: { width: 88, height: 88, marginBottom: spacing.md },
  words: { gap: spacing.sm, maxWidth: 320 },
  title: { ...typography.h2, color: colors.textPrimary, textAlign: 'center' },
  text: { ...typography.body, lineHeight: 22, color: colors.textSecondary, textAlign: 'center' },
  check: { marginVertical: spacing.xl },
  button: { alignSelf: 'stretch', minHeight: 54 },
  link: { minHeight: 48, justifyContent: 'center', paddingHorizontal: spacing.md, marginTop: spacing.sm },
  linkLabel: { ...typography.bodyBold, color: colors.accent, textAlign: 'center' },
  pressed: { opacity: 0.8 },
});

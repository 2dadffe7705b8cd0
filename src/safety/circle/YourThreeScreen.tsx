import Ionicons from '@expo/vector-icons/Ionicons';
import { ScrollView, Text, View } from 'react-native';
import { useT } from '#/i18n';
import { useSecureScreen, useStack } from '#/navigation';
import { BalancedText } from '#/platform/balancedText';
import { useDraft } from '#/ui/drafts';
import { ScreenContainer, ScreenHeader } from '#/ui/frame';
import { AppTextInput } from '#/ui/kit';
import { AboveKeyboard } from '#/ui/parts/AboveKeyboard';
import { ActionButton } from '#/ui/parts/ActionButton';
import { Sliding } from '#/ui/parts/Sliding';
import { SaidText } from '#/ui/reader';
import { spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { OutOfDateNotice } from '../parts/OutOfDateNotice';
import { AskedYou } from './AskedYou';
import { CallNumber } from './CallNumber';
import { openEmergencySettings } from './emergencySettings';
import { Members } from './Members';
import { hasAccepted, isMutual, LARGEST_CIRCLE } from './rules';
import { type CircleState, useCircle } from './useCircle';

const COLUMN_GAP = spacing.lg;

/** The people whom the user's alarm reaches, and everything that makes sure it does. */
export function YourThreeScreen() {
  const styles = useStyles();
  const t = useT();
  const { goBack } = useStack();
  const circle = useCircle();
  const { members, asked, number } = circle;
  const readings = [members, asked, number];
  const isFull = (members.value?.length ?? 0) >= LARGEST_CIRCLE;
  useSecureScreen(true);

  return (
    <ScreenContainer>
      <ScreenHeader title={t('yourThree.title')} onBack={goBack} />
      <AboveKeyboard>
        <ScrollView
          keyboardShouldPersistTaps="handled"
          showsVerticalScrollIndicator={false}
          contentContainerStyle={styles.column}
        >
          <BalancedText style={styles.intro}>
            {t('yourThree.subtitle', { accepted: members.value?.filter(hasAccepted).length ?? '…' })}
          </BalancedText>
          {members.value && readings.some(({ hasFailed }) => hasFailed) && (
            <OutOfDateNotice isLoading={readings.some(({ isLoading }) => isLoading)} onRetry={circle.reload} />
          )}
          <Sliding gap={COLUMN_GAP}>
            {!!asked.value?.length && (
              <View style={styles.section}>
                <SectionLabel>{t('yourThree.asked_you')}</SectionLabel>
                {asked.value.map((entry) => (
                  <AskedYou
                    key={entry.id}
                    entry={entry}
                    isFull={isFull}
                    isMutual={members.value && isMutual(entry, asked.value ?? [], members.value)}
                    {...circle}
                  />
                ))}
              </View>
            )}
          </Sliding>
          <View style={styles.section}>
            <SectionLabel>{t('yourThree.title')}</SectionLabel>
            <Members {...circle} />
          </View>
          {!isFull && <Invite {...circle} />}
          <View style={styles.section}>
            <SectionLabel>{t('yourThree.call_number_label')}</SectionLabel>
            <CallNumber {...circle} />
          </View>
          <PhoneSos />
        </ScrollView>
      </AboveKeyboard>
    </ScreenContainer>
  );
}

function SectionLabel({ children }: { children: string }) {
  const styles = useStyles();
  return (
    <Text role="heading" style={styles.label}>
      {children}
    </Text>
  );
}

function Invite({ invite, isBusy, inviteError }: Pick<CircleState, 'invite' | 'isBusy' | 'inviteError'>) {
  const styles = useStyles();
  const t = useT();
  const { value: handle, set: setHandle, clearSent } = useDraft('safety.invite', '');
  const send = async () => {
    if (await invite(handle.trim())) clearSent(handle);
  };
  return (
    <View style={styles.section}>
      <SectionLabel>{t('yourThree.invite_someone')}</SectionLabel>
      <View style={styles.row}>
        <View style={styles.fill}>
          <AppTextInput
            aria-label={t('yourThree.their_username')}
            placeholder={t('yourThree.their_username')}
            autoCapitalize="none"
            autoCorrect={false}
            maxLength={64}
            value={handle}
            onChangeText={setHandle}
          />
        </View>
        <ActionButton label={t('yourThree.invite')} disabled={isBusy || !handle.trim()} onPress={send} />
      </View>
      {inviteError && <SaidText style={styles.error}>{inviteError}</SaidText>}
    </View>
  );
}

function PhoneSos() {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  return (
    <View style={styles.section}>
      <View style={styles.row}>
        <Ionicons aria-hidden name="power" size={18} color={theme.textSecondary} />
        <SectionLabel>{t('yourThree.sos_label')}</SectionLabel>
      </View>
      <Text style={styles.hint}>{t('yourThree.sos_hint')}</Text>
      <ActionButton
        label={t('yourThree.sos_open_settings')}
        tone="neutral"
        onPress={() => void openEmergencySettings(t)}
      />
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  fill: { flex: 1 },
  column: { gap: COLUMN_GAP, paddingTop: spacing.md, paddingBottom: spacing.xl },
  intro: { ...typography.body, lineHeight: 22, color: theme.textSecondary },
  section: { gap: 12 },
  label: {
    flexShrink: 1,
    ...typography.small,
    lineHeight: 19,
    fontWeight: '700',
    letterSpacing: 0.6,
    textTransform: 'uppercase',
    color: theme.textSecondary,
  },
  row: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  hint: { ...typography.body, lineHeight: 22, color: theme.textSecondary },
  error: { ...typography.body, lineHeight: 22, color: theme.dangerText },
}));

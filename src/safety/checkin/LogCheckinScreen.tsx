import { ScrollView, Text, View } from 'react-native';
import { type TextKey, useT } from '#/i18n';
import { type PlainRoute, useSecureScreen, useStack } from '#/navigation';
import { BalancedText } from '#/platform/balancedText';
import { ScreenContainer, ScreenHeader } from '#/ui/frame';
import { AppTextInput, Card } from '#/ui/kit';
import { AboveKeyboard } from '#/ui/parts/AboveKeyboard';
import { ActionButton } from '#/ui/parts/ActionButton';
import { Chip } from '#/ui/parts/Chip';
import { SaidText } from '#/ui/reader';
import { spacing, themedStyles, typography } from '#/ui/theme';
import { HoldButton } from '../hold/HoldButton';
import { TextLinks } from '../parts/TextLinks';
import { CHECKIN_DURATIONS } from './rules';
import { useStart } from './useStart';

/** Starts a check-in: who, where and for how long. */
export function LogCheckinScreen() {
  const styles = useStyles();
  const t = useT();
  const form = useStart();
  useSecureScreen(true);

  return (
    <ScreenContainer>
      <ScreenHeader title={t('checkin.title')} />
      <AboveKeyboard>
        <ScrollView
          keyboardShouldPersistTaps="handled"
          showsVerticalScrollIndicator={false}
          contentContainerStyle={styles.column}
        >
          <Text style={styles.intro}>{t('checkin.intro')}</Text>
          <AppTextInput
            label={t('checkin.who_label')}
            placeholder={t('checkin.who_placeholder')}
            maxLength={120}
            value={form.who}
            onChangeText={form.setWho}
          />
          <AppTextInput
            label={t('checkin.where_label')}
            placeholder={t('checkin.where_placeholder')}
            maxLength={300}
            multiline
            value={form.where}
            onChangeText={form.setWhere}
            style={styles.tall}
          />
          <Duration form={form} />
          <View style={styles.next}>
            {form.hasFailed && <SaidText style={styles.error}>{t('checkin.start_error')}</SaidText>}
            <Next form={form} />
            <TextLinks
              links={[
                [t('panic.your_three'), 'YourThree'],
                [t('checkin.invitations'), 'CircleInvitation'],
                [t('panic.how_it_works'), 'PanicDrill'],
              ]}
            />
          </View>
        </ScrollView>
      </AboveKeyboard>
    </ScreenContainer>
  );
}

type Form = ReturnType<typeof useStart>;

function Duration({ form }: { form: Form }) {
  const styles = useStyles();
  const t = useT();
  return (
    <View style={styles.duration}>
      <Text style={styles.label}>{t('checkin.duration_label')}</Text>
      <View role="radiogroup" aria-label={t('checkin.duration_label')} style={styles.chips}>
        {CHECKIN_DURATIONS.map((minutes) => (
          <Chip
            key={minutes}
            role="radio"
            style={styles.length}
            label={t('checkin.mins', { m: minutes })}
            isChosen={form.preset === minutes}
            onPress={() => form.choosePreset(minutes)}
          />
        ))}
        <Chip
          role="radio"
          style={styles.length}
          label={t('checkin.custom')}
          isChosen={form.preset === null}
          onPress={form.chooseCustom}
        />
      </View>
      {form.preset === null && (
        <View style={styles.custom}>
          <View style={styles.minutes}>
            <AppTextInput
              aria-label={t('checkin.minutes_placeholder')}
              placeholder={t('checkin.minutes_placeholder')}
              keyboardType="number-pad"
              maxLength={3}
              autoFocus={form.customText === ''}
              value={form.customText}
              onChangeText={form.typeCustom}
              style={styles.minutesText}
            />
          </View>
          <Text style={styles.hint}>{t('checkin.minutes_hint')}</Text>
        </View>
      )}
    </View>
  );
}

/** The one thing to do next: start, or what has to come before that. */
function Next({ form }: { form: Form }) {
  const styles = useStyles();
  const t = useT();
  const { navigate } = useStack();
  const { obstacle, reachable, minutes } = form;
  const leadTo = (text: TextKey, button: TextKey, route: PlainRoute) => (
    <Obstacle text={t(text)} button={t(button)} onPress={() => navigate(route)} />
  );

  if (obstacle === 'drill') return leadTo('checkin.drill_gate', 'panic.how_it_works', 'PanicDrill');
  if (obstacle === 'nobodyReachable') return leadTo('checkin.no_responders', 'panic.your_three', 'YourThree');
  if (obstacle === 'circleUnknown') {
    return (
      <Obstacle
        text={t('checkin.circle_error')}
        button={t('panic.try_again')}
        onPress={form.reloadCircle}
        isBusy={form.isCheckingCircle}
      />
    );
  }
  return (
    <>
      <BalancedText style={styles.count}>
        {reachable === 1 && t('checkin.alert_count_one')}
        {!!reachable && reachable > 1 && t('checkin.alert_count_other', { reachable })}
      </BalancedText>
      <HoldButton
        label={t('checkin.hold_to_start', { minutes })}
        onHold={form.begin}
        disabled={form.isStarting || obstacle !== null}
      />
      <Text style={styles.holdHint}>{t('panic.hold_two_seconds')}</Text>
    </>
  );
}

interface ObstacleProps {
  text: string;
  button: string;
  onPress: () => void;
  isBusy?: boolean;
}

function Obstacle({ text, button, onPress, isBusy = false }: ObstacleProps) {
  const styles = useStyles();
  return (
    <Card style={styles.obstacle}>
      <Text style={styles.obstacleText}>{text}</Text>
      <ActionButton label={button} onPress={onPress} busy={isBusy} />
    </Card>
  );
}

const useStyles = themedStyles((theme) => ({
  column: { flexGrow: 1, gap: spacing.md, paddingVertical: spacing.md },
  intro: { ...typography.body, lineHeight: 22, color: theme.textSecondary },
  tall: { minHeight: 76, paddingTop: 12, paddingBottom: 12, textAlignVertical: 'top' },
  duration: { gap: spacing.sm },
  label: { ...typography.bodyBold, color: theme.textSecondary },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm },
  length: { flexGrow: 1, paddingHorizontal: spacing.sm },
  custom: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 12 },
  minutes: { flexGrow: 1, flexBasis: 104, minWidth: 0 },
  minutesText: {
    paddingHorizontal: 12,
    ...typography.h3,
    fontWeight: '400',
    fontVariant: ['tabular-nums'],
    textAlign: 'center',
  },
  hint: { flexGrow: 2, flexBasis: 130, ...typography.body, lineHeight: 22, color: theme.textSecondary },
  next: { gap: spacing.sm, marginTop: 'auto', paddingTop: spacing.sm },
  error: { ...typography.body, lineHeight: 22, color: theme.dangerText },
  count: { minHeight: 21, ...typography.body, lineHeight: 22, textAlign: 'center', color: theme.textSecondary },
  holdHint: { ...typography.small, lineHeight: 19, textAlign: 'center', color: theme.textSecondary },
  obstacle: { gap: spacing.md },
  obstacleText: { ...typography.body, lineHeight: 22, color: theme.textPrimary },
}));

import Ionicons from '@expo/vector-icons/Ionicons';
import { useEffect } from 'react';
import { ActivityIndicator, Pressable, ScrollView, Text, View } from 'react-native';
import { useSecureScreen, useStack } from '#/app';
import { useT } from '#/i18n';
import type { PushData } from '#/platform/push.types';
import { ScreenContainer, ScreenHeader } from '#/ui/frame';
import { radius, spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { HoldButton } from '../hold/HoldButton';
import { TextLinks } from '../TextLinks';
import { Unsure } from '../Unsure';
import { useLeave } from '../useLeave';
import { useLiveUpdates } from '../useLiveUpdates';
import { AddTime } from './AddTime';
import { CountdownRing } from './CountdownRing';
import { useCheckin } from './useCheckin';
import { useExpiry } from './useExpiry';

/** When a check-in runs out, its alarm goes out, and the owner hears of that. */
const isAlarmUpdate = ({ type }: PushData) => type === 'alarm_update';

/** The running check-in, or the one that has just run out. */
export function ArmedScreen() {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const { navigate } = useStack();
  const { giveWayTo } = useLeave();
  const { checkin, hasFailed, isLoading, reload, isBusy, failed, addTime, sayIAmSafe } = useCheckin();
  const isExpired = checkin?.state === 'expired';
  useSecureScreen(true);
  useLiveUpdates(reload, isAlarmUpdate);
  useExpiry(checkin, reload);

  const isNone = checkin === null && !hasFailed;
  useEffect(() => {
    if (isNone) giveWayTo('CheckinLog');
  }, [isNone]);

  if (isNone || (!checkin && !hasFailed)) {
    return (
      <ScreenContainer style={styles.waiting}>
        <ActivityIndicator size="large" color={theme.accent} />
      </ScreenContainer>
    );
  }
  return (
    <ScreenContainer>
      <ScreenHeader title={t(isExpired ? 'armed.title_expired' : 'armed.title_running')} />
      <ScrollView contentContainerStyle={styles.column}>
        {hasFailed && <Unsure isLoading={isLoading} onRetry={reload} />}
        {checkin && (
          <>
            <View style={styles.words}>
              {!!checkin.client_label && <Text style={styles.who}>{checkin.client_label}</Text>}
              {!!checkin.address && <Text style={styles.where}>{checkin.address}</Text>}
            </View>
            <CountdownRing key={checkin.now} dueAt={checkin.due_at} serverNow={checkin.now} />
          </>
        )}
        {isExpired && <Text style={styles.grace}>{t('armed.grace_note')}</Text>}
        <AddTime disabled={isBusy} onAdd={addTime} />
        <TextLinks
          links={[
            [t('panic.your_three'), 'YourThree'],
            [t('armed.card_999'), 'NineNineNine'],
          ]}
        />
      </ScrollView>
      <View style={styles.footer}>
        {failed && (
          <Text role="alert" style={styles.error}>
            {t(failed === 'safe' ? 'armed.safe_error' : 'armed.add_time_error')}
          </Text>
        )}
        <HoldButton
          label={t('armed.hold_safe')}
          holdingLabel={t('panic.keep_holding')}
          tone="safe"
          onHold={sayIAmSafe}
          disabled={isBusy}
        />
        <Text style={styles.hint}>{t('armed.hold_safe_hint')}</Text>
        <Pressable
          role="button"
          onPress={() => navigate('AlarmPress', checkin ? { sessionId: checkin.id } : undefined)}
          style={({ pressed }) => [styles.raise, pressed && styles.pressed]}
        >
          <Ionicons name="warning" size={20} color={theme.danger} />
          <Text style={styles.raiseLabel}>{t('armed.raise_now')}</Text>
        </Pressable>
      </View>
    </ScreenContainer>
  );
}

const useStyles = themedStyles((theme) => ({
  waiting: { alignItems: 'center', justifyContent: 'center' },
  column: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', gap: spacing.md, paddingVertical: spacing.md },
  words: { gap: spacing.xs },
  who: { ...typography.h2, textAlign: 'center', color: theme.textPrimary },
  where: { fontSize: 16, lineHeight: 23, textAlign: 'center', color: theme.textSecondary },
  grace: { fontSize: 15, lineHeight: 22, textAlign: 'center', color: theme.warn },
  footer: { gap: spacing.sm, paddingTop: spacing.sm, paddingBottom: spacing.lg },
  error: { fontSize: 15, lineHeight: 21, textAlign: 'center', color: theme.danger },
  hint: { fontSize: 13, lineHeight: 18, textAlign: 'center', color: theme.textMuted },
  raise: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 10,
    minHeight: 52,
    marginTop: spacing.sm,
    paddingHorizontal: spacing.md,
    borderRadius: radius.pill,
    borderWidth: 1.5,
    borderColor: theme.danger,
  },
  pressed: { opacity: 0.6 },
  raiseLabel: { fontSize: 16, fontWeight: '700', textAlign: 'center', flexShrink: 1, color: theme.danger },
}));

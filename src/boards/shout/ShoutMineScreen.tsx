import { useState } from 'react';
import { Text, View } from 'react-native';
import { useAuth } from '#/api/AuthProvider';
import { useT } from '#/i18n';
import { useSecureScreen, useStack } from '#/navigation';
import { ScreenContainer, ScreenHeader } from '#/ui/frame';
import { ErrorBanner } from '#/ui/kit/ErrorBanner';
import { useChange, useLoaded, useReturnToApp } from '#/ui/loading';
import { ActionButton } from '#/ui/parts/ActionButton';
import { EmptyState } from '#/ui/parts/EmptyState';
import { LongList } from '#/ui/parts/LongList';
import { NotLoaded } from '#/ui/parts/NotLoaded';
import { PullToRefresh } from '#/ui/parts/PullToRefresh';
import { RetryBox } from '#/ui/parts/RetryBox';
import { TextLink } from '#/ui/parts/TextLink';
import { radius, spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { getMyShouts, type MyShout, takeDownMyShout } from './client';
import { TypeTag } from './TypeTag';

/** The member's own shouts with their state. */
export function ShoutMineScreen() {
  const styles = useStyles();
  const { navigate, goBack } = useStack();
  const t = useT();
  const { value: shouts, error, isLoading, reload } = useLoaded(getMyShouts);
  useSecureScreen(true);
  // Over night one may have been read, or its time has run out.
  useReturnToApp(reload);

  const compose = (
    <ActionButton
      icon="add"
      label={t('shoutMine.put_up_a_shout_2')}
      style={styles.compose}
      onPress={() => navigate('ShoutCompose')}
    />
  );
  const failure = error && t('shoutMine.could_not_load_your_shouts');
  return (
    <ScreenContainer style={{ paddingHorizontal: 0 }}>
      <ScreenHeader title={t('shoutMine.your_shouts')} onBack={goBack} />
      <LongList
        items={shouts ?? []}
        renderItem={(item) => <MyShoutCard shout={item} onTakenDown={reload} />}
        refreshControl={<PullToRefresh reload={reload} />}
        contentContainerStyle={styles.list}
        ListHeaderComponent={
          <View style={styles.head}>
            <RetryBox message={shouts?.length ? failure : null} onRetry={reload} busy={isLoading} />
            {!!shouts?.length && compose}
          </View>
        }
        ListEmptyComponent={
          shouts && !failure ? (
            <EmptyState
              icon="megaphone-outline"
              title={t('shoutMine.you_have_not_shouted_yet')}
              text={t('shoutMine.when_you_put_one_up')}
            >
              {compose}
            </EmptyState>
          ) : (
            // Its words say how to try again.
            <NotLoaded error={failure} />
          )
        }
      />
    </ScreenContainer>
  );
}

interface CardProps {
  shout: MyShout;
  onTakenDown(): Promise<void>;
}

function MyShoutCard({ shout, onTakenDown }: CardProps) {
  const styles = useStyles();
  const { theme } = useTheme();
  const { navigate } = useStack();
  const { token } = useAuth();
  const t = useT();
  const { isBusy, make } = useChange();
  const [hasFailed, setFailed] = useState(false);
  // The list may still name it as live for a moment.
  const [isDown, setDown] = useState(false);
  const { id, typeLabel, state, displayState, headline, area, timeLeft, rejectionReason } = shout;
  const canTakeDown = shout.canTakeDown && !isDown;
  const pill = {
    live: { color: theme.success, backgroundColor: theme.successBg },
    waiting: { color: theme.soon, backgroundColor: theme.warningBg },
  }[state] ?? { color: theme.textSecondary, backgroundColor: theme.background };

  async function takeDown() {
    setFailed(false);
    const outcome = await make(takeDownMyShout(token, id));
    if (outcome?.end === 'done') setDown(true);
    await onTakenDown();
    setFailed(outcome !== undefined && outcome.end !== 'done');
  }

  return (
    <View style={styles.card}>
      <View style={styles.top}>
        <TypeTag quiet>{typeLabel}</TypeTag>
        <Text style={[styles.state, pill]}>{displayState}</Text>
      </View>
      <Text style={styles.headline}>{headline}</Text>
      {!!area && <Text style={styles.fact}>{area}</Text>}
      {!!timeLeft && <Text style={styles.fact}>{timeLeft}</Text>}
      {!!rejectionReason && (
        <View style={styles.rejection}>
          <Text style={styles.reason}>{t('shoutMine.why_rejected', { reason: rejectionReason })}</Text>
          <TextLink
            align="flex-start"
            label={t('shoutMine.edit_and_send_again')}
            onPress={() => navigate('ShoutCompose', { editId: id })}
          />
        </View>
      )}
      {hasFailed && canTakeDown && (
        <View style={styles.failure}>
          <ErrorBanner message={t('shoutMine.could_not_take_that_down')} />
        </View>
      )}
      {canTakeDown && (
        <ActionButton
          outlined
          tone="neutral"
          icon="close"
          label={t('shoutMine.take_it_down')}
          busy={isBusy}
          onPress={takeDown}
          style={styles.takeDown}
        />
      )}
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  list: { flexGrow: 1, paddingHorizontal: spacing.lg, paddingVertical: spacing.md },
  head: { gap: 12 },
  compose: { alignSelf: 'stretch', marginBottom: spacing.md },
  card: {
    gap: spacing.xs,
    marginBottom: 12,
    padding: spacing.md,
    borderWidth: 1,
    borderColor: theme.border,
    borderRadius: radius.md,
    backgroundColor: theme.surface,
  },
  top: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  state: {
    flexShrink: 1,
    paddingHorizontal: 10,
    paddingVertical: 4,
    ...typography.small,
    lineHeight: 19,
    fontWeight: '600',
    borderRadius: 13,
    overflow: 'hidden',
  },
  headline: { ...typography.button, lineHeight: 23, color: theme.textPrimary },
  fact: { ...typography.body, lineHeight: 22, color: theme.textSecondary },
  rejection: {
    marginTop: spacing.sm,
    // The link at its end brings free room of its own.
    marginBottom: -spacing.sm,
    paddingTop: spacing.sm,
    borderTopWidth: 1,
    borderColor: theme.border,
  },
  reason: { ...typography.body, lineHeight: 22, color: theme.textPrimary },
  failure: { marginTop: spacing.sm },
  takeDown: { marginTop: spacing.sm },
}));

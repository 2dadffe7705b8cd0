import { useEffect, useRef } from 'react';
import { Text, useWindowDimensions, View } from 'react-native';
import { useT } from '#/i18n';
import { useSecureScreen, useStack } from '#/navigation';
import { ScreenContainer, ScreenHeader } from '#/ui/frame';
import { ActionButton } from '#/ui/parts/ActionButton';
import { PageBody } from '#/ui/parts/PageBody';
import { Waiting } from '#/ui/parts/Waiting';
import { SaidText } from '#/ui/reader';
import { spacing, themedStyles, typography } from '#/ui/theme';
import { BarBand } from '../parts/BarBand';
import { OutOfDateNotice } from '../parts/OutOfDateNotice';
import { TextLinks } from '../parts/TextLinks';
import { useLeave } from '../useLeave';
import { useLiveUpdates } from '../useLiveUpdates';
import { useRoom } from '../useRoom';
import { useWayOut } from '../useWayOut';
import { CheckinRing } from './CheckinRing';
import { LOWEST_WINDOW, StillSafe } from './StillSafe';
import { useCheckin } from './useCheckin';
import { useExpiry } from './useExpiry';

/**
 * In a lower window the links scroll with the page, since the time that is left needs the room; and there is no empty ring:
 * the title says that the time is up, and what can still be done needs the room.
 */
const ROOMY = 700;

/** The running check-in, or the one that has just run out. */
export function ArmedScreen() {
  const styles = useStyles();
  const t = useT();
  const { leaveForHome, giveWayTo } = useLeave();
  const { navigate } = useStack();
  const own = useCheckin();
  const { checkin, hasFailed, isLoading, reload } = own;
  const isExpired = checkin?.state === 'expired';
  const isRoomy = useRoom() >= ROOMY;
  const { height, fontScale } = useWindowDimensions();
  // `PageBody` then scrolls the buttons, too, and the way to an alarm has to be in sight before that.
  const isLowest = height / fontScale < LOWEST_WINDOW;
  useSecureScreen(true);
  // When a check-in runs out, its alarm goes out, and the owner hears of that.
  useLiveUpdates(reload, ({ type }) => type === 'alarm_update');
  useExpiry(checkin, reload);

  const isNone = checkin === null && !hasFailed;
  const hadCheckin = useRef(false);
  useEffect(() => {
    if (checkin) hadCheckin.current = true;
  }, [checkin]);
  // One that has ended meanwhile, on the nudge's page for example, is no reason to start another.
  useWayOut(isNone, () => (hadCheckin.current ? leaveForHome() : giveWayTo('CheckinLog')));

  if (!own.isHeld && (isNone || (!checkin && !hasFailed))) {
    return (
      <ScreenContainer>
        <Waiting />
      </ScreenContainer>
    );
  }
  const links = (
    <TextLinks
      links={[
        [t('panic.your_three'), 'YourThree'],
        [t('armed.card_999'), 'NineNineNine'],
      ]}
    />
  );
  const raise = (
    <ActionButton
      outlined
      tone="danger"
      icon="warning"
      label={t('armed.raise_now')}
      onPress={() => navigate('AlarmPress', checkin ? { sessionId: checkin.id } : undefined)}
    />
  );
  return (
    <ScreenContainer>
      <ScreenHeader title={t(isExpired ? 'armed.title_expired' : 'armed.title_running')} />
      <PageBody
        centred
        lowest={LOWEST_WINDOW}
        footer={
          <>
            {isLowest && raise}
            <StillSafe
              {...own}
              errors={{ addTime: 'armed.add_time_error', safe: 'armed.safe_error' }}
              hint="armed.hold_safe_hint"
            />
            {!isLowest && raise}
            {(isLowest || isRoomy) && links}
          </>
        }
      >
        {hasFailed && own.failed !== 'safe' && (
          <OutOfDateNotice isKnown={!!checkin} isLoading={isLoading} onRetry={reload} />
        )}
        {checkin && (
          <>
            <View style={styles.words}>
              {!!checkin.client_label && <Text style={styles.who}>{checkin.client_label}</Text>}
              {!!checkin.address && <Text style={styles.where}>{checkin.address}</Text>}
            </View>
            {!(isExpired && !isRoomy) && <CheckinRing checkin={checkin} />}
          </>
        )}
        {isExpired && <SaidText style={styles.grace}>{t('armed.grace_note')}</SaidText>}
        {!isLowest && !isRoomy && links}
      </PageBody>
      <BarBand />
    </ScreenContainer>
  );
}

const useStyles = themedStyles((theme) => ({
  words: { gap: spacing.xs },
  who: { ...typography.h2, textAlign: 'center', color: theme.textPrimary },
  where: { ...typography.body, lineHeight: 22, textAlign: 'center', color: theme.textSecondary },
  grace: { ...typography.body, lineHeight: 22, textAlign: 'center', color: theme.warn },
}));

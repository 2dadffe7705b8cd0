import { useEffect, useEffectEvent } from 'react';
import { Text } from 'react-native';
import { useAuth } from '#/api/AuthProvider';
import { useT } from '#/i18n';
import { openEmergencyCard, openRoute, useSecureScreen, useStack } from '#/navigation';
import { onAppActive } from '#/platform/appState';
import { themedStyles } from '#/ui/theme';
import { useParams } from '../useParams';
import { RaisePage } from './RaisePage';
import { useCountdown } from './useCountdown';
import { useRaise } from './useRaise';

/** How the cross and the phone's back button take a page away. */
const LEAVING = ['GO_BACK', 'POP'];

/** Raises the alarm after three seconds unless the user leaves before that. */
export function CountdownScreen() {
  const { sessionId } = useParams<'AlarmCountdown'>() ?? {};
  const styles = useStyles();
  const t = useT();
  const { token } = useAuth();
  const { navigation, replace } = useStack();
  const { isRaising, start } = useRaise(sessionId);
  const count = useCountdown(3);
  const isOver = count === 0 || isRaising;
  useSecureScreen(true);

  // Nobody is signed in whose circle could be told: the emergency number is what is left.
  const hasSession = !!token;
  useEffect(() => {
    if (hasSession) return;
    replace('NineNineNine');
    // The end of a session brings up a gate.
    openEmergencyCard(true);
  }, [hasSession]);

  useEffect(() => {
    if (isOver) void start();
  }, [isOver]);

  // A phone that is put away stops the count, and nobody is left to tap the cross.
  const raiseNow = useEffectEvent(() => void start());
  useEffect(() => onAppActive((isActive) => !isActive && raiseNow()), []);

  // A gate or a push takes the page away without asking, unlike the user who leaves it: the countdown then starts anew.
  const askAgain = useEffectEvent(() => {
    if (!isOver && hasSession) openRoute('AlarmCountdown', { sessionId });
  });
  useEffect(() => {
    let isLeft = false;
    const stop = navigation.addListener('beforeRemove', ({ data }) => {
      isLeft = LEAVING.includes(data.action.type);
    });
    return () => {
      stop();
      if (!isLeft) askAgain();
    };
  }, [navigation]);

  return (
    <RaisePage closeLabel={t('countdown.cancel')} hint={t('countdown.hint')} sub={isOver ? '' : t('countdown.sub')}>
      <Text aria-live="assertive" allowFontScaling={false} style={styles.count}>
        {isOver ? 0 : count}
      </Text>
    </RaisePage>
  );
}

const useStyles = themedStyles((theme) => ({
  count: { fontSize: 112, fontWeight: '700', fontVariant: ['tabular-nums'], color: theme.dangerInk },
}));

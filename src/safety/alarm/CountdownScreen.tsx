import { useEffect, useEffectEvent } from 'react';
import { Text } from 'react-native';
import { useAuth } from '#/api/AuthProvider';
import { openRoute, useSecureScreen, useStack } from '#/app';
import { useT } from '#/i18n';
import { themedStyles } from '#/ui/theme';
import { useParams } from '../useParams';
import { RaisePage } from './RaisePage';
import { useCountdown } from './useCountdown';
import { useRaise } from './useRaise';

/** Raises the alarm after three seconds unless the user leaves before that. */
export function CountdownScreen() {
  const { sessionId } = useParams<'AlarmCountdown'>() ?? {};
  const styles = useStyles();
  const t = useT();
  const { token } = useAuth();
  const { navigation, replace } = useStack();
  const { start } = useRaise(sessionId);
  const count = useCountdown(3);
  const isOver = count === 0;
  useSecureScreen(true);

  // Nobody is signed in whose circle could be told: the emergency number is what is left.
  const hasSession = !!token;
  useEffect(() => {
    if (!hasSession) replace('NineNineNine');
  }, [hasSession]);

  useEffect(() => {
    if (isOver) void start();
  }, [isOver]);

  // A gate tears the page down without asking it, unlike the user who leaves it: the countdown then starts anew.
  const askAgain = useEffectEvent(() => {
    if (!isOver && hasSession) openRoute('AlarmCountdown', { sessionId });
  });
  useEffect(() => {
    let isLeft = false;
    const stop = navigation.addListener('beforeRemove', () => {
      isLeft = true;
    });
    return () => {
      stop();
      if (!isLeft) askAgain();
    };
  }, [navigation]);

  return (
    <RaisePage closeLabel={t('countdown.cancel')} hint={t('countdown.hint')} sub={isOver ? '' : t('countdown.sub')}>
      <Text aria-live="assertive" allowFontScaling={false} style={styles.count}>
        {count}
      </Text>
    </RaisePage>
  );
}

const useStyles = themedStyles((theme) => ({
  count: { fontSize: 112, fontWeight: '700', fontVariant: ['tabular-nums'], color: theme.dangerInk },
}));

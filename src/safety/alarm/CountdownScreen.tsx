import { useEffect, useEffectEvent, useRef } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { useT } from '#/i18n';
import { holds, useSecureScreen } from '#/navigation';
import { onAppActive } from '#/platform/appState';
import { SaidText } from '#/ui/reader';
import { themedStyles, useTheme } from '#/ui/theme';
import { Ring } from '../hold/Ring';
import { useParams } from '../useParams';
import { RaisePage, RaiseSign } from './RaisePage';
import { useCountdown } from './useCountdown';
import { useRaise } from './useRaise';

const FROM = 3;

/** Raises the alarm after three seconds unless the user leaves before that. */
export function CountdownScreen() {
  const { sessionId } = useParams<'AlarmCountdown'>() ?? {};
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const hasSession = useAuth().token !== null;
  const { isRaising, start } = useRaise(sessionId);
  const count = useCountdown(FROM);
  const isOver = count === 0 || isRaising;
  useSecureScreen(true);

  // Nothing may cover the cross, nor lie on top of what comes of the raise.
  const letPagesOpen = useRef(() => {});
  useEffect(() => {
    letPagesOpen.current = holds.keepPagesBack();
    return letPagesOpen.current;
  }, []);
  const raise = useEffectEvent(async () => {
    await start();
    letPagesOpen.current();
  });

  // Without a session there is no circle to tell, and no reason to wait: the raise leads to the emergency number.
  const isDue = isOver || !hasSession;
  useEffect(() => {
    if (isDue) void raise();
  }, [isDue]);

  // A phone that is put away stops the count, and the user no longer sees the cross.
  useEffect(() => onAppActive((isActive) => void (isActive || raise())), []);

  return (
    <RaisePage closeLabel={t('countdown.cancel')}>
      <RaiseSign hint={t('countdown.hint')} sub={isOver ? '' : t('countdown.sub')}>
        <Ring color={theme.dangerInk}>
          <SaidText
            says={!isOver && (count === FROM ? `${t('countdown.hint')}: ${count}` : `${count}`)}
            allowFontScaling={false}
            style={styles.count}
          >
            {`${isOver ? 0 : count}`}
          </SaidText>
        </Ring>
      </RaiseSign>
    </RaisePage>
  );
}

const useStyles = themedStyles((theme) => ({
  count: { fontSize: 112, fontWeight: '700', fontVariant: ['tabular-nums'], color: theme.dangerInk },
}));

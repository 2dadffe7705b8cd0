import Ionicons from '@expo/vector-icons/Ionicons';
import { useState } from 'react';
import { Animated, StyleSheet } from 'react-native';
import { useT } from '#/i18n';
import { useSecureScreen } from '#/navigation';
import { useTheme } from '#/ui/theme';
import { HoldButton } from '../hold/HoldButton';
import { useParams } from '../useParams';
import { RaisePage } from './RaisePage';
import { useRaise } from './useRaise';

/** Raises the alarm on a hold of two seconds, tied to the check-in that it was opened from. */
export function PressScreen() {
  const { sessionId } = useParams<'AlarmPress'>() ?? {};
  const t = useT();
  const { theme } = useTheme();
  const { isRaising, start } = useRaise(sessionId);
  const [progress] = useState(() => new Animated.Value(0));
  useSecureScreen(true);

  return (
    <RaisePage
      closeLabel={t('press.cancel')}
      hint={isRaising ? t('countdown.hint') : t('press.hint')}
      footer={
        <HoldButton
          label={t('press.hold')}
          holdingLabel={t('panic.keep_holding')}
          tone="onDanger"
          onHold={start}
          disabled={isRaising}
          progress={progress}
        />
      }
    >
      <Animated.View style={[styles.fill, { transform: [{ scale: progress }] }]} />
      <Ionicons aria-hidden name="hand-left" size={96} color={theme.dangerInk} />
    </RaisePage>
  );
}

const styles = StyleSheet.create({
  /** Grows with the hold, in sight of whoever covers the button with a thumb. */
  fill: { ...StyleSheet.absoluteFill, borderRadius: 999, backgroundColor: 'rgba(0,0,0,0.32)' },
});

import { useState } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import { useT } from '#/i18n';
import { useSecureScreen } from '#/navigation';
import { spacing, useTheme } from '#/ui/theme';
import { HoldArea } from '../hold/HoldArea';
import { HoldFace } from '../hold/HoldButton';
import { HandRing } from '../hold/Ring';
import { BarBand } from '../parts/BarBand';
import { useParams } from '../useParams';
import { RaisePage, RaiseSign } from './RaisePage';
import { useRaise } from './useRaise';

/** Raises the alarm on a hold of two seconds anywhere on the page, tied to the check-in that it was opened from. */
export function PressScreen() {
  const { sessionId } = useParams<'AlarmPress'>() ?? {};
  const t = useT();
  const { theme } = useTheme();
  const { isRaising, start } = useRaise(sessionId);
  const [progress] = useState(() => new Animated.Value(0));
  useSecureScreen(true);

  return (
    <RaisePage closeLabel={t('press.cancel')}>
      <HoldArea onHold={start} disabled={isRaising} takesFocus progress={progress} style={styles.fill}>
        {(isHolding, isByClick) => (
          <>
            <RaiseSign
              hint={t(isRaising || isByClick ? 'countdown.hint' : 'press.hint')}
              isNews={isRaising || isByClick}
            >
              <HandRing progress={progress} color={theme.dangerInk} ground="rgba(0,0,0,0.32)" />
            </RaiseSign>
            <View style={[styles.foot, isRaising && styles.off]}>
              <BarBand>
                <HoldFace
                  label={isHolding && !isByClick ? t('panic.keep_holding') : t('press.hold')}
                  tone="onDanger"
                  progress={progress}
                />
              </BarBand>
            </View>
          </>
        )}
      </HoldArea>
    </RaisePage>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  foot: { paddingHorizontal: spacing.lg },
  off: { opacity: 0.4 },
});

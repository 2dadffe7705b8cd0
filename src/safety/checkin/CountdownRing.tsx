import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import Svg, { Circle } from 'react-native-svg';
import { useT } from '#/i18n';
import { themedStyles, typography, useTheme } from '#/ui/theme';
import { figureOf, urgencyOf } from './rules';
import { useTimeLeft } from './useTimeLeft';

interface Props {
  dueAt: string;
  /** The back end's clock when it sent `dueAt`. */
  serverNow: string;
  /** How high the ring may be. */
  size?: number;
}

/** The figure is never smaller, and grows with the phone's letters. */
const LEAST_FIGURE = 28;
/** The width of a figure's character, as a part of its height. */
const CHARACTER = 0.55;
/** A smaller ring has a thinner stroke, and no words in it. */
const SMALL = 120;

/** The room that the figure needs without its ring. */
export const leastRoom = (fontScale: number) => Math.ceil(1.25 * LEAST_FIGURE * fontScale);

/**
 * The time left of a check-in: a ring that empties back to twelve o'clock, around the minutes and seconds. Where there is
 * no room for both, the ring goes.
 */
export function CountdownRing({ dueAt, serverNow, size = 208 }: Props) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const { left, share } = useTimeLeft(dueAt, serverNow);
  const color = theme[urgencyOf(left)];
  const figure = figureOf(left);
  const { fontScale } = useWindowDimensions();
  const stroke = size < SMALL ? 5 : 10;
  const fontSize = Math.max(LEAST_FIGURE * fontScale, size * (figure.length > 5 ? 0.2 : 0.26));
  const hasRoomForWords = size >= SMALL && 1.2 * fontSize + 20 * fontScale < 0.6 * size;
  const words = (
    <Text allowFontScaling={false} style={[styles.figure, { color, fontSize }]}>
      {figure}
    </Text>
  );
  const timer = { accessible: true, role: 'timer', 'aria-label': `${figure} ${t('countdownRing.left')}` } as const;
  if (CHARACTER * fontSize * figure.length > size - 3 * stroke) return <View {...timer}>{words}</View>;

  const radius = (size - stroke) / 2;
  const length = 2 * Math.PI * radius;
  const circle = { cx: size / 2, cy: size / 2, r: radius, fill: 'none', strokeWidth: stroke };
  return (
    <View {...timer} style={{ width: size, height: size }}>
      <Svg width={size} height={size}>
        <Circle {...circle} stroke={theme.ringTrack} />
        {left > 0 && (
          <Circle
            {...circle}
            stroke={color}
            strokeLinecap="round"
            strokeDasharray={length}
            strokeDashoffset={length * (1 - share)}
            transform={`rotate(-90 ${size / 2} ${size / 2})`}
          />
        )}
      </Svg>
      <View style={styles.middle}>
        {words}
        {hasRoomForWords && <Text style={styles.caption}>{t('countdownRing.left')}</Text>}
      </View>
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  middle: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center', pointerEvents: 'none' },
  figure: { fontWeight: '700', fontVariant: ['tabular-nums'] },
  caption: { ...typography.body, color: theme.textMuted },
}));

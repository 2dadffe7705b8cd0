import { Animated, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import Svg, { Circle, Path } from 'react-native-svg';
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

  return (
    <View {...timer} style={{ width: size, height: size }}>
      <Svg width={size} height={size}>
        <Circle
          cx={size / 2}
          cy={size / 2}
          r={(size - stroke) / 2}
          fill="none"
          stroke={theme.ringTrack}
          strokeWidth={stroke}
        />
      </Svg>
      {left > 0 && <Arc share={share} size={size} stroke={stroke} color={color} />}
      <View style={styles.middle}>
        {words}
        {hasRoomForWords && <Text style={styles.caption}>{t('countdownRing.left')}</Text>}
      </View>
    </View>
  );
}

interface ArcProps {
  share: Animated.Value;
  size: number;
  stroke: number;
  color: string;
}

/**
 * The part of the ring that is left. Redrawing it for each frame would cost more than a slow phone has; here nothing is
 * redrawn, two half rings only turn behind the half of the circle that each may show, and a round end goes with them.
 */
function Arc({ share, size, stroke, color }: ArcProps) {
  const turn = (inputRange: number[], outputRange: string[]) => ({
    transform: [{ rotate: share.interpolate({ inputRange, outputRange }) }],
  });
  const cap = <Circle cx={size / 2} cy={stroke / 2} r={stroke / 2} fill={color} />;
  const half = { size, stroke, color };
  return (
    <>
      <Half {...half} isRight turn={turn([0, 0.5, 1], ['-180deg', '0deg', '0deg'])} />
      <Half {...half} turn={turn([0, 0.5, 1], ['-180deg', '-180deg', '0deg'])} />
      <View style={styles.layer}>
        <Svg width={size} height={size}>
          {cap}
        </Svg>
      </View>
      <Animated.View style={[styles.layer, turn([0, 1], ['0deg', '360deg'])]}>
        <Svg width={size} height={size}>
          {cap}
        </Svg>
      </Animated.View>
    </>
  );
}

interface HalfProps extends Omit<ArcProps, 'share'> {
  isRight?: boolean;
  turn: object;
}

function Half({ size, stroke, color, isRight = false, turn }: HalfProps) {
  const radius = (size - stroke) / 2;
  const [from, to] = isRight ? [stroke / 2, size - stroke / 2] : [size - stroke / 2, stroke / 2];
  return (
    <View style={[styles.window, { width: size / 2, height: size, left: isRight ? size / 2 : 0 }]}>
      <Animated.View style={[{ width: size, height: size, marginLeft: isRight ? -size / 2 : 0 }, turn]}>
        <Svg width={size} height={size}>
          <Path
            d={`M ${size / 2} ${from} A ${radius} ${radius} 0 0 1 ${size / 2} ${to}`}
            fill="none"
            stroke={color}
            strokeWidth={stroke}
          />
        </Svg>
      </Animated.View>
    </View>
  );
}

const styles = StyleSheet.create({
  layer: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  window: { position: 'absolute', top: 0, overflow: 'hidden', pointerEvents: 'none' },
});

const useStyles = themedStyles((theme) => ({
  middle: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center', pointerEvents: 'none' },
  figure: { fontWeight: '700', fontVariant: ['tabular-nums'] },
  caption: { ...typography.body, color: theme.textMuted },
}));

/*
 * Lays an oval mask over whatever picture it is given and uses the edge of the hole as an
 * indicator. Without `progress` the edge is a plain outline that turns green when the face is
 * found; with it, `Ring` fills the edge clockwise from the top. The picture is the same child in
 * both cases, so a change of phase does not remount it.
 */
import Ionicons from '@expo/vector-icons/Ionicons';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import Svg, { Ellipse, Path } from 'react-native-svg';
import { themedStyles, useTheme } from '#/ui/theme';
import type { Size } from './captureRules';

const FAINT = 'rgba(255,255,255,0.25)';

interface Props {
  size: Size;
  /** The camera's picture. It stays in its place through the whole check. */
  children: ReactNode;
  /** While the face is being looked for: whether it is in place. */
  isFound?: boolean;
  /** While the head turns: how much of the turn is made, from 0 to 1. */
  progress?: number;
  /**
   * Lays the tick over the middle of the picture, whatever the edge shows at that moment.
   */
  isDone: boolean;
}

export function FaceOval({ size, children, isFound, progress, isDone }: Props) {
  const styles = useStyles();
  const { theme } = useTheme();
  // The mask is a rectangle and an ellipse in one path; the even-odd rule leaves the ellipse
  // empty, so the picture shows there.
  const { width, height } = size;
  const [x, y] = [width / 2, height / 2];
  return (
    <View style={size}>
      {children}
      <View style={styles.overlay}>
        <Svg width={width} height={height}>
          <Path d={`M0 0h${width}v${height}H0z${ellipse(size, 0)}`} fillRule="evenodd" fill={theme.background} />
          {progress === undefined ? (
            <Ellipse
              {...{ cx: x, cy: y, rx: x - 2.5, ry: y - 2.5, fill: 'none', strokeWidth: 5 }}
              stroke={isFound ? theme.success : FAINT}
            />
          ) : (
            <Ring size={size} progress={progress} />
          )}
        </Svg>
      </View>
      {isDone && (
        <View style={[styles.overlay, styles.centre]}>
          <View style={styles.tick}>
            <Ionicons name="checkmark" size={52} color={theme.white} />
          </View>
        </View>
      )}
    </View>
  );
}

const RING_WIDTH = 6;

function Ring({ size, progress }: { size: Size; progress: number }) {
  const { theme } = useTheme();
  const path = ellipse(size, RING_WIDTH / 2);
  // Half axes of the stroke's middle line. They must match the path's inset of half the ring's
  // width, or the dash would not fit the line it is drawn on.
  const [a, b] = [(size.width - RING_WIDTH) / 2, (size.height - RING_WIDTH) / 2];
  // Ramanujan's approximation.
  const perimeter = Math.PI * (3 * (a + b) - Math.sqrt((3 * a + b) * (a + 3 * b)));
  // One dash of the made length, then a gap as long as the whole line, so the dash cannot repeat.
  // For 250 by 330 the axes are 122 and 162, the perimeter is about 897, and a progress of 0.5
  // paints about 448 of it.
  return (
    <>
      <Path d={path} fill="none" stroke={FAINT} strokeWidth={RING_WIDTH} />
      {progress > 0 && (
        <Path
          d={path}
          fill="none"
          stroke={theme.success}
          strokeWidth={RING_WIDTH}
          strokeDasharray={[perimeter * progress, perimeter]}
        />
      )}
    </>
  );
}

/** An ellipse that begins at its top and runs clockwise. */
function ellipse({ width, height }: Size, inset: number) {
  // Two half arcs, since a single arc cannot end where it began. With 250 by 330 and an inset of 3
  // the line starts at 125, 3, drops 324 to the bottom and comes back.
  const [a, b] = [width / 2 - inset, height / 2 - inset];
  return `M${width / 2} ${inset}a${a} ${b} 0 0 1 0 ${2 * b}a${a} ${b} 0 0 1 0 ${-2 * b}z`;
}

const useStyles = themedStyles((theme) => ({
  overlay: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  centre: { alignItems: 'center', justifyContent: 'center' },
  tick: {
    width: 84,
    height: 84,
    borderRadius: 42,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: theme.successBorder,
  },
}));

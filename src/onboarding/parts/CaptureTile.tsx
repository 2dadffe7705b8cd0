/*
 * Draws a pressable tile that invites the user to take a picture and then shows the result. The
 * tile keeps no state: it calls `onPress`, and the caller passes the picture back as `photo`. A
 * photo takes precedence over everything else; without one, `isPassport` chooses between a drawn
 * passport page and a plain round badge, both carrying the same icon and label.
 */
import Ionicons from '@expo/vector-icons/Ionicons';
import type { ReactNode } from 'react';
import { Image, Pressable, Text, View } from 'react-native';
import type { IconName } from '#/ui/frame';
import { radius, spacing, themedStyles, typography, useTheme } from '#/ui/theme';

interface Props {
  icon: IconName;
  /**
   * Visible only until there is a photo, but it remains the accessible name of the tile
   * afterwards.
   */
  label: string;
  onPress(): void;
  /** The picture that the camera has brought. */
  photo?: string;
  /** In place of the shape of a passport's photo page. */
  height?: number;
  /** Shows what has to be photographed. */
  isPassport?: boolean;
}

/** Opens the camera, and shows what came of it. */
export function CaptureTile({ icon, label, onPress, photo, height, isPassport = false }: Props) {
  // The tile's style list is ordered, with later entries winning: `filled` turns the dashed accent
  // border into a solid, quieter one. A given `height` replaces the `page` proportions, and a
  // height of 0 counts as none.
  const styles = useStyles();
  const { theme } = useTheme();
  return (
    <Pressable
      role="button"
      aria-label={label}
      onPress={onPress}
      style={({ pressed }) => [
        styles.tile,
        height ? { height } : styles.page,
        !!photo && styles.filled,
        pressed && styles.pressed,
      ]}
    >
      {photo ? (
        <Image source={{ uri: photo }} style={styles.photo} resizeMode="cover" />
      ) : isPassport ? (
        <PassportPage>
          <Ionicons name={icon} size={22} color={theme.accent} />
          <Text style={styles.label}>{label}</Text>
        </PassportPage>
      ) : (
        <>
          <View style={styles.badge}>
            <Ionicons name={icon} size={30} color={theme.accent} />
          </View>
          <Text style={styles.label}>{label}</Text>
        </>
      )}
    </Pressable>
  );
}

/** The photo page of a passport, drawn: the face, the facts beside it, and the two lines for machines. */
function PassportPage({ children }: { children: ReactNode }) {
  // The bars that stand for the facts use their width as React key, so the widths must stay
  // distinct. `children` goes between this drawing and the machine lines.
  const styles = useStyles();
  const { theme } = useTheme();
  return (
    <View style={styles.passport}>
      <View style={styles.data}>
        <View style={styles.face}>
          <Ionicons name="person" size={44} color={theme.textMuted} />
        </View>
        <View style={styles.facts}>
          {(['80%', '55%', '68%', '40%'] as const).map((width) => (
            <View key={width} style={[styles.fact, { width }]} />
          ))}
        </View>
      </View>
      <View style={styles.action}>{children}</View>
      <View style={styles.machine} />
    </View>
  );
}

/**
 * `page` fixes only a ratio, so a tile 330 wide becomes 232 high. `overflow: 'hidden'` clips the
 * photo to the rounded corners. The `22` appended to the accent colour is a hex alpha of about 13
 * percent, which requires the theme to give that colour as six hex digits.
 */
const useStyles = themedStyles((theme) => ({
  page: { aspectRatio: 330 / 232 },
  tile: {
    alignItems: 'center',
    justifyContent: 'center',
    gap: spacing.md,
    backgroundColor: theme.surface,
    borderRadius: radius.md,
    borderWidth: 1.5,
    borderStyle: 'dashed',
    borderColor: theme.accent,
    overflow: 'hidden',
  },
  filled: { borderStyle: 'solid', borderColor: theme.border },
  pressed: { opacity: 0.8 },
  photo: { width: '100%', height: '100%' },
  passport: { alignSelf: 'stretch', flex: 1, gap: spacing.md, padding: spacing.md },
  data: { flex: 1, flexDirection: 'row', gap: spacing.md },
  face: {
    width: 84,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.sm,
    backgroundColor: theme.border,
  },
  facts: { flex: 1, justifyContent: 'space-evenly' },
  fact: { height: 8, borderRadius: 4, backgroundColor: theme.border },
  action: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: spacing.sm },
  machine: { height: 18, borderTopWidth: 6, borderBottomWidth: 6, borderColor: theme.border },
  badge: {
    width: 64,
    height: 64,
    borderRadius: 32,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: `${theme.accent}22`,
  },
  label: { ...typography.button, textAlign: 'center', color: theme.accent },
}));

import Ionicons from '@expo/vector-icons/Ionicons';
import { Image, Pressable, Text, View } from 'react-native';
import type { IconName } from '#/ui/frame';
import { radius, spacing, themedStyles, typography, useTheme } from '#/ui/theme';

interface Props {
  icon: IconName;
  label: string;
  onPress(): void;
  /** The picture that the camera has brought. */
  photo?: string;
  /** In place of the shape of a passport's photo page. */
  height?: number;
}

/** Opens the camera, and shows what came of it. */
export function CaptureTile({ icon, label, onPress, photo, height }: Props) {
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

const useStyles = themedStyles((theme) => ({
  page: { aspectRatio: 330 / 232 },
  tile: {
    // In the middle of what the page leaves free, where the thumb is.
    marginVertical: 'auto',
    alignItems: 'center',
    justifyContent: 'center',
    gap: spacing.md,
    backgroundColor: theme.surface,
    borderRadius: radius.lg,
    borderWidth: 1.5,
    borderStyle: 'dashed',
    borderColor: theme.accent,
    overflow: 'hidden',
  },
  filled: { borderStyle: 'solid', borderColor: theme.border },
  pressed: { opacity: 0.8 },
  photo: { width: '100%', height: '100%' },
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

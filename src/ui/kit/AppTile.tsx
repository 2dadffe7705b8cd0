import Ionicons from '@expo/vector-icons/Ionicons';
import { Image, type ImageSourcePropType, Pressable, Text, View } from 'react-native';
import type { IconName } from '#/ui/frame';
import { radius, themedStyles, typography, useTheme } from '#/ui/theme';
import { notifyComingSoon } from '#/ui/toast';

interface Props {
  icon?: IconName;
  iconImage?: ImageSourcePropType;
  roundelInitial?: string;
  title: string;
  subtitle?: string;
  /** The sub-app is open to this user. */
  active?: boolean;
  /** The sub-app is still being built, and this user may see it early. */
  devPreview?: boolean;
  onPress?: () => void;
}

export function AppTile(props: Props) {
  const { title, subtitle, active = false, devPreview = false, onPress } = props;
  const styles = useStyles();
  const { theme } = useTheme();
  const press = active ? onPress : () => notifyComingSoon(title.replace(' by Kestrava', ''));
  return (
    <Pressable
      role="button"
      aria-label={title}
      disabled={devPreview && !active}
      onPress={press}
      style={({ pressed }) => [styles.tile, active ? styles.active : styles.inactive, pressed && styles.pressed]}
    >
      <View style={styles.iconBox}>
        <TileIcon {...props} />
      </View>
      <View style={styles.words}>
        <View style={styles.titleLine}>
          <Text style={styles.title}>{title}</Text>
          {devPreview && <Text style={styles.badge}>IN DEV</Text>}
        </View>
        <Text style={styles.subtitle}>{devPreview ? 'Only you can see this. In development' : subtitle}</Text>
      </View>
      {active && <Ionicons name="chevron-forward" size={18} color={theme.textMuted} />}
    </Pressable>
  );
}

function TileIcon({ icon, iconImage, roundelInitial, active }: Props) {
  const styles = useStyles();
  const { theme } = useTheme();
  if (iconImage) return <Image source={iconImage} style={styles.image} />;
  if (roundelInitial) {
    return (
      <View style={styles.roundel}>
        <Text style={styles.initial}>{roundelInitial}</Text>
      </View>
    );
  }
  return <Ionicons name={icon} size={22} color={active ? theme.accent : theme.textMuted} />;
}

const useStyles = themedStyles((theme) => ({
  tile: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    padding: 14,
    backgroundColor: theme.surface,
    borderRadius: radius.md,
    borderWidth: 1,
  },
  active: { borderColor: theme.accent },
  inactive: { borderColor: theme.border, opacity: 0.6 },
  pressed: { opacity: 0.8 },
  iconBox: {
    width: 38,
    height: 38,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: theme.background,
    borderRadius: 6,
    overflow: 'hidden',
  },
  image: { width: 38, height: 38 },
  roundel: {
    width: 38,
    height: 38,
    borderRadius: 19,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: theme.accent,
  },
  initial: { ...typography.h3, fontWeight: '700', color: theme.white },
  words: { flex: 1, gap: 2 },
  titleLine: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 8 },
  title: { ...typography.bodyBold, letterSpacing: 1, color: theme.textPrimary },
  badge: {
    paddingHorizontal: 6,
    paddingVertical: 2,
    fontSize: 9,
    fontWeight: '700',
    color: theme.white,
    backgroundColor: theme.accent,
    borderRadius: radius.pill,
    overflow: 'hidden',
  },
  subtitle: { ...typography.caption, color: theme.textSecondary },
}));

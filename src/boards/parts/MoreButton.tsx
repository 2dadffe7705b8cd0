import Ionicons from '@expo/vector-icons/Ionicons';
import { Pressable } from 'react-native';
import { useT } from '#/i18n';
import { themedStyles, useTheme } from '#/ui/theme';

interface Props {
  onPress(): void;
  /** Draws the dots at the right edge of the touch area, in line with the texts of the page. */
  atEdge?: boolean;
}

/** Three dots: what else can be done with something that another member has written. */
export function MoreButton({ onPress, atEdge = false }: Props) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  return (
    <Pressable
      role="button"
      aria-label={t('feed.more_options')}
      onPress={onPress}
      style={({ pressed }) => [styles.button, atEdge && styles.atEdge, pressed && styles.pressed]}
    >
      <Ionicons name="ellipsis-horizontal" size={20} color={theme.textSecondary} />
    </Pressable>
  );
}

const useStyles = themedStyles(() => ({
  button: { width: 48, height: 48, alignItems: 'center', justifyContent: 'center' },
  atEdge: { alignItems: 'flex-end' },
  pressed: { opacity: 0.6 },
}));

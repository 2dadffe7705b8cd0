import Ionicons from '@expo/vector-icons/Ionicons';
import { Pressable } from 'react-native';
import { useT } from '#/i18n';
import { themedStyles, useTheme } from '#/ui/theme';

/** Three dots: what else can be done with something that another member has written. */
export function MoreButton({ onPress }: { onPress: () => void }) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  return (
    <Pressable
      role="button"
      aria-label={t('feed.more_options')}
      onPress={onPress}
      style={({ pressed }) => [styles.button, pressed && styles.pressed]}
    >
      <Ionicons name="ellipsis-horizontal" size={20} color={theme.textSecondary} />
    </Pressable>
  );
}

const useStyles = themedStyles(() => ({
  button: { width: 48, height: 48, alignItems: 'center', justifyContent: 'center' },
  pressed: { opacity: 0.6 },
}));

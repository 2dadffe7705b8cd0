import Ionicons from '@expo/vector-icons/Ionicons';
import { Pressable } from 'react-native';
import { getBadge } from '#/api/notifications';
import { useT } from '#/i18n';
import { useLoaded, useReturnToApp } from '#/ui/loading';
import { badgeText, CountBadge } from '#/ui/parts/CountBadge';
import { themedStyles, useTheme } from '#/ui/theme';

export function NotificationBell({ onPress }: { onPress: () => void }) {
  const { theme } = useTheme();
  const styles = useStyles();
  const t = useT();
  const { value: count = 0, reload } = useLoaded(getBadge);
  useReturnToApp(reload);
  return (
    <Pressable
      role="button"
      aria-label={[t('launcher.notifications'), badgeText(count)].filter(Boolean).join(', ')}
      onPress={onPress}
      style={({ pressed }) => [styles.bell, pressed && styles.pressed]}
    >
      <Ionicons name="notifications-outline" size={22} color={theme.textSecondary} />
      <CountBadge count={count} />
    </Pressable>
  );
}

const useStyles = themedStyles((theme) => ({
  bell: {
    position: 'absolute',
    top: 12,
    right: 14,
    zIndex: 1,
    width: 48,
    height: 48,
    borderRadius: 24,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderColor: theme.border,
    backgroundColor: theme.surface,
  },
  pressed: { opacity: 0.7 },
}));

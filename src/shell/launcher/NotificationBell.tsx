import Ionicons from '@expo/vector-icons/Ionicons';
import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useState } from 'react';
import { Pressable } from 'react-native';
import { useAuth } from '#/api/AuthProvider';
import { getBadge } from '#/api/notifications';
import { useT } from '#/i18n';
import { ignoreFailure } from '#/inBackground';
import { badgeText, CountBadge } from '#/ui/parts/CountBadge';
import { themedStyles, useTheme } from '#/ui/theme';

/** The unread count, asked for each time the launcher comes to the front. */
function useBellCount() {
  const { token } = useAuth();
  const [count, setCount] = useState(0);
  useFocusEffect(
    // Needs `useCallback`: a new function would ask again at every render.
    useCallback(() => {
      if (!token) return;
      let isCurrent = true;
      getBadge(token).then((badge) => isCurrent && setCount(badge), ignoreFailure);
      return () => {
        isCurrent = false;
      };
    }, [token]),
  );
  return count;
}

export function NotificationBell({ onPress }: { onPress: () => void }) {
  const { theme } = useTheme();
  const styles = useStyles();
  const t = useT();
  const count = useBellCount();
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

import Ionicons from '@expo/vector-icons/Ionicons';
import { StyleSheet, Text, View } from 'react-native';
import { useAuth } from '#/api/AuthProvider';
import { useMyAvatar } from '#/api/useMyAvatar';
import { useT } from '#/i18n';
import { Avatar } from '#/ui/avatars';
import { CountBadge } from '#/ui/parts/CountBadge';
import { typography, useTheme } from '#/ui/theme';
import type { HOME_TABS } from './tabs';

interface Props {
  row: (typeof HOME_TABS)[number];
  isActive: boolean;
  unread?: number;
  /** One colour for icon and label, in place of their own. */
  ink?: string;
}

/** What a tab shows: its icon, or the user's own picture, over its name. */
export function TabFace({ row, isActive, unread = 0, ink }: Props) {
  const { theme } = useTheme();
  const t = useT();
  const own = row.tab === 'thecode' ? theme.soon : isActive ? theme.accent : theme.textMuted;
  const color = ink ?? own;
  return (
    <View style={styles.face}>
      <View style={styles.picture}>
        <View aria-hidden>
          {row.tab === 'account' ? (
            <View style={[styles.ring, isActive && { borderColor: color }]}>
              <OwnPicture />
            </View>
          ) : (
            <Ionicons name={row.icon} size={22} color={color} />
          )}
        </View>
        <CountBadge count={unread} />
      </View>
      <Text style={[styles.label, { color }]} numberOfLines={1} maxFontSizeMultiplier={1.2}>
        {t(row.label)}
      </Text>
    </View>
  );
}

function OwnPicture() {
  const { user } = useAuth();
  const { photoUrl, known } = useMyAvatar();
  return <Avatar name={user?.workingName || '?'} photoUrl={photoUrl} known={known} size={24} />;
}

const styles = StyleSheet.create({
  face: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 2 },
  picture: { height: 30, alignItems: 'center', justifyContent: 'center' },
  ring: { padding: 1.5, borderWidth: 1.5, borderRadius: 15, borderColor: 'transparent' },
  label: { ...typography.tiny, lineHeight: 15, fontWeight: '500', userSelect: 'none' },
});

import Ionicons from '@expo/vector-icons/Ionicons';
import type { ReactNode } from 'react';
import { Pressable, Text, View } from 'react-native';
import { useT } from '#/i18n';
import { Avatar } from '#/ui/avatars';
import { themedStyles, typography, useTheme } from '#/ui/theme';

interface Props {
  name: string | null | undefined;
  photoUrl?: string | null;
  /** How things stand with this person. */
  children: ReactNode;
  onRemove?: () => void;
  isRemoveOff?: boolean;
}

export function PersonRow({ name, photoUrl, children, onRemove, isRemoveOff = false }: Props) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  return (
    <View style={styles.row}>
      <Avatar photoUrl={photoUrl} name={name || '?'} size={40} />
      <View style={styles.words}>
        <Text style={styles.name} numberOfLines={2}>
          {name?.trim() || t('panic.member')}
        </Text>
        {children}
      </View>
      {onRemove && (
        <Pressable
          role="button"
          aria-label={t('yourThree.remove')}
          disabled={isRemoveOff}
          onPress={onRemove}
          style={({ pressed }) => [styles.remove, (pressed || isRemoveOff) && styles.dim]}
        >
          <Ionicons aria-hidden name="close-circle-outline" size={24} color={theme.textSecondary} />
        </Pressable>
      )}
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, minHeight: 48 },
  words: { flex: 1, gap: 2 },
  name: { ...typography.button, color: theme.textPrimary },
  remove: { width: 48, height: 48, marginRight: -12, alignItems: 'center', justifyContent: 'center' },
  dim: { opacity: 0.5 },
}));

import Ionicons from '@expo/vector-icons/Ionicons';
import { useState } from 'react';
import { ActivityIndicator, Pressable, StyleSheet, Text, View } from 'react-native';
import { useT } from '#/i18n';
import { Avatar } from '#/ui/avatars';
import type { IconName } from '#/ui/frame';
import { type AppTheme, radius, themedStyles, typography, useTheme } from '#/ui/theme';
import { PhotoSheet } from './PhotoSheet';
import type { RoleBadge } from './rules';
import type { Photo } from './usePhoto';

const AVATAR_SIZE = 84;

interface Props {
  name: string;
  badges: readonly RoleBadge[];
  photo: Photo;
}

/** The user's picture, which opens the photo sheet, her name and her roles. */
export function Identity({ name, badges, photo }: Props) {
  const t = useT();
  const styles = useStyles();
  const { theme } = useTheme();
  const [isSheetOpen, setSheetOpen] = useState(false);
  return (
    <View style={styles.identity}>
      <View>
        <Avatar size={AVATAR_SIZE} name={name || '?'} photoUrl={photo.photoUrl} known={photo.known} />
        <View style={styles.camera} aria-hidden>
          {photo.isBusy ? (
            <ActivityIndicator size="small" color={theme.accentInk} />
          ) : (
            <Ionicons name="camera" size={15} color={theme.accentInk} />
          )}
        </View>
        {/* Beside the picture, not around it: the initial in the picture would contradict the button's label. */}
        <Pressable
          role="button"
          aria-label={t('account.picture_title')}
          aria-busy={photo.isBusy}
          disabled={photo.isBusy}
          onPress={() => setSheetOpen(true)}
          style={({ pressed }) => [styles.change, pressed && styles.pressed]}
        />
      </View>
      <Text style={styles.name} numberOfLines={3}>
        {name || '...'}
      </Text>
      {badges.length > 0 && (
        <View style={styles.badges}>
          {badges.map((badge) => (
            <Badge key={badge.label} badge={badge} />
          ))}
        </View>
      )}
      <PhotoSheet photo={photo} isOpen={isSheetOpen} onClose={() => setSheetOpen(false)} />
    </View>
  );
}

const looksOf = (theme: AppTheme): Record<RoleBadge['tone'], { icon: IconName; ink: string; ground: object }> => ({
  verified: {
    icon: 'checkmark',
    ink: theme.success,
    ground: { backgroundColor: theme.successBg, borderColor: theme.successBorder },
  },
  pending: {
    icon: 'time-outline',
    ink: theme.warning,
    ground: { backgroundColor: theme.warningBg, borderColor: theme.warningBorder },
  },
  plain: { icon: 'person-outline', ink: theme.textSecondary, ground: { borderColor: theme.border } },
});

function Badge({ badge: { label, tone } }: { badge: RoleBadge }) {
  const styles = useStyles();
  const { icon, ink, ground } = looksOf(useTheme().theme)[tone];
  return (
    <View style={[styles.badge, ground]}>
      <Ionicons name={icon} size={14} color={ink} aria-hidden />
      <Text style={[styles.badgeLabel, { color: ink }]}>{label}</Text>
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  identity: { alignItems: 'center', gap: 10, paddingVertical: 8 },
  change: { ...StyleSheet.absoluteFill, borderRadius: AVATAR_SIZE / 2 },
  pressed: { backgroundColor: 'rgba(0, 0, 0, 0.3)' },
  camera: {
    position: 'absolute',
    right: -2,
    bottom: -2,
    width: 30,
    height: 30,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 15,
    borderWidth: 3,
    borderColor: theme.background,
    backgroundColor: theme.accent,
  },
  name: { ...typography.h2, alignSelf: 'stretch', textAlign: 'center', color: theme.textPrimary },
  badges: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', gap: 8 },
  badge: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    paddingHorizontal: 12,
    paddingVertical: 5,
    borderRadius: radius.pill,
    borderWidth: StyleSheet.hairlineWidth,
  },
  badgeLabel: { flexShrink: 1, ...typography.small, fontWeight: '600' },
}));

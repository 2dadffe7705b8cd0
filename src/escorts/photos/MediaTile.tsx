import Ionicons from '@expo/vector-icons/Ionicons';
import { ActivityIndicator, Image, Pressable, StyleSheet, Text, View } from 'react-native';
import { useT } from '#/i18n';
import { radius, themedStyles, typography, useTheme } from '#/ui/theme';
import type { ListingMedia } from '../client';

/** The picture of a photo or a video, and how its review stands. */
export function MediaPicture({ item }: { item: ListingMedia }) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const isVideo = item.kind === 'video';
  const address = (isVideo && item.poster) || item.url;
  const badge =
    item.state === 'approved'
      ? { text: t('escortsListing.state_live'), ground: theme.successBg, ink: theme.success }
      : item.state === 'rejected'
        ? { text: t('escortsListing.state_refused'), ground: theme.dangerBg, ink: theme.dangerText }
        : { text: t('escortsListing.state_checking'), ground: theme.warningBg, ink: theme.warning };
  return (
    <View style={styles.picture}>
      {address && <Image source={{ uri: address }} resizeMode="cover" style={StyleSheet.absoluteFill} />}
      {isVideo && (
        <View style={styles.play}>
          <Ionicons name="play" size={20} color={theme.white} />
        </View>
      )}
      <View style={[styles.badge, { backgroundColor: badge.ground }]}>
        <Text style={[styles.badgeText, { color: badge.ink }]}>{badge.text}</Text>
      </View>
    </View>
  );
}

interface DeleteProps {
  /** The name of the photo or video for screen readers. */
  of: string;
  busy: boolean;
  onPress: () => void;
}

export function DeleteButton({ of, busy, onPress }: DeleteProps) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  return (
    <Pressable
      role="button"
      aria-label={`${t('escortsListing.delete')}, ${of}`}
      aria-busy={busy}
      disabled={busy}
      hitSlop={10}
      onPress={onPress}
      style={styles.remove}
    >
      {busy ? (
        <ActivityIndicator size="small" color={theme.white} />
      ) : (
        <Ionicons name="close" size={16} color={theme.white} />
      )}
    </Pressable>
  );
}

const useStyles = themedStyles((theme) => ({
  picture: {
    ...StyleSheet.absoluteFill,
    justifyContent: 'flex-end',
    borderRadius: radius.md,
    backgroundColor: theme.surfaceAlt,
    overflow: 'hidden',
  },
  play: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(0,0,0,0.25)',
  },
  badge: { alignSelf: 'flex-start', margin: 6, paddingHorizontal: 7, paddingVertical: 2, borderRadius: 8 },
  badgeText: { ...typography.tiny, lineHeight: 15, fontWeight: '700' },
  remove: {
    position: 'absolute',
    top: 5,
    right: 5,
    width: 26,
    height: 26,
    borderRadius: 13,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(0,0,0,0.65)',
  },
}));

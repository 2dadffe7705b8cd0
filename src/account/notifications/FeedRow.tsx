import Ionicons from '@expo/vector-icons/Ionicons';
import { Pressable, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import type { FeedItem } from '#/api/notifications';
import { useT } from '#/i18n';
import { accentTint } from '#/ui/frame';
import { radius, themedStyles, typography, useTheme } from '#/ui/theme';
import { channelIcon, filteredTag } from './rules';

export function FeedRow({ item, onDismiss }: { item: FeedItem; onDismiss: () => void }) {
  const t = useT();
  const styles = useStyles();
  const { theme } = useTheme();
  const { title, body, channel, unread, filteredReason } = item;
  // Nothing else shows these texts: where few letters stand in a line, they take the lines that they need.
  const { width, fontScale } = useWindowDimensions();
  const isNarrow = width / fontScale <= 360;
  const tag = filteredTag(filteredReason);
  return (
    <View style={styles.row}>
      <View style={[styles.tile, unread && { backgroundColor: accentTint(theme.accent) }]}>
        <Ionicons name={channelIcon(channel)} size={18} color={unread ? theme.accent : theme.textMuted} aria-hidden />
      </View>
      <View style={styles.words}>
        <View style={styles.top}>
          <View style={styles.titleRow}>
            {unread && <View style={styles.dot} />}
            <Text style={[styles.title, unread && styles.unreadTitle]} numberOfLines={isNarrow ? 4 : 1}>
              {title || t('notifications.update')}
            </Text>
          </View>
          {tag && <Text style={styles.tag}>{tag}</Text>}
        </View>
        {!!body && (
          <Text style={styles.body} numberOfLines={isNarrow ? 8 : 2}>
            {body}
          </Text>
        )}
      </View>
      <Pressable
        role="button"
        aria-label={t('notifications.dismiss_notification')}
        onPress={onDismiss}
        hitSlop={10}
        style={({ pressed }) => [styles.close, pressed && styles.pressed]}
      >
        <Ionicons name="close" size={18} color={theme.textMuted} />
      </Pressable>
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  row: {
    flexDirection: 'row',
    alignItems: 'flex-start',
    gap: 12,
    marginBottom: 8,
    padding: 12,
    borderRadius: radius.md,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.border,
    backgroundColor: theme.surface,
  },
  tile: {
    width: 36,
    height: 36,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 10,
    backgroundColor: theme.background,
  },
  words: { flex: 1, gap: 3 },
  // A tag that has no room beside the title stands under it.
  top: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 8, rowGap: 3 },
  titleRow: { maxWidth: '100%', flexDirection: 'row', gap: 6 },
  dot: { width: 7, height: 7, marginTop: 7, borderRadius: 4, backgroundColor: theme.accent },
  title: { flexShrink: 1, ...typography.body, lineHeight: 22, fontWeight: '500', color: theme.textPrimary },
  unreadTitle: { fontWeight: '700' },
  tag: {
    paddingHorizontal: 6,
    paddingVertical: 2,
    ...typography.tiny,
    fontWeight: '600',
    letterSpacing: 0.4,
    textTransform: 'uppercase',
    color: theme.textSecondary,
    backgroundColor: theme.border,
    borderRadius: radius.sm,
    overflow: 'hidden',
  },
  body: { ...typography.body, lineHeight: 22, color: theme.textSecondary },
  close: { width: 32, height: 32, alignItems: 'center', justifyContent: 'center', borderRadius: 16 },
  pressed: { backgroundColor: theme.border },
}));

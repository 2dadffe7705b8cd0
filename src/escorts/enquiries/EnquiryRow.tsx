import Ionicons from '@expo/vector-icons/Ionicons';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { useLanguage, useT } from '#/i18n';
import { badgeText } from '#/ui/parts/CountBadge';
import { TextLink } from '#/ui/parts/TextLink';
import { longPress } from '#/ui/reader';
import { spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { useClock } from '#/ui/useClock';
import type { BlockedEnquiry, EnquiryConversation } from './client';
import { ageLabel, dayLabel, isClosed, nameOf } from './labels';

interface EnquiryProps {
  conversation: EnquiryConversation;
  onOpen(conversation: EnquiryConversation): void;
  /** Opens what else can be done with it. */
  onMore(conversation: EnquiryConversation): void;
  onArchive(conversation: EnquiryConversation): void;
}

/** One enquiry of the inbox. */
export function EnquiryRow({ conversation, onOpen, onMore, onArchive }: EnquiryProps) {
  const t = useT();
  const styles = useStyles();
  const { theme } = useTheme();
  const { archived, last, unread = 0 } = conversation;
  const closed = isClosed(conversation);
  const now = useClock(last?.at);
  const isNew = unread > 0 && !closed;
  return (
    <View style={styles.row}>
      <Pressable
        role="button"
        onPress={() => onOpen(conversation)}
        {...longPress(() => onMore(conversation))}
        style={({ pressed }) => [styles.main, pressed && styles.pressed]}
      >
        <Person />
        <View style={styles.words}>
          <View style={styles.line}>
            <Text numberOfLines={1} style={[styles.name, styles.fill, closed && styles.muted]}>
              {nameOf(conversation)}
            </Text>
            <Text style={styles.fact}>{ageLabel(last?.at, now)}</Text>
          </View>
          <View style={styles.line}>
            <Text numberOfLines={1} style={[styles.preview, styles.fill, isNew && styles.fresh]}>
              {last?.snippet || t('escortsEnquiries.no_messages_yet')}
            </Text>
            {closed && <Text style={styles.fact}>{t('escortsEnquiries.closed')}</Text>}
            {isNew && <Text style={styles.badge}>{badgeText(unread)}</Text>}
          </View>
        </View>
      </Pressable>
      <Pressable
        role="button"
        aria-label={t(archived ? 'escortsEnquiries.unarchive' : 'escortsEnquiries.archive')}
        onPress={() => onArchive(conversation)}
        style={({ pressed }) => [styles.archive, pressed && styles.pressed]}
      >
        <Ionicons name={archived ? 'arrow-undo-outline' : 'archive-outline'} size={20} color={theme.textSecondary} />
      </Pressable>
    </View>
  );
}

interface BlockedProps {
  enquiry: BlockedEnquiry;
  onUnblock(enquiry: BlockedEnquiry): void;
}

export function BlockedRow({ enquiry, onUnblock }: BlockedProps) {
  const { lang, t } = useLanguage();
  const styles = useStyles();
  return (
    <View style={[styles.row, styles.main, styles.blocked]}>
      <Person />
      <View style={styles.words}>
        <Text numberOfLines={1} style={styles.name}>
          {nameOf(enquiry)}
        </Text>
        <Text style={styles.preview}>{t('escortsBlock.blocked_on', { date: dayLabel(enquiry.blocked_at, lang) })}</Text>
      </View>
      <TextLink label={t('escortsBlock.unblock')} onPress={() => onUnblock(enquiry)} />
    </View>
  );
}

function Person() {
  const styles = useStyles();
  const { theme } = useTheme();
  return (
    <View style={styles.person} aria-hidden>
      <Ionicons name="person-outline" size={20} color={theme.textSecondary} />
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderColor: theme.border,
  },
  main: {
    flex: 1,
    minHeight: 72,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingLeft: spacing.lg,
    paddingVertical: 10,
  },
  blocked: { paddingRight: spacing.lg },
  pressed: { opacity: 0.6 },
  person: {
    width: 44,
    height: 44,
    borderRadius: 22,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: theme.ringTrack,
  },
  words: { flex: 1, gap: 2 },
  fill: { flex: 1 },
  line: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  name: { ...typography.button, lineHeight: 24, color: theme.textPrimary },
  muted: { color: theme.textMuted },
  preview: { ...typography.body, lineHeight: 22, color: theme.textSecondary },
  fresh: { fontWeight: '600', color: theme.textPrimary },
  fact: { ...typography.caption, lineHeight: 18, color: theme.textSecondary },
  badge: {
    minWidth: 22,
    paddingHorizontal: 6,
    borderRadius: 11,
    overflow: 'hidden',
    ...typography.caption,
    lineHeight: 18,
    fontWeight: '700',
    textAlign: 'center',
    fontVariant: ['tabular-nums'],
    color: theme.accentInk,
    backgroundColor: theme.accent,
  },
  archive: { width: 56, height: 56, alignItems: 'center', justifyContent: 'center' },
}));

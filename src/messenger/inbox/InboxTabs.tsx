/*
 * Draws the row of inbox filters and keeps the selected one in view. The selection belongs to the
 * caller: a press reports the key through onFilter, and the strip changes when the new filter
 * comes back as a prop. Each tab records its horizontal position when it is laid out, and an
 * effect scrolls to the recorded position whenever the filter changes.
 */
import { useEffect, useRef } from 'react';
import { type LayoutChangeEvent, Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { typography } from '#/ui/theme';
import { themedStyles } from '../ui/ThemeProvider';
import { type MessagesKey, useT } from '../ui/text';
import type { InboxFilter } from './inboxLists';

/**
 * The order here is the order on screen. The keys are the filter values reported to the caller, so
 * "saved" is the one shown under the contacts label.
 */
const TABS: { key: InboxFilter; label: MessagesKey }[] = [
  { key: 'all', label: 'messages.messagesTab.tab_all' },
  { key: 'unread', label: 'messages.messagesTab.tab_unread' },
  { key: 'groups', label: 'messages.messagesTab.tab_groups' },
  { key: 'calls', label: 'messages.messagesTab.tab_calls' },
  { key: 'saved', label: 'messages.messagesTab.tab_contacts' },
];

/** How much of the tab before the selected one stays in sight. */
const PEEK = 60;

interface Props {
  filter: InboxFilter;
  /**
   * A filter without an entry shows no badge, the same as a count of 0.
   */
  badges: Partial<Record<InboxFilter, number>>;
  onFilter: (filter: InboxFilter) => void;
}

/** Spread over the width; where long words or large letters need more, they scroll. */
export function InboxTabs({ filter, badges, onFilter }: Props) {
  const styles = useStyles();
  const t = useT();
  const strip = useRef<ScrollView>(null);
  // Left edge of each tab inside the scrolled content, by key. It is a ref because new
  // measurements are needed at the next scroll and should not cause a render.
  const places = useRef<Partial<Record<InboxFilter, number>>>({});
  useEffect(() => {
    // Stops short of the tab by PEEK so that its neighbour shows there is more to the left. A tab
    // at 300 scrolls to 240; one at 10 would give -50, which is raised to 0. A tab not measured
    // yet counts as 0, so the strip stays at its start.
    strip.current?.scrollTo({ x: Math.max(0, (places.current[filter] ?? 0) - PEEK) });
  }, [filter]);
  return (
    <ScrollView
      ref={strip}
      horizontal
      role="tablist"
      showsHorizontalScrollIndicator={false}
      style={styles.strip}
      contentContainerStyle={styles.tabs}
    >
      {TABS.map(({ key, label }) => (
        <Tab
          key={key}
          label={t(label)}
          count={badges[key]}
          isActive={key === filter}
          onPress={() => onFilter(key)}
          onLayout={({ nativeEvent }) => {
            // Runs again when a tab's layout changes, for instance after a badge widens the one
            // before it, so later scrolls use current positions.
            places.current[key] = nativeEvent.layout.x;
          }}
        />
      ))}
    </ScrollView>
  );
}

interface TabProps {
  label: string;
  count?: number;
  isActive: boolean;
  onPress: () => void;
  onLayout: (event: LayoutChangeEvent) => void;
}

/**
 * A missing count becomes 0, and the badge is drawn for counts above 0. The badge digits ignore
 * the system's font scaling because the pill has a fixed height of 17.
 */
function Tab({ label, count = 0, isActive, onPress, onLayout }: TabProps) {
  const styles = useStyles();
  return (
    <Pressable role="tab" aria-selected={isActive} onPress={onPress} onLayout={onLayout} style={styles.tab}>
      <Text style={[styles.tabLabel, isActive && styles.activeLabel]}>{label}</Text>
      {count > 0 && (
        <View style={styles.tabBadge}>
          <Text allowFontScaling={false} style={styles.tabCount}>
            {count}
          </Text>
        </View>
      )}
      {isActive && <View style={styles.underline} />}
    </Pressable>
  );
}

/**
 * The content grows to at least the strip's width, which lets space-between spread the tabs when
 * they fit; when they need more, the content overflows and scrolls. The underline's insets of 7
 * equal the tab's side padding, so it lines up with the label and badge.
 */
const useStyles = themedStyles((theme) => ({
  strip: { flexGrow: 0, borderBottomWidth: StyleSheet.hairlineWidth, borderBottomColor: theme.border },
  tabs: { flexGrow: 1, justifyContent: 'space-between', paddingHorizontal: 10 },
  tab: {
    minHeight: 48,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 5,
    paddingHorizontal: 7,
  },
  tabLabel: { ...typography.small, fontWeight: '500', lineHeight: 19, color: theme.muted },
  activeLabel: { fontWeight: '600', color: theme.text },
  tabBadge: {
    minWidth: 17,
    height: 17,
    paddingHorizontal: 4,
    borderRadius: 9,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: theme.accent,
  },
  tabCount: { ...typography.tiny, fontWeight: '700', color: theme.accentInk },
  underline: {
    position: 'absolute',
    right: 7,
    bottom: 0,
    left: 7,
    height: 2,
    borderRadius: 1,
    backgroundColor: theme.accent,
  },
}));

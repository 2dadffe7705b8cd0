import Ionicons from '@expo/vector-icons/Ionicons';
import { useNavigation } from '@react-navigation/native';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { type TextKey, useT } from '#/i18n';
import type { IconName } from '#/ui/frame';
import { type AppTheme, themedStyles, typography, useTheme } from '#/ui/theme';
import { badgeText, CountBadge } from './CountBadge';

export interface Tab {
  route: string;
  label: TextKey;
  icon: IconName;
  activeIcon: IconName;
  /** The tab keeps this colour, active or not. */
  color?: keyof AppTheme & ('dangerText' | 'success');
}

interface Props {
  tabs: readonly Tab[];
  /** The route of the page that draws the bar. */
  active: string;
  /** What waits behind a tab, by its route. */
  counts?: Readonly<Record<string, number>>;
  hasSmallLabels?: boolean;
}

/** The bottom bar of a sub-app; each of its main pages draws its own. */
export function TabRow({ tabs, active, counts = {}, hasSmallLabels = false }: Props) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const { bottom } = useSafeAreaInsets();
  const navigation = useNavigation<{ navigate(route: string, params?: object, options?: { pop: boolean }): void }>();
  return (
    <View role="tablist" style={[styles.bar, { paddingBottom: bottom }]}>
      {tabs.map(({ route, label, icon, activeIcon, color }) => {
        const isActive = route === active;
        const count = counts[route] ?? 0;
        const tint = color ? theme[color] : isActive ? theme.accent : theme.textSecondary;
        return (
          <View key={route} style={styles.place}>
            <Pressable
              role="tab"
              aria-selected={isActive}
              aria-label={[t(label), badgeText(count)].filter(Boolean).join(', ')}
              onPress={isActive ? undefined : () => navigation.navigate(route, undefined, { pop: true })}
              style={styles.tab}
            >
              <Ionicons name={isActive ? activeIcon : icon} size={20} color={tint} />
              <Text
                style={[styles.label, hasSmallLabels && styles.smallLabel, { color: tint }]}
                numberOfLines={1}
                adjustsFontSizeToFit
                minimumFontScale={0.75}
              >
                {t(label)}
              </Text>
            </Pressable>
            {/* Beside the tab, whose name says the count already. */}
            <View aria-hidden style={styles.badge}>
              <CountBadge count={count} />
            </View>
          </View>
        );
      })}
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  bar: {
    flexDirection: 'row',
    backgroundColor: theme.background,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderColor: theme.border,
  },
  place: { flex: 1 },
  badge: { position: 'absolute', top: 9, left: '50%', width: 20, height: 20, marginLeft: -10, pointerEvents: 'none' },
  tab: { flex: 1, minHeight: 56, alignItems: 'center', justifyContent: 'center', gap: 3 },
  label: { ...typography.tiny, letterSpacing: 0.2 },
  smallLabel: { fontSize: 9, letterSpacing: 0.5 },
}));

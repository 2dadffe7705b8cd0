import Ionicons from '@expo/vector-icons/Ionicons';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { type TextKey, useT } from '#/i18n';
import type { IconName } from '#/ui/frame';
import { type AppTheme, themedStyles, useTheme } from '#/ui/theme';

interface Tab {
  route: string;
  label: TextKey;
  icon: IconName;
  activeIcon: IconName;
  /** The two flag tabs keep their own colour, active or not. */
  color?: keyof AppTheme & ('danger' | 'success');
}

const TABS: readonly Tab[] = [
  { route: 'Search', label: 'caveoNav.search', icon: 'search-outline', activeIcon: 'search-outline' },
  { route: 'ReportForm', label: 'caveoNav.red_flag', icon: 'flag-outline', activeIcon: 'flag', color: 'danger' },
  { route: 'GreenFlagForm', label: 'caveoNav.green_flag', icon: 'flag-outline', activeIcon: 'flag', color: 'success' },
  { route: 'Profile', label: 'caveoNav.my_caveo', icon: 'person-outline', activeIcon: 'person' },
];

interface Props {
  active: string;
  navigation: { navigate(route: string, params?: object, options?: { pop?: boolean }): void };
}

/** The bottom bar of the client-report screens; each draws its own. */
export function BottomNav({ active, navigation }: Props) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const { bottom } = useSafeAreaInsets();
  return (
    <View role="tablist" style={[styles.bar, { paddingBottom: bottom }]}>
      {TABS.map(({ route, label, icon, activeIcon, color }) => {
        const isActive = route === active;
        const tint = color ? theme[color] : isActive ? theme.accent : theme.textMuted;
        return (
          <Pressable
            key={route}
            role="tab"
            aria-selected={isActive}
            aria-label={t(label)}
            onPress={isActive ? undefined : () => navigation.navigate(route, undefined, { pop: true })}
            style={styles.tab}
          >
            <Ionicons name={isActive ? activeIcon : icon} size={20} color={tint} />
            <Text style={[styles.label, { color: tint }]} numberOfLines={1}>
              {t(label)}
            </Text>
          </Pressable>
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
  tab: { flex: 1, minHeight: 56, alignItems: 'center', justifyContent: 'center', gap: 3 },
  label: { fontSize: 9, letterSpacing: 0.5 },
}));

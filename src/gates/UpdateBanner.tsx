import Ionicons from '@expo/vector-icons/Ionicons';
import { useEffect } from 'react';
import { Pressable, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useT } from '#/i18n';
import { FOOTER_GAP, footerBarTop } from '#/ui/frame';
import { useColumn } from '#/ui/parts/useColumn';
import { radius, spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { useHasKeyboard } from '#/ui/useHasKeyboard';
import { useUpdate } from './UpdateProvider';

const EDGE = 12;
const GAPS = 26;

interface Props {
  /** The floating tab bar is in sight, and the banner stands above it. */
  barVisible?: boolean;
  /** Told how much higher pages have to end, with the gaps around the banner. */
  onRoom(room: number): void;
}

/** Offers a newer build until it is dismissed. */
export function UpdateBanner({ barVisible = false, onRoom }: Props) {
  const { updateAvailable, bannerDismissed, release, installUpdate, dismissBanner } = useUpdate();
  const { theme } = useTheme();
  const styles = useStyles();
  const t = useT();
  const { bottom } = useSafeAreaInsets();
  const column = useColumn(90);
  const hasKeyboard = useHasKeyboard();
  const isShown = updateAvailable && !bannerDismissed && !hasKeyboard;
  useEffect(() => {
    if (isShown) return () => onRoom(0);
  }, [isShown, onRoom]);
  if (!isShown) return null;

  const canInstall = Boolean(release?.apkUrl);
  return (
    <View
      style={[styles.banner, { bottom: barVisible ? footerBarTop(bottom) + FOOTER_GAP : bottom + EDGE }]}
      onLayout={({ nativeEvent: { layout } }) => onRoom(layout.height + GAPS)}
    >
      <Ionicons name="arrow-up-circle-outline" size={24} color={theme.accent} />
      <Text style={[styles.title, column]}>{t('account.update_available')}</Text>
      <Pressable
        role="button"
        disabled={!canInstall}
        onPress={installUpdate}
        style={({ pressed }) => [styles.button, (pressed || !canInstall) && styles.faint]}
      >
        <Text style={styles.buttonLabel}>{t('notifications.update')}</Text>
      </Pressable>
      <Pressable role="button" aria-label="Dismiss" hitSlop={8} onPress={dismissBanner} style={styles.close}>
        <Ionicons name="close" size={20} color={theme.textMuted} />
      </Pressable>
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  banner: {
    position: 'absolute',
    left: EDGE,
    right: EDGE,
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'flex-end',
    gap: spacing.sm,
    paddingLeft: 12,
    paddingRight: spacing.xs,
    paddingVertical: spacing.sm,
    borderRadius: radius.md,
    borderWidth: 1,
    borderColor: theme.border,
    backgroundColor: theme.surface,
    boxShadow: '0 6px 20px rgba(0, 0, 0, 0.3)',
  },
  title: { ...typography.bodyBold, lineHeight: 21, color: theme.textPrimary },
  button: {
    minHeight: 40,
    justifyContent: 'center',
    paddingHorizontal: 14,
    borderRadius: radius.pill,
    backgroundColor: theme.accent,
  },
  buttonLabel: { ...typography.bodyBold, color: theme.accentInk },
  faint: { opacity: 0.5 },
  close: { width: 40, height: 48, alignItems: 'center', justifyContent: 'center' },
}));

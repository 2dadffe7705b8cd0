import { Image, ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { AccessibleApp } from '#/api/launcher';
import { useAccessibleApps } from '#/gates';
import { useSecureScreen, useStack } from '#/navigation';
import { SafetyCard } from '#/safety';
import { kestravaLockup, kestravaLockupTint } from '#/ui/brand';
import { FOOTER_GAP, footerBarTop, ScreenContainer } from '#/ui/frame';
import { outsideAddress } from '#/ui/links';
import { spacing, useTheme } from '#/ui/theme';
import { HomeTourCard } from './HomeTourCard';
import { IconGridTile } from './IconGridTile';
import { NotificationBell } from './NotificationBell';
import { type LauncherKey, largestName, shareRoom, tilesOf } from './rules';
import { LAUNCHER_TILES } from './tiles';
import { useWebApp } from './useWebApp';

/** The safety strip with the space around it. */
const SAFETY_ROOM = 84;

/** The home of everybody who is signed in: their sub-apps, and one line on their safety. */
export function LauncherScreen() {
  useSecureScreen(false);
  const { theme } = useTheme();
  const web = useWebApp();
  const stack = useStack();
  const { apps } = useAccessibleApps();
  const { width, height, fontScale } = useWindowDimensions();
  const { top, bottom } = useSafeAreaInsets();
  const free = height - top - footerBarTop(bottom) - SAFETY_ROOM;
  const room = shareRoom(free, fontScale, Math.min(fontScale, largestName(width)));

  const open = (key: LauncherKey, app: AccessibleApp) => {
    const address = outsideAddress(app.external_url);
    if (address) void web.open(key, address);
    else stack.navigate(LAUNCHER_TILES[key].route);
  };
  return (
    <ScreenContainer edges={['top']} homeBar style={styles.frame}>
      <NotificationBell onPress={() => stack.navigate('Notifications')} />
      <ScrollView contentContainerStyle={styles.page} showsVerticalScrollIndicator={false}>
        <View style={styles.space} />
        <Image
          source={kestravaLockup()}
          tintColor={kestravaLockupTint(theme)}
          style={[styles.lockup, { width: room.lockup, height: room.lockup }]}
          resizeMode="contain"
          alt="Kestrava"
        />
        <View style={[styles.grid, { minHeight: room.grid }]}>
          {tilesOf(apps ?? []).map(({ key, app }) => (
            <IconGridTile
              key={key}
              app={app}
              image={LAUNCHER_TILES[key].image}
              isOpening={web.awaited === key}
              onOpen={() => open(key, app)}
            />
          ))}
        </View>
        <View style={styles.space} />
        <View style={[styles.tour, { minHeight: room.tour }]}>
          {apps && <HomeTourCard onOpen={() => stack.navigate('TourPlayer')} />}
        </View>
      </ScrollView>
      <View style={styles.safety}>
        <SafetyCard open={({ route, params }) => stack.navigate(route, params)} />
      </View>
    </ScreenContainer>
  );
}

const styles = StyleSheet.create({
  frame: { paddingHorizontal: 0 },
  page: { flexGrow: 1 },
  space: { flex: 1 },
  lockup: { alignSelf: 'center' },
  // Wider than the cards, so that long names fit on a narrow phone.
  grid: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignContent: 'flex-start',
    marginTop: spacing.sm,
    paddingHorizontal: spacing.sm,
  },
  // The space is reserved from the start: the card may come later and must not move anything.
  tour: { justifyContent: 'flex-end', paddingHorizontal: spacing.lg },
  safety: { paddingTop: 12, paddingBottom: FOOTER_GAP, paddingHorizontal: spacing.lg },
});

import { useSyncExternalStore } from 'react';
import { Image, ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import type { AccessibleApp } from '#/api/launcher';
import { useAccessibleApps } from '#/gates';
import { useSecureScreen, useStack } from '#/navigation';
import { SafetyCard } from '#/safety';
import { kestravaLockup, kestravaLockupTint } from '#/ui/brand';
import { bannerRoom, FOOTER_GAP, ScreenContainer } from '#/ui/frame';
import { outsideAddress } from '#/ui/links';
import { spacing, useTheme } from '#/ui/theme';
import { HomeTourCard } from './HomeTourCard';
import { IconGridTile } from './IconGridTile';
import { NotificationBell } from './NotificationBell';
import { type LauncherKey, tilesOf } from './rules';
import { LAUNCHER_TILES } from './tiles';
import { useWebApp } from './useWebApp';

/** The home of everybody who is signed in: their sub-apps, and one line on their safety. */
export function LauncherScreen() {
  useSecureScreen(false);
  const { theme } = useTheme();
  const web = useWebApp();
  const stack = useStack();
  const { apps } = useAccessibleApps();
  const { height, fontScale } = useWindowDimensions();
  const banner = useSyncExternalStore(bannerRoom.subscribe, bannerRoom.get);
  // On a short phone, or with large text, the logo shrinks, so that the safety card stays visible.
  const lockupSize = Math.min(160, Math.max(72, height - banner - 520 * fontScale));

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
          style={[styles.lockup, { width: lockupSize, height: lockupSize }]}
          resizeMode="contain"
          alt="Kestrava"
        />
        {apps && (
          <View style={styles.grid}>
            {tilesOf(apps).map(({ key, app }) => (
              <IconGridTile
                key={key}
                app={app}
                image={LAUNCHER_TILES[key].image}
                isOpening={web.awaited === key}
                onOpen={() => open(key, app)}
              />
            ))}
          </View>
        )}
        <View style={styles.space} />
        {apps && (
          <View style={styles.tour}>
            <HomeTourCard onOpen={() => stack.navigate('TourPlayer')} />
          </View>
        )}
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
  grid: { flexDirection: 'row', flexWrap: 'wrap', marginTop: spacing.md, paddingHorizontal: spacing.sm },
  // The space is reserved from the start: the card may come later and must not move anything.
  tour: { minHeight: 66, justifyContent: 'flex-end', paddingHorizontal: spacing.lg },
  safety: { paddingTop: 12, paddingBottom: FOOTER_GAP, paddingHorizontal: spacing.lg },
});

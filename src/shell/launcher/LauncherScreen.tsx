import { Image, ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { useAuth } from '#/api/AuthProvider';
import { type AccessibleApp, handoffToken } from '#/api/launcher';
import { BANNER_ROOM, useAccessibleApps, useUpdate } from '#/gates';
import { useSecureScreen, useStack } from '#/navigation';
import { SafetyCard } from '#/safety';
import { kestravaLockup, kestravaLockupTint } from '#/ui/brand';
import { FOOTER_GAP, ScreenContainer } from '#/ui/frame';
import { openAddress, outsideAddress } from '#/ui/links';
import { spacing, useTheme } from '#/ui/theme';
import { HomeTourCard } from './HomeTourCard';
import { IconGridTile } from './IconGridTile';
import { NotificationBell } from './NotificationBell';
import { handoffAddress, type LauncherKey, tilesOf, tileWidth } from './rules';
import { LAUNCHER_TILES } from './tiles';

/** The home of everybody who is signed in: their sub-apps, and one line on their safety. */
export function LauncherScreen() {
  useSecureScreen(false);
  const { theme } = useTheme();
  const { token } = useAuth();
  const stack = useStack();
  const { apps } = useAccessibleApps();
  const { updateAvailable, bannerDismissed } = useUpdate();
  const { width, height, fontScale } = useWindowDimensions();
  // The update banner lies above the tab bar, and must not lie over the safety strip.
  const bannerRoom = updateAvailable && !bannerDismissed ? BANNER_ROOM * fontScale : 0;
  // On a short phone, or under large letters, the brand gives way, so that the safety strip stands in sight.
  const lockupSize = Math.min(160, Math.max(72, height - bannerRoom - 520 * fontScale));

  const open = async (key: LauncherKey, app: AccessibleApp) => {
    const address = outsideAddress(app.external_url);
    if (!address) return stack.navigate(LAUNCHER_TILES[key].route);
    const handoff = token ? await handoffToken(token, key).catch(() => null) : null;
    openAddress(handoffAddress(address, handoff?.token));
  };
  return (
    <ScreenContainer edges={['top']} homeBar style={styles.frame}>
      <NotificationBell onPress={() => stack.navigate('Notifications')} />
      <ScrollView
        contentContainerStyle={[styles.page, { paddingBottom: FOOTER_GAP + bannerRoom }]}
        showsVerticalScrollIndicator={false}
      >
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
                width={tileWidth(width, fontScale)}
                onOpen={() => open(key, app)}
              />
            ))}
          </View>
        )}
        <View style={styles.space} />
        {apps && (
          <View style={styles.cards}>
            <HomeTourCard onOpen={() => stack.navigate('TourPlayer')} />
            <SafetyCard open={({ route, params }) => stack.navigate(route, params)} />
          </View>
        )}
      </ScrollView>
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
  // Has room for both cards from the start: the tour card, which comes later if at all, moves nothing.
  cards: { minHeight: 134, justifyContent: 'flex-end', gap: 12, paddingHorizontal: spacing.lg },
});

/*
 * Shows the web shop inside the app under a native header. useEntrance supplies the address to
 * open and says whether the site's data must be erased, and the eraser reports back through
 * onErased. Until the page has finished loading, a panel with the shop's name covers the area.
 */
import { useIsFocused } from '@react-navigation/native';
import { useState } from 'react';
import { ActivityIndicator, Image, Text, View } from 'react-native';
import icon from '#/assets/images/vendry-icon-1024.png';
import { useMaintenanceGate } from '#/gates';
import { useT } from '#/i18n';
import { SiteEraser } from '#/platform/siteEraser';
import { Website } from '#/platform/webPage';
import { ScreenContainer, ScreenHeader } from '#/ui/frame';
import { spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { SHOP_BASE_URL } from './address';
import { useEntrance } from './useEntrance';

/** The web shop, with its user signed in. A page that does not load is the site's, or the web view's, to explain. */
export function ShopScreen() {
  useMaintenanceGate('shop');
  const t = useT();
  const styles = useStyles();
  // The screen can stay mounted behind another one; the web page may take the back button only
  // while this screen is in front.
  const isInFront = useIsFocused();
  const { address, mustErase, onErased } = useEntrance();
  // Starts as true and is only ever set to false, so the panel covers the first load and does not
  // return when the user moves about in the shop. Without an address no page is mounted, and the
  // panel stays.
  const [isLoading, setLoading] = useState(true);
  return (
    <ScreenContainer edges={['top']} style={styles.frame}>
      <ScreenHeader title={t('shop.vendry')} logo={icon} />
      <View style={styles.site}>
        {mustErase && <SiteEraser url={SHOP_BASE_URL} onDone={onErased} />}
        {address && (
          <Website
            url={address}
            userAgent="vendry-webview"
            takesBackButton={isInFront}
            onLoadEnd={() => setLoading(false)}
          />
        )}
        {isLoading && <LoadingPanel />}
      </View>
    </ScreenContainer>
  );
}

/**
 * Drawn after the web page and stretched over the whole site area, so it hides a half-drawn page.
 * It lets touches through to what lies beneath.
 */
function LoadingPanel() {
  const t = useT();
  const styles = useStyles();
  const { theme } = useTheme();
  return (
    <View style={styles.panel} pointerEvents="none">
      <Image source={icon} style={styles.icon} />
      <Text style={styles.title}>{t('shop.vendry_2')}</Text>
      <Text style={styles.maker}>{t('shop.by_kestrava_2')}</Text>
      <ActivityIndicator aria-hidden color={theme.accent} style={styles.spinner} />
      <Text style={styles.text}>{t('shop.loading_your_store')}</Text>
    </View>
  );
}

/**
 * The panel has the same background as the site area, so no change of colour shows around the page
 * when it goes.
 */
const useStyles = themedStyles((theme) => ({
  frame: { paddingHorizontal: 0 },
  site: { flex: 1, backgroundColor: theme.background },
  panel: {
    position: 'absolute',
    top: 0,
    right: 0,
    bottom: 0,
    left: 0,
    alignItems: 'center',
    justifyContent: 'center',
    gap: spacing.xs,
    padding: spacing.lg,
    backgroundColor: theme.background,
  },
  icon: { width: 84, height: 84, marginBottom: spacing.md, borderRadius: 20 },
  title: { ...typography.h2, color: theme.textPrimary },
  maker: { ...typography.body, fontStyle: 'italic', color: theme.accent },
  spinner: { marginTop: spacing.lg, marginBottom: spacing.sm },
  text: { ...typography.small, lineHeight: 19, color: theme.textSecondary },
}));

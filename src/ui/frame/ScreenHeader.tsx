import Ionicons from '@expo/vector-icons/Ionicons';
import { useNavigation } from '@react-navigation/native';
import { type ComponentProps, useContext } from 'react';
import { Image, type ImageSourcePropType, Pressable, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { useT } from '#/i18n';
import { useTakesFocus } from '#/ui/reader';
import { themedStyles, typography, useTheme } from '#/ui/theme';
import { homeRoute } from './homeRoute';
import { SidePaddingContext } from './ScreenContainer';
import { LARGEST_TEXT } from './titleSize';

export type IconName = ComponentProps<typeof Ionicons>['name'];

interface HeaderAction {
  icon: IconName;
  onPress: () => void;
  accessibilityLabel: string;
}

interface Props {
  title: string;
  logo?: ImageSourcePropType;
  glyph?: { name: IconName; color: string };
  onBack?: () => void;
  /** The first two are shown, and only without `onBack`. */
  rightActions?: readonly HeaderAction[];
}

export function ScreenHeader({ title, logo, glyph, onBack, rightActions = [] }: Props) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const navigation = useNavigation<{ navigate(route: string, params?: object, options?: { pop: boolean }): void }>();
  const sidePadding = useContext(SidePaddingContext);
  const heading = useTakesFocus(title);
  const home = homeRoute();
  const { fontScale } = useWindowDimensions();
  // As wide as the controls at the end, so that the title stays in the middle.
  const backWidth = 32 + 40 * Math.min(fontScale, LARGEST_TEXT);
  const clearAtEnds = onBack ? backWidth : rightActions.length > 1 ? 90 : 64;

  return (
    <View style={[styles.band, { marginHorizontal: -sidePadding }]}>
      <View style={[styles.lockup, { marginHorizontal: clearAtEnds }]} pointerEvents="none">
        {glyph && <Ionicons name={glyph.name} color={glyph.color} size={20} />}
        {logo && !glyph && <Image source={logo} style={styles.logo} resizeMode="contain" />}
        <Text
          ref={heading}
          style={styles.title}
          numberOfLines={1}
          adjustsFontSizeToFit
          minimumFontScale={0.75}
          maxFontSizeMultiplier={LARGEST_TEXT}
          role="heading"
        >
          {title}
        </Text>
      </View>
      <Pressable
        role="button"
        aria-label={home === 'Launcher' ? 'Back to Kestrava' : 'Home'}
        onPress={() => navigation.navigate(home, undefined, { pop: true })}
        style={({ pressed }) => [styles.control, styles.start, pressed && styles.pressed]}
      >
        <Ionicons name="home-outline" size={20} color={theme.textSecondary} />
      </Pressable>
      {onBack ? (
        <Pressable
          role="button"
          aria-label={t('common.back')}
          onPress={onBack}
          style={({ pressed }) => [styles.control, styles.end, styles.backControl, pressed && styles.pressed]}
        >
          <Ionicons name="chevron-back" size={16} color={theme.accent} />
          <Text style={styles.back} maxFontSizeMultiplier={LARGEST_TEXT}>
            {t('common.back')}
          </Text>
        </Pressable>
      ) : (
        <View style={[styles.actions, styles.end]}>
          {rightActions.slice(0, 2).map(({ icon, onPress, accessibilityLabel }) => (
            <Pressable
              key={accessibilityLabel}
              role="button"
              aria-label={accessibilityLabel}
              onPress={onPress}
              style={({ pressed }) => [styles.control, styles.action, pressed && styles.pressed]}
            >
              <Ionicons name={icon} size={20} color={theme.textSecondary} />
            </Pressable>
          ))}
        </View>
      )}
    </View>
  );
}

/** Controls are 48 points high and wide for the finger; the band's row itself stays 42 points high. */
const useStyles = themedStyles((theme) => ({
  band: {
    height: 76,
    paddingTop: 20,
    paddingBottom: 14,
    justifyContent: 'center',
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderColor: theme.border,
  },
  lockup: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 8 },
  logo: { width: 22, height: 22, borderRadius: 6 },
  title: { flexShrink: 1, ...typography.h3, fontSize: 17, color: theme.textPrimary },
  control: {
    minWidth: 48,
    height: 48,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 2,
  },
  pressed: { opacity: 0.6 },
  start: { position: 'absolute', left: 0, top: 17 },
  end: { position: 'absolute', right: 0, top: 17 },
  backControl: { gap: 0, paddingRight: 14 },
  // Each icon is 20 points wide and 18 from the next; the last one ends 14 before the edge.
  actions: { flexDirection: 'row', paddingRight: 5 },
  action: { minWidth: 38 },
  back: { ...typography.body, color: theme.accent },
}));

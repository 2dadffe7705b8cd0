import {
  ActivityIndicator,
  Image,
  type ImageSourcePropType,
  Pressable,
  StyleSheet,
  Text,
  useWindowDimensions,
  View,
} from 'react-native';
import type { AccessibleApp } from '#/api/launcher';
import { maintenanceOf, showMaintenance } from '#/gates';
import { useT } from '#/i18n';
import { radius, spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { notifyComingSoon } from '#/ui/toast';
import { BYLINE, largestName, tileName, tileState } from './rules';

interface Props {
  app: AccessibleApp;
  image: ImageSourcePropType;
  /** It has been tapped, and opens as soon as it can. */
  isOpening: boolean;
  onOpen: () => void;
}

export function IconGridTile({ app, image, isOpening, onOpen }: Props) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const largestText = largestName(useWindowDimensions().width);
  const name = tileName(app);
  const { tap, caption } = tileState(app);
  const isDimmed = tap !== 'open';

  const press = () => {
    if (tap === 'open') onOpen();
    else if (tap === 'maintenance') showMaintenance(maintenanceOf(app));
    else notifyComingSoon(name);
  };
  return (
    <Pressable
      role="button"
      disabled={tap === 'nothing'}
      aria-busy={isOpening}
      onPress={press}
      style={({ pressed }) => [styles.tile, pressed && styles.pressed]}
    >
      <View style={[styles.frame, isDimmed && styles.dimmedFrame]}>
        <Image source={image} style={[styles.image, isOpening && styles.opening]} />
        {isOpening && <ActivityIndicator color={theme.textPrimary} style={StyleSheet.absoluteFill} />}
      </View>
      <View style={styles.words}>
        <Text
          style={[styles.name, isDimmed && styles.dimmedName]}
          numberOfLines={1}
          maxFontSizeMultiplier={largestText}
        >
          {name}
        </Text>
        <Text style={styles.byline} numberOfLines={1} maxFontSizeMultiplier={largestText}>
          {BYLINE.trim()}
        </Text>
        {caption && (
          <Text style={tap === 'nothing' ? styles.inDev : styles.maintenance} maxFontSizeMultiplier={largestText}>
            {t(caption)}
          </Text>
        )}
      </View>
    </Pressable>
  );
}

const useStyles = themedStyles((theme) => ({
  tile: { width: '33.33%', alignItems: 'center', gap: spacing.sm, paddingHorizontal: 2, paddingVertical: 10 },
  pressed: { opacity: 0.7 },
  frame: {
    width: 60,
    height: 60,
    borderRadius: radius.lg,
    borderWidth: 1,
    borderColor: theme.border,
    backgroundColor: theme.surface,
    overflow: 'hidden',
  },
  dimmedFrame: { opacity: 0.5 },
  image: { width: '100%', height: '100%' },
  opening: { opacity: 0.3 },
  words: { alignSelf: 'stretch', alignItems: 'center' },
  name: { ...typography.bodyBold, lineHeight: 22, color: theme.textPrimary },
  dimmedName: { color: theme.textSecondary },
  byline: { ...typography.tiny, lineHeight: 15, color: theme.textSecondary },
  inDev: { ...typography.tiny, lineHeight: 16, fontStyle: 'italic', textAlign: 'center', color: theme.accent },
  maintenance: { ...typography.tiny, lineHeight: 16, textAlign: 'center', color: '#e0a53f' },
}));

import Ionicons from '@expo/vector-icons/Ionicons';
import { useContext } from 'react';
import { Pressable, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { useT as useMainT } from '#/i18n';
import { LARGEST_TEXT, titleSize } from '#/ui/frame';
import { useTakesFocus } from '#/ui/reader';
import { typography } from '#/ui/theme';
import { TileContext } from '../seams/tileSeams';
import { themedStyles, useTheme } from './ThemeProvider';

interface Props {
  title: string;
  onBack?: () => void;
  onTitlePress?: () => void;
  /** Shown only without `onBack`. */
  onGear?: () => void;
}

/** What stands beside the title. */
const BESIDE = 184;

/** The same top on every page of the messenger: home on the left, the title, back or the settings on the right. */
export function Header({ title, onBack, onTitlePress, onGear }: Props) {
  const styles = useStyles();
  const { onClose } = useContext(TileContext);
  const { width, fontScale } = useWindowDimensions();
  const size = titleSize(title, width - BESIDE, fontScale);
  // A page's own title is never cut; the name of a person or a group may be.
  const lines = !onTitlePress && size.fontSize === typography.small.fontSize ? 2 : 1;
  const heading = useTakesFocus(title);
  const words = (
    <>
      <Text
        ref={onTitlePress ? undefined : heading}
        role="heading"
        numberOfLines={lines}
        // Android knows no smallest size, and would make a long name unreadable.
        adjustsFontSizeToFit={!onTitlePress}
        minimumFontScale={0.75}
        maxFontSizeMultiplier={LARGEST_TEXT}
        style={[styles.title, size, lines > 1 && styles.long]}
      >
        {title}
      </Text>
      {onTitlePress && <Text style={styles.caret}> ›</Text>}
    </>
  );
  return (
    <View style={styles.frame}>
      <View style={styles.row}>
        <View style={styles.side}>
          <HomeControl onPress={() => onClose?.()} />
        </View>
        {onTitlePress ? (
          <Pressable
            ref={heading}
            role="button"
            aria-label={title}
            hitSlop={8}
            onPress={onTitlePress}
            style={styles.middle}
          >
            {words}
          </Pressable>
        ) : (
          <View style={styles.middle}>{words}</View>
        )}
        <View style={[styles.side, styles.end]}>
          {onBack ? <BackControl onPress={onBack} /> : onGear && <GearControl onPress={onGear} />}
        </View>
      </View>
    </View>
  );
}

interface ControlProps {
  onPress: () => void;
}

export function HomeControl({ onPress }: ControlProps) {
  const { theme } = useTheme();
  return (
    <Pressable role="button" aria-label="Back to Kestrava" hitSlop={8} onPress={onPress} style={controls.start}>
      <Ionicons name="home-outline" size={20} color={theme.textSecondary} />
    </Pressable>
  );
}

export function BackControl({ onPress }: ControlProps) {
  const { theme } = useTheme();
  const t = useMainT();
  return (
    <Pressable role="button" aria-label={t('common.back')} hitSlop={8} onPress={onPress} style={controls.back}>
      <Ionicons name="chevron-back" size={16} color={theme.accent} />
      <Text maxFontSizeMultiplier={LARGEST_TEXT} style={{ fontSize: 14, fontWeight: '500', color: theme.accent }}>
        {t('common.back')}
      </Text>
    </Pressable>
  );
}

export function GearControl({ onPress }: ControlProps) {
  const { theme } = useTheme();
  return (
    <Pressable role="button" aria-label="Settings" hitSlop={8} onPress={onPress} style={controls.gear}>
      <Ionicons name="settings-outline" size={20} color={theme.textSecondary} />
    </Pressable>
  );
}

const controls = StyleSheet.create({
  start: { minWidth: 44, minHeight: 44, justifyContent: 'center', alignItems: 'flex-start' },
  back: { minHeight: 44, flexDirection: 'row', alignItems: 'center', gap: 1 },
  gear: { minWidth: 44, minHeight: 44, alignItems: 'flex-end', justifyContent: 'center' },
});

const useStyles = themedStyles((theme) => ({
  frame: {
    paddingHorizontal: 16,
    paddingTop: 6,
    paddingBottom: 12,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: theme.hairline,
    backgroundColor: theme.bg,
  },
  row: { minHeight: 44, flexDirection: 'row', alignItems: 'center' },
  side: { width: 76, alignItems: 'flex-start' },
  end: { alignItems: 'flex-end' },
  middle: { flex: 1, minHeight: 44, flexDirection: 'row', alignItems: 'center', justifyContent: 'center' },
  title: {
    flexShrink: 1,
    lineHeight: 22,
    fontWeight: '700',
    textAlign: 'center',
    color: theme.text,
  },
  long: { lineHeight: 18 },
  caret: { flexShrink: 0, ...typography.h3, lineHeight: 22, color: theme.muted },
}));

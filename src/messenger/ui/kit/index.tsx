import { createContext, type ReactNode, useContext } from 'react';
import {
  Pressable,
  type ScrollViewProps,
  type StyleProp,
  StyleSheet,
  Switch,
  Text,
  TextInput,
  type TextInputProps,
  ScrollView as ToolkitScrollView,
  View,
  type ViewStyle,
} from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { BalancedText } from '#/platform/balancedText';
import { unlessSecondTap } from '#/platform/touch';
import { barBottomOffset, FLOATING_BAR_HEIGHT } from '#/ui/frame';
import { AboveKeyboard } from '#/ui/parts/AboveKeyboard';
import { typography } from '#/ui/theme';
import { useHasKeyboard } from '#/ui/useHasKeyboard';
import { TileContext } from '../../seams/tileSeams';
import { Header } from '../Header';
import { themedStyles, useTheme } from '../ThemeProvider';
import { radius, tokens } from '../tokens';
import { useSecureScreen } from '../useSecureScreen';

// The building blocks of the messenger's plainer pages.

/** The room that a page of the messenger keeps free at its foot: the app's tab bar may lie over it. */
export function useBottomRoom(): number {
  const { bottomBarInset = 0 } = useContext(TileContext);
  return Math.max(bottomBarInset, useSafeAreaInsets().bottom);
}

/** The same on a page to type in: none while the keyboard is up, which covers the tab bar. */
export function useFormRoom(): number {
  const room = useBottomRoom();
  return useHasKeyboard() ? 0 : room;
}

/** Below the app's tab bar: a page that runs on behind the bar does not come out under it. Stands last in a page. */
export function BarGround() {
  const styles = useStyles();
  const { bottomBarInset = 0 } = useContext(TileContext);
  const { bottom } = useSafeAreaInsets();
  if (bottomBarInset === 0) return null;
  return <View style={[styles.barGround, { height: barBottomOffset(bottom) + FLOATING_BAR_HEIGHT / 2 }]} />;
}

interface ScreenProps {
  /** For a list, which runs on below the app's tab bar and keeps `useBottomRoom` free at its own end. */
  isFullHeight?: boolean;
  children?: ReactNode;
}

export function Screen({ isFullHeight = false, children }: ScreenProps) {
  const styles = useStyles();
  const { top } = useSafeAreaInsets();
  const bottom = useBottomRoom();
  const formRoom = useFormRoom();
  useSecureScreen();
  return (
    <ScreenRoom value={isFullHeight ? 0 : formRoom}>
      <View style={[styles.screen, { paddingTop: top, paddingBottom: isFullHeight ? 0 : bottom }]}>
        {children}
        <BarGround />
      </View>
    </ScreenRoom>
  );
}

/** What the screen around a scroll view keeps free below it. */
const ScreenRoom = createContext(0);

/** The last piece of a `Screen`: it runs on below the tab bar instead of ending above it. */
export function ScrollView({ style, children, ...rest }: ScrollViewProps) {
  const room = useContext(ScreenRoom);
  return (
    <ToolkitScrollView {...rest} style={[style, { marginBottom: -room }]}>
      {children}
      <View style={{ height: room }} />
    </ToolkitScrollView>
  );
}

export const AppHeader = ({ title = '', onBack }: { title?: string; onBack?: () => void }) => (
  <Header title={title} onBack={onBack} />
);

interface ButtonProps {
  label?: string;
  kind?: 'primary' | 'ghost' | 'danger' | 'dangerFill';
  disabled?: boolean;
  onPress?: () => void;
}

export function Button({ label, kind = 'primary', disabled = false, onPress }: ButtonProps) {
  const styles = useStyles();
  return (
    <Pressable
      role="button"
      disabled={disabled}
      needsOffscreenAlphaCompositing
      onPress={() => onPress?.()}
      style={({ pressed }) => [styles.button, styles[kind], disabled && styles.off, pressed && styles.pressed]}
    >
      <Text style={[styles.buttonLabel, styles[`${kind}Label`]]}>{label}</Text>
    </Pressable>
  );
}

export function Lead({ children }: { children?: ReactNode }) {
  const styles = useStyles();
  return <BalancedText style={styles.lead}>{children}</BalancedText>;
}

interface SectionProps {
  children?: string;
  danger?: boolean;
  /** It begins the page. */
  isFirst?: boolean;
}

export function SectionLabel({ children, danger = false, isFirst = false }: SectionProps) {
  const styles = useStyles();
  return (
    <Text role="heading" style={[styles.section, isFirst && styles.first, danger && styles.dangerLabel]}>
      {children?.toUpperCase()}
    </Text>
  );
}

interface ToggleProps {
  value?: boolean;
  onValueChange?: (value: boolean) => void;
  /** What it switches, for screen readers. */
  label?: string;
}

export function Toggle({ value, onValueChange, label }: ToggleProps) {
  const { theme } = useTheme();
  return (
    <Switch
      accessibilityLabel={label}
      value={value}
      onValueChange={unlessSecondTap(onValueChange)}
      // Seen on the ground of a card.
      trackColor={{ true: theme.accent, false: tokens.color.borderStrong }}
      thumbColor="#fff"
      // The browser's form has a colour of its own for the thumb while it is on.
      {...{ activeThumbColor: '#fff' }}
    />
  );
}

interface ChipProps {
  label: string;
  isDashed?: boolean;
  onPress: () => void;
}

/** A ready-made text for the field above it. */
export function Chip({ label, isDashed = false, onPress }: ChipProps) {
  const styles = useStyles();
  return (
    <Pressable
      role="button"
      onPress={onPress}
      style={({ pressed }) => [styles.chip, isDashed && styles.dashed, pressed && styles.pressed]}
    >
      <Text style={styles.chipLabel}>{label}</Text>
    </Pressable>
  );
}

interface FormProps {
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/** A scrolling page to type in, which ends above the keyboard. */
export function Form({ style, children }: FormProps) {
  return (
    <AboveKeyboard>
      <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={[form.content, style]}>
        {children}
      </ScrollView>
    </AboveKeyboard>
  );
}

const form = StyleSheet.create({ content: { flexGrow: 1 } });

/** The round mark of a choice. */
export function Radio({ on }: { on: boolean }) {
  const styles = useStyles();
  return <View style={[styles.radio, on && styles.radioOn]}>{on && <View style={styles.radioDot} />}</View>;
}

/** One line to type, or several. */
export function TextField({ style, ...rest }: TextInputProps) {
  const styles = useStyles();
  const { theme } = useTheme();
  return <TextInput placeholderTextColor={theme.muted} {...rest} style={[styles.field, style]} />;
}

const useStyles = themedStyles((theme) => ({
  screen: { flex: 1, backgroundColor: theme.bg },
  barGround: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    backgroundColor: theme.bg,
    pointerEvents: 'none',
  },
  pressed: { opacity: 0.7 },
  off: { opacity: 0.4 },
  button: {
    minHeight: 50,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 16,
    paddingVertical: 10,
    marginHorizontal: 18,
    marginTop: 12,
    borderRadius: radius.card,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: 'transparent',
  },
  primary: { backgroundColor: theme.accent },
  ghost: { borderColor: theme.border },
  danger: { borderColor: theme.danger },
  dangerFill: { backgroundColor: theme.danger },
  buttonLabel: { ...typography.bodyBold, lineHeight: 21, textAlign: 'center' },
  primaryLabel: { color: theme.accentInk },
  ghostLabel: { color: theme.text },
  dangerLabel: { color: theme.danger },
  dangerFillLabel: { color: '#fff' },
  chip: {
    minHeight: 44,
    justifyContent: 'center',
    paddingHorizontal: 14,
    borderRadius: 22,
    borderWidth: 1,
    borderColor: theme.border,
    backgroundColor: theme.surface,
  },
  dashed: { borderStyle: 'dashed', backgroundColor: 'transparent' },
  chipLabel: { ...typography.small, lineHeight: 19, color: theme.text },
  radio: {
    width: 20,
    height: 20,
    borderRadius: 10,
    borderWidth: 2,
    alignItems: 'center',
    justifyContent: 'center',
    borderColor: theme.border,
  },
  radioOn: { borderColor: theme.accent },
  radioDot: { width: 10, height: 10, borderRadius: 5, backgroundColor: theme.accent },
  field: {
    minHeight: 50,
    marginHorizontal: 18,
    marginTop: 8,
    paddingHorizontal: 14,
    paddingVertical: 12,
    ...typography.body,
    color: theme.text,
    borderRadius: radius.card,
    borderWidth: 1,
    borderColor: theme.border,
    backgroundColor: theme.surface,
  },
  lead: {
    ...typography.body,
    lineHeight: 22,
    marginHorizontal: 18,
    marginTop: 16,
    marginBottom: 4,
    color: theme.muted,
  },
  first: { marginTop: 16 },
  section: {
    ...typography.caption,
    fontWeight: '600',
    lineHeight: 18,
    letterSpacing: 1.2,
    marginHorizontal: 18,
    marginTop: 24,
    color: theme.eyebrow,
  },
}));

import Ionicons from '@expo/vector-icons/Ionicons';
import type { ReactNode } from 'react';
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { BalancedText } from '#/platform/balancedText';
import { accentTint, type IconName, ScreenContainer, useLowWindow } from '#/ui/frame';
import { AboveKeyboard } from '#/ui/parts/AboveKeyboard';
import { ActionButton, type ActionButtonProps } from '#/ui/parts/ActionButton';
import { useTakesFocus } from '#/ui/reader';
import { colors, NightTheme, spacing, typography } from '#/ui/theme';
import { useHiddenBelow } from './useHiddenBelow';

interface Props {
  children: ReactNode;
  /** Stays below the scrolling part, within the thumb's reach. */
  footer?: ReactNode;
  /** Aligns the content to the top instead of the middle, to leave room for the keyboard. */
  hasKeyboard?: boolean;
}

/** The frame of all gates: night colours, one thing to do, no way past it. */
export function GateScreen({ children, footer, hasKeyboard = false }: Props) {
  const { isHidden, watch } = useHiddenBelow();
  return (
    <NightTheme>
      <ScreenContainer>
        <AboveKeyboard>
          <View style={styles.fill}>
            <ScrollView
              {...watch}
              showsVerticalScrollIndicator={false}
              keyboardShouldPersistTaps="handled"
              contentContainerStyle={[styles.content, hasKeyboard ? styles.hanging : styles.centred]}
            >
              {children}
            </ScrollView>
            {isHidden && (
              <View aria-hidden style={styles.more}>
                <Ionicons name="chevron-down" size={20} color={colors.textPrimary} />
              </View>
            )}
          </View>
          {footer && <View style={styles.footer}>{footer}</View>}
        </AboveKeyboard>
      </ScreenContainer>
    </NightTheme>
  );
}

export function GateBadge({ icon }: { icon: IconName }) {
  const isLow = useLowWindow();
  return (
    <View style={[styles.badge, isLow && styles.smallBadge]}>
      <Ionicons name={icon} size={isLow ? 28 : 36} color={colors.accent} />
    </View>
  );
}

export function GateTitle({ children, isSmall = false }: { children: string; isSmall?: boolean }) {
  const heading = useTakesFocus();
  return (
    <Text ref={heading} role="heading" maxFontSizeMultiplier={1.4} style={[styles.title, isSmall && typography.h2]}>
      {children}
    </Text>
  );
}

export function GateText({ children }: { children: string }) {
  return <BalancedText style={styles.text}>{children}</BalancedText>;
}

/** The points that the user agrees to, one a line. */
export function GatePoints({ points }: { points: readonly string[] }) {
  return (
    <View role="list" style={styles.points}>
      {points.map((point) => (
        <View key={point} role="listitem" style={styles.point}>
          <Text aria-hidden style={styles.dot}>
            •
          </Text>
          <Text style={styles.pointText}>{point}</Text>
        </View>
      ))}
    </View>
  );
}

type ButtonProps = Pick<ActionButtonProps, 'label' | 'onPress' | 'disabled' | 'busy'>;

export const GateButton = (props: ButtonProps) => <ActionButton {...props} style={styles.button} />;

export function GateLink({ label, onPress }: { label: string; onPress: () => void }) {
  return (
    <Pressable role="link" onPress={onPress} style={({ pressed }) => [styles.link, pressed && styles.pressed]}>
      <Text style={styles.linkLabel}>{label}</Text>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  content: { flexGrow: 1, paddingVertical: spacing.lg },
  centred: { justifyContent: 'center' },
  hanging: { paddingTop: spacing.xxl },
  footer: { paddingTop: spacing.md, paddingBottom: spacing.lg },
  more: {
    position: 'absolute',
    bottom: 0,
    alignSelf: 'center',
    width: 36,
    height: 36,
    borderRadius: 18,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.border,
    pointerEvents: 'none',
  },
  badge: {
    alignSelf: 'center',
    width: 76,
    height: 76,
    borderRadius: 38,
    alignItems: 'center',
    justifyContent: 'center',
    marginBottom: spacing.lg,
    backgroundColor: accentTint(colors.accent),
  },
  smallBadge: { width: 56, height: 56, marginBottom: spacing.md },
  title: { ...typography.h1, color: colors.textPrimary, textAlign: 'center' },
  text: { ...typography.body, lineHeight: 22, marginTop: spacing.md, color: colors.textSecondary, textAlign: 'center' },
  points: { gap: spacing.md, marginTop: spacing.xl },
  point: { flexDirection: 'row', gap: spacing.md },
  dot: { ...typography.h2, lineHeight: 30, fontWeight: '400', color: colors.accent },
  pointText: { ...typography.body, flex: 1, lineHeight: 22, color: colors.textPrimary },
  button: { minHeight: 54 },
  pressed: { opacity: 0.8 },
  link: { flexShrink: 1, minHeight: 48, justifyContent: 'center', paddingHorizontal: spacing.sm },
  linkLabel: { ...typography.body, color: colors.accent, textAlign: 'center' },
});

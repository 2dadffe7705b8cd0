import Ionicons from '@expo/vector-icons/Ionicons';
import type { ReactNode } from 'react';
import { Pressable, Text, useWindowDimensions, View } from 'react-native';
import { useT } from '#/i18n';
import { SaidText } from '#/ui/reader';
import { spacing, themedStyles, typography, useTheme } from '#/ui/theme';

interface HeaderProps {
  /** Without it there is no way back, and the middle stays where it is. */
  onBack?: () => void;
  /** Where one is on the way. */
  step: ReactNode;
  title: string;
  text: string;
  /** The text asks to do something once more. */
  isUrgent?: boolean;
  /** The app says the title, and says it anew with each change of this. */
  said?: string;
}

/** The head of every camera page: its words stand in the same place and size on all of them. */
export function CaptureHeader({ onBack, step, title, text, isUrgent = false, said }: HeaderProps) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  // On a narrow phone the words give way, so that a title never takes a third line.
  const fontSize = Math.min(typography.h1.fontSize, useWindowDimensions().width / 13);
  return (
    <View>
      <View style={styles.header}>
        {onBack ? (
          <Pressable
            role="button"
            aria-label={t('common.back')}
            hitSlop={8}
            onPress={onBack}
            style={({ pressed }) => [styles.side, styles.back, pressed && styles.pressed]}
          >
            <Ionicons name="chevron-back" size={24} color={theme.textPrimary} />
          </Pressable>
        ) : (
          <View style={styles.side} />
        )}
        <View style={styles.middle}>{step}</View>
        <View style={styles.side} />
      </View>
      <View style={styles.words}>
        <SaidText
          key={said}
          says={said !== undefined && title}
          role="heading"
          maxFontSizeMultiplier={1.2}
          style={[styles.title, { fontSize, lineHeight: 1.27 * fontSize }]}
        >
          {title}
        </SaidText>
        <SaidText says={isUrgent && text} style={[styles.text, isUrgent && styles.urgent]}>
          {text}
        </SaidText>
      </View>
    </View>
  );
}

/** Where the user is in the form that opened the camera; nothing where it does not say. */
export function StepLabel({ step, total }: { step?: number; total?: number }) {
  const styles = useStyles();
  const t = useT();
  return step && total ? <Text style={styles.step}>{t('idCapture.step_of', { n: step, total })}</Text> : null;
}

const useStyles = themedStyles((theme) => ({
  header: { flexDirection: 'row', alignItems: 'center', paddingHorizontal: spacing.md, paddingVertical: spacing.sm },
  side: { width: 44, height: 44 },
  back: { alignItems: 'center', justifyContent: 'center', borderRadius: 22, backgroundColor: 'rgba(255,255,255,0.08)' },
  pressed: { opacity: 0.6 },
  middle: { flex: 1, alignItems: 'center' },
  words: { gap: spacing.xs, paddingHorizontal: spacing.lg, paddingBottom: spacing.md },
  title: { ...typography.h1, textAlign: 'center', color: theme.textPrimary },
  text: { ...typography.body, lineHeight: 22, textAlign: 'center', color: theme.textSecondary },
  urgent: { fontWeight: '700', color: theme.accent },
  step: { ...typography.body, color: theme.textSecondary },
}));

import Ionicons from '@expo/vector-icons/Ionicons';
import type { ReactNode } from 'react';
import { Pressable, Text, View } from 'react-native';
import { useT } from '#/i18n';
import { spacing, themedStyles, useTheme } from '#/ui/theme';

interface HeaderProps {
  /** Without it there is no way back, and the middle stays where it is. */
  onBack?: () => void;
  children?: ReactNode;
}

export function CaptureHeader({ onBack, children }: HeaderProps) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  return (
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
      <View style={styles.middle}>{children}</View>
      <View style={styles.side} />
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
  step: { fontSize: 15, color: theme.textSecondary },
}));

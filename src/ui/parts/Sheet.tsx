import { useIsFocused } from '@react-navigation/native';
import type { ReactNode } from 'react';
import { KeyboardAvoidingView, Pressable, ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { RisingView, SecureModal } from '#/ui/modal';
import { radius, spacing, themedStyles } from '#/ui/theme';

interface Props {
  title: string;
  isOpen: boolean;
  onClose: () => void;
  children: ReactNode;
  /** What to do next: in sight however long the rest is. */
  footer?: ReactNode;
}

/**
 * A page that comes up from below. A tap beside it, or the phone's back button, closes it. It stands above the whole
 * app, so it steps aside while another screen is in front: that may be a colleague's alarm.
 */
export function Sheet({ title, isOpen, onClose, children, footer }: Props) {
  const styles = useStyles();
  const { bottom } = useSafeAreaInsets();
  const isInFront = useIsFocused();
  const atTheEnd = { paddingBottom: bottom + spacing.lg };
  return (
    <SecureModal visible={isOpen && isInFront} onRequestClose={onClose}>
      <KeyboardAvoidingView behavior="padding" style={styles.window}>
        <Pressable onPress={onClose} accessible={false} tabIndex={-1} aria-hidden style={StyleSheet.absoluteFill} />
        <RisingView distance={40} role="dialog" aria-label={title} style={styles.sheet}>
          <ScrollView
            keyboardShouldPersistTaps="handled"
            contentContainerStyle={[styles.content, footer ? styles.aboveFooter : atTheEnd]}
          >
            {children}
          </ScrollView>
          {footer && <View style={[styles.footer, atTheEnd]}>{footer}</View>}
        </RisingView>
      </KeyboardAvoidingView>
    </SecureModal>
  );
}

const useStyles = themedStyles((theme) => ({
  window: { flex: 1, justifyContent: 'flex-end', backgroundColor: 'rgba(0,0,0,0.6)' },
  sheet: {
    maxHeight: '92%',
    backgroundColor: theme.surface,
    borderTopLeftRadius: radius.lg,
    borderTopRightRadius: radius.lg,
  },
  content: { gap: 14, paddingHorizontal: spacing.lg, paddingTop: spacing.lg },
  aboveFooter: { paddingBottom: spacing.md },
  footer: { paddingHorizontal: spacing.lg, paddingTop: 12, borderTopWidth: 1, borderColor: theme.border },
}));

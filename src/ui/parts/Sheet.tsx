import { useIsFocused } from '@react-navigation/native';
import { type ReactNode, useEffect } from 'react';
import { Pressable, ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { onBackPress } from '#/platform/backButton';
import { FadingLayer, OverPage, RisingView, SecureModal } from '#/ui/modal';
import { radius, spacing, themedStyles } from '#/ui/theme';
import { useHasKeyboard } from '#/ui/useHasKeyboard';
import { AboveKeyboard } from './AboveKeyboard';

interface Props {
  title: string;
  isOpen: boolean;
  onClose: () => void;
  children: ReactNode;
  /** The sheet's buttons, and why they have failed: always visible, however long the content is. */
  footer?: ReactNode;
  /**
   * On a page with the floating tab bar: the room that it takes. The sheet then stands in the page, below the bar, so
   * that a hold on it still raises the alarm.
   */
  tabBarRoom?: number;
  /** The share of the page that it may take; the usual one if missing. */
  maxHeight?: `${number}%`;
}

/**
 * A panel that comes up from below. A tap beside it, or the phone's back button, closes it. It lies above the whole
 * app, so it is hidden while another screen is in front: that may be a colleague's alarm.
 */
export function Sheet({ title, isOpen, onClose, children, footer, tabBarRoom, maxHeight = '88%' }: Props) {
  const styles = useStyles();
  const isShown = useIsFocused() && isOpen;
  const isInPage = tabBarRoom !== undefined;
  // The keyboard covers the tab bar and the phone's own bar.
  const hasKeyboard = useHasKeyboard();
  const atTheEnd = { paddingBottom: (hasKeyboard ? 0 : (tabBarRoom ?? 0)) + spacing.lg };

  useEffect(() => {
    if (!isInPage || !isShown) return;
    return onBackPress(() => {
      onClose();
      return true;
    });
  }, [isInPage, isShown, onClose]);

  const layer = (
    <AboveKeyboard style={styles.window}>
      <Pressable onPress={onClose} accessible={false} tabIndex={-1} aria-hidden style={StyleSheet.absoluteFill} />
      <RisingView distance={40} role="dialog" aria-label={title} style={[styles.sheet, { maxHeight }]}>
        <ScrollView
          keyboardShouldPersistTaps="handled"
          contentContainerStyle={[styles.content, footer ? styles.aboveFooter : atTheEnd]}
        >
          {children}
        </ScrollView>
        {footer && <View style={[styles.footer, atTheEnd]}>{footer}</View>}
        {!isInPage && !hasKeyboard && <SafeEnd />}
      </RisingView>
    </AboveKeyboard>
  );
  if (isInPage) {
    return (
      isShown && (
        <OverPage>
          <FadingLayer style={StyleSheet.absoluteFill}>{layer}</FadingLayer>
        </OverPage>
      )
    );
  }
  return (
    <SecureModal visible={isShown} onRequestClose={onClose}>
      {layer}
    </SecureModal>
  );
}

/** The safe area where the sheet is drawn: that of the page around it also ends above a banner. */
const SafeEnd = () => <View style={{ height: useSafeAreaInsets().bottom }} />;

const useStyles = themedStyles((theme) => ({
  window: { justifyContent: 'flex-end', backgroundColor: 'rgba(0,0,0,0.6)' },
  sheet: {
    backgroundColor: theme.surface,
    borderTopLeftRadius: radius.lg,
    borderTopRightRadius: radius.lg,
  },
  content: { gap: 14, paddingHorizontal: spacing.lg, paddingTop: spacing.lg },
  aboveFooter: { paddingBottom: spacing.md },
  footer: { gap: 12, paddingHorizontal: spacing.lg, paddingTop: 12, borderTopWidth: 1, borderColor: theme.border },
}));

import type { ReactNode } from 'react';
import { Pressable, ScrollView, StyleSheet, View } from 'react-native';
import { FadingLayer, OverPage, RisingView } from '#/ui/modal';
import { AboveKeyboard } from '#/ui/parts/AboveKeyboard';
import { useHasKeyboard } from '#/ui/useHasKeyboard';
import { useMessengerBack } from '../navigation/useMessengerBack';
import { themedStyles } from './ThemeProvider';
import { radius } from './tokens';

interface Props {
  title: string;
  onClose: () => void;
  /** The room of the app's tab bar, which lies over the foot of the sheet while the keyboard is down. */
  bottomInset?: number;
  /** It asks something that wants an answer: a tap beside it does nothing. */
  isFirm?: boolean;
  children: ReactNode;
}

/**
 * Comes up from below, over the page that draws it and above the keyboard. It is part of that page and no layer of its
 * own: those lie above the lock and above an alarm. A tap beside it, or the back button, closes it.
 */
export function BottomSheet({ title, onClose, bottomInset = 0, isFirm = false, children }: Props) {
  const styles = useStyles();
  const hasKeyboard = useHasKeyboard();
  useMessengerBack(() => {
    onClose();
    return true;
  });
  return (
    <OverPage>
      <AboveKeyboard style={StyleSheet.absoluteFill}>
        <FadingLayer style={styles.cover}>
          {isFirm ? (
            <View style={styles.scrim} />
          ) : (
            <Pressable role="button" aria-label="Close" onPress={onClose} style={styles.scrim} />
          )}
          <RisingView
            distance={40}
            role="dialog"
            aria-label={title}
            style={[styles.sheet, { paddingBottom: hasKeyboard ? 0 : bottomInset }]}
          >
            {!isFirm && <View style={styles.grabBar} />}
            <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.content}>
              {children}
            </ScrollView>
          </RisingView>
        </FadingLayer>
      </AboveKeyboard>
    </OverPage>
  );
}

const useStyles = themedStyles((theme) => ({
  // In line, since what is laid over a view covers its padding, too: here the room of the keyboard.
  cover: { flex: 1, zIndex: 2, justifyContent: 'flex-end' },
  scrim: { ...StyleSheet.absoluteFill, backgroundColor: 'rgba(11,10,14,0.6)' },
  sheet: {
    maxHeight: '85%',
    borderTopLeftRadius: radius.sheet,
    borderTopRightRadius: radius.sheet,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.border,
    backgroundColor: theme.surface2,
    overflow: 'hidden',
  },
  grabBar: {
    position: 'absolute',
    top: 7,
    alignSelf: 'center',
    width: 36,
    height: 4,
    borderRadius: 2,
    backgroundColor: theme.border,
  },
  content: { gap: 4, paddingHorizontal: 18, paddingTop: 24, paddingBottom: 18 },
}));

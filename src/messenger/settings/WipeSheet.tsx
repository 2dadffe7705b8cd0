import { useEffect, useRef, useState } from 'react';
import { Animated, Easing, Pressable, Text, View } from 'react-native';
import { inBackground } from '#/inBackground';
import { type Hold, holds } from '#/navigation';
import { useBackup } from '../backup/BackupProvider';
import { useChat } from '../chat/useChat';
import { BottomSheet } from '../ui/BottomSheet';
import { Button, useBottomRoom } from '../ui/kit';
import { forgetMessageDrafts } from '../ui/messageDraft';
import { SheetActions, SheetMark, SheetText, SheetTitle } from '../ui/sheetParts';
import { themedStyles } from '../ui/ThemeProvider';
import { useT } from '../ui/text';
import { radius } from '../ui/tokens';

const HOLD_MS = 1400;

/** Erases the messenger's data on this phone after the button has been held for `HOLD_MS`. */
export function WipeSheet({ onClose }: { onClose: () => void }) {
  const t = useT();
  const bottom = useBottomRoom();
  const { wipe } = useChat();
  const { disableBackup } = useBackup();
  const wipeAll = () => {
    onClose();
    // Before the wipe: otherwise the emptied list of people would be uploaded over the backup.
    disableBackup();
    forgetMessageDrafts();
    inBackground(wipe());
  };
  return (
    <BottomSheet title="Wipe everything?" onClose={onClose} bottomInset={bottom}>
      <SheetTitle>Wipe everything?</SheetTitle>
      <SheetText>This is instant and there is no way back.</SheetText>
      <SheetMark tone="danger" sign="⚠">
        Every message and every conversation on this phone
      </SheetMark>
      <SheetMark tone="danger" sign="⚠">
        This phone's keys, so nothing already sent to you can ever be opened again
      </SheetMark>
      <SheetMark tone="danger" sign="⚠">
        Your blocked list and your code
      </SheetMark>
      <SheetText>
        Your handle and your Kestrava account are untouched. Sign back in and this phone starts empty. The people you
        were talking to will be told your phone changed.
      </SheetText>
      <SheetActions>
        <HoldButton label="Press and hold to wipe" onHeld={wipeAll} />
        <Button kind="ghost" label={t('messages.accountTab.cancel')} onPress={onClose} />
      </SheetActions>
    </BottomSheet>
  );
}

/** Fills while it is pressed and calls `onHeld` when it is full. */
function HoldButton({ label, onHeld }: { label: string; onHeld: () => void }) {
  const styles = useStyles();
  const [fill] = useState(() => new Animated.Value(0));
  const [width] = useState(() => fill.interpolate({ inputRange: [0, 1], outputRange: ['0%', '100%'] }));
  const running = useRef<{ timer: ReturnType<typeof setTimeout>; hold: Hold }>(undefined);

  const grow = (toValue: number, duration: number) =>
    Animated.timing(fill, { toValue, duration, easing: Easing.linear, useNativeDriver: false }).start();
  function end() {
    if (!running.current) return;
    clearTimeout(running.current.timer);
    running.current.hold.cancel();
    running.current = undefined;
  }
  function press() {
    end();
    fill.setValue(0);
    grow(1, HOLD_MS);
    const act = () => {
      end();
      onHeld();
    };
    running.current = { timer: setTimeout(act, HOLD_MS), hold: holds.begin() };
  }
  function release() {
    end();
    grow(0, 140);
  }
  useEffect(() => end, []);

  return (
    <Pressable role="button" aria-label={label} onPressIn={press} onPressOut={release} style={styles.button}>
      <Animated.View style={[styles.fill, { width }]} />
      <View>
        <Text style={styles.label}>{label}</Text>
      </View>
    </Pressable>
  );
}

const useStyles = themedStyles((theme) => ({
  button: {
    minHeight: 54,
    alignItems: 'center',
    justifyContent: 'center',
    marginHorizontal: 18,
    marginTop: 14,
    borderRadius: radius.card,
    borderWidth: 1,
    borderColor: theme.danger,
    overflow: 'hidden',
  },
  fill: { position: 'absolute', left: 0, top: 0, bottom: 0, opacity: 0.45, backgroundColor: theme.danger },
  label: { fontSize: 15, lineHeight: 21, fontWeight: '600', color: theme.text },
}));

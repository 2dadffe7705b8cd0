/*
 * Asks for confirmation of a full wipe and starts it once a button has been held long enough.
 * `HoldButton` joins two things that run side by side: a hold tracker, fed by the touches, which
 * decides when the press counts, and an animated fill that shows the progress. When the hold is
 * complete, `onHeld` reaches `wipeAll`, which closes the sheet and leaves the erasing to run in
 * the background.
 */
import { useEffect, useRef, useState } from 'react';
import { Animated, Easing, Pressable, Text, View } from 'react-native';
import { inBackground } from '#/base/inBackground';
import { areaOf, createSteadyHold } from '#/navigation';
import { watchTouches } from '#/platform/touch';
import { touchClock } from '#/platform/touchTime';
import { typography } from '#/ui/theme';
import { useBackup } from '../backup/BackupProvider';
import { useChat } from '../chat/useChat';
import { BottomSheet } from '../ui/BottomSheet';
import { Button, useBottomRoom } from '../ui/kit';
import { forgetMessageDrafts } from '../ui/messageDraft';
import { SheetActions, SheetMark, SheetText, SheetTitle } from '../ui/sheetParts';
import { themedStyles } from '../ui/ThemeProvider';
import { useT } from '../ui/text';
import { radius } from '../ui/tokens';

/**
 * Sets both the tracker's limit and the length of the fill, so the bar is full at the moment the
 * hold counts.
 */
const WIPE_HOLD_MS = 1400;

/** Erases the messenger's data on this phone after the button has been held for `WIPE_HOLD_MS`. */
export function WipeSheet({ onClose }: { onClose: () => void }) {
  const t = useT();
  const bottom = useBottomRoom();
  const { wipe } = useChat();
  const { wipeBackup } = useBackup();
  // The sheet closes first and doesn't wait for the erasing. `wipe` is handed to `wipeBackup`
  // uncalled, which leaves it to the backup code when to run it.
  const wipeAll = () => {
    onClose();
    forgetMessageDrafts();
    inBackground(wipeBackup(wipe));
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
      <SheetMark tone="danger" sign="⚠">
        Your backup on our server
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

/** Fills while it is pressed and calls `onHeld` when it is full. A finger that slides off lets go. */
function HoldButton({ label, onHeld }: { label: string; onHeld: () => void }) {
  const styles = useStyles();
  const area = useRef<View>(null);
  // The lazy initialisers here and below create the value, its width and the tracker once, so a
  // new render in mid-press doesn't restart the hold.
  const [fill] = useState(() => new Animated.Value(0));
  const [width] = useState(() => fill.interpolate({ inputRange: [0, 1], outputRange: ['0%', '100%'] }));
  const [hold] = useState(() => {
    // The native driver is off because it can't animate `width`.
    const grow = (toValue: number, duration: number) =>
      Animated.timing(fill, { toValue, duration, easing: Easing.linear, useNativeDriver: false }).start();
    const effects = {
      start(downAt: number) {
        fill.setValue(0);
        // Counts from when the finger went down, not from when this runs: 200 ms late leaves 1200
        // ms of filling. `Math.max` stops a longer delay from giving a negative duration.
        grow(1, Math.max(0, downAt + WIPE_HOLD_MS - touchClock()));
      },
      tick() {},
      // Drains the bar in 140 ms from wherever it had got to.
      giveUp: () => grow(0, 140),
      complete() {},
    };
    return createSteadyHold(effects, WIPE_HOLD_MS);
  });
  // `wipeAll` is a new function on each render of the sheet, so the tracker is given the latest
  // one here while staying the same object.
  useEffect(() => hold.configure({ onHold: onHeld, isDisabled: false, measure: areaOf(area) }), [hold, onHeld]);
  // Returns `end` as the cleanup without calling it, so a hold in progress ends when the button
  // unmounts.
  useEffect(() => hold.end, [hold]);

  // The accessibility action calls `onHeld` directly, for those who can't make a timed press.
  return (
    <Pressable
      ref={area}
      role="button"
      aria-label={label}
      accessibilityActions={[{ name: 'hold', label }]}
      onAccessibilityAction={onHeld}
      {...watchTouches(hold)}
      style={styles.button}
    >
      <Animated.View style={[styles.fill, { width }]} />
      <View>
        <Text style={styles.label}>{label}</Text>
      </View>
    </Pressable>
  );
}

/**
 * `overflow: 'hidden'` clips the square-edged fill to the button's rounded corners.
 */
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
  label: { ...typography.bodyBold, lineHeight: 21, color: theme.text },
}));

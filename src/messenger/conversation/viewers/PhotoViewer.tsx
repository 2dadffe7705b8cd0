import { useContext, useState } from 'react';
import { Animated, Image, PanResponder, Pressable, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { nativeDriver } from '#/platform/animation';
import { watchTouches } from '#/platform/touch';
import { Dialog, showSecureAlert } from '#/ui/modal';
import { typography } from '#/ui/theme';
import type { KeptMedia } from '../../chat/records';
import { useMedia } from '../../chat/useChat';
import { dataUri } from '../../core/media';
import { useMessengerBack } from '../../navigation/useMessengerBack';
import { TileContext } from '../../seams/tileSeams';
import { createZoom } from './zoom';

const SPRING_BACK_MS = 160;

/** A photo over the whole page: pinch to look closer, save it to the phone. */
export function PhotoViewer({ media, onClose }: { media: KeptMedia; onClose: () => void }) {
  const { top } = useSafeAreaInsets();
  const content = useMedia(media);
  const { onSavePhoto } = useContext(TileContext);
  const [isSaving, setSaving] = useState(false);
  const [{ scale, x, y, touches }] = useState(createGestures);
  useMessengerBack(() => {
    onClose();
    return true;
  });

  const save = async () => {
    if (isSaving || !content) return;
    if (!onSavePhoto) return showSecureAlert('Save', 'Saving photos to your phone needs the main app.');
    setSaving(true);
    const isSaved = await onSavePhoto(content.mime, content.b64).then(
      () => true,
      () => false,
    );
    setSaving(false);
    if (!isSaved) showSecureAlert('Couldn’t save', 'The photo could not be saved. Try again.');
  };

  return (
    <Dialog label="Photo" style={styles.cover}>
      <View style={StyleSheet.absoluteFill} {...touches}>
        {content && (
          <Animated.View style={[styles.fill, { transform: [{ scale }, { translateX: x }, { translateY: y }] }]}>
            <Image
              source={{ uri: dataUri(content.mime, content.b64) }}
              resizeMode="contain"
              style={styles.fill}
              alt="Photo"
            />
          </Animated.View>
        )}
      </View>
      <View style={[styles.controls, { top: top + 10 }]} pointerEvents="box-none">
        <Pressable role="button" aria-label="Close" hitSlop={8} onPress={onClose} style={styles.close}>
          <Text aria-hidden style={styles.label}>
            ✕
          </Text>
        </Pressable>
        <Pressable
          role="button"
          aria-busy={isSaving}
          disabled={isSaving || !content}
          hitSlop={8}
          onPress={() => void save()}
          style={styles.save}
        >
          <Text style={styles.label}>{isSaving ? 'Saving…' : 'Save'}</Text>
        </Pressable>
      </View>
    </Dialog>
  );
}

function createGestures() {
  const scale = new Animated.Value(1);
  const x = new Animated.Value(0);
  const y = new Animated.Value(0);
  const zoom = createZoom((to, isReset) => {
    const values: [Animated.Value, number][] = [
      [scale, to.scale],
      [x, to.x],
      [y, to.y],
    ];
    if (!isReset) {
      for (const [value, next] of values) value.setValue(next);
      return;
    }
    const back = values.map(([value, toValue]) =>
      Animated.timing(value, { toValue, duration: SPRING_BACK_MS, useNativeDriver: nativeDriver }),
    );
    Animated.parallel(back).start();
  });
  const gestures = PanResponder.create({
    onStartShouldSetPanResponder: () => true,
    onMoveShouldSetPanResponder: () => true,
    onPanResponderMove: ({ nativeEvent: { touches } }, { dx, dy, numberActiveTouches }) => {
      const fingers = touches.map(({ pageX, pageY }) => ({ x: pageX, y: pageY }));
      // A mouse counts as a touch, but is missing from the list of touches.
      zoom.move(
        fingers.length > 0 ? fingers : Array.from({ length: numberActiveTouches }, () => ({ x: 0, y: 0 })),
        dx,
        dy,
      );
    },
  });
  // `ignoreSecondTaps` keeps the second of two taps from `PanResponder`, but not from `watchTouches`.
  const taps = watchTouches({ onDown: zoom.down, onMove() {}, onUp: zoom.up });
  return { scale, x, y, touches: { ...gestures.panHandlers, ...taps } };
}

const styles = StyleSheet.create({
  cover: { ...StyleSheet.absoluteFill, zIndex: 3, backgroundColor: '#000000', overflow: 'hidden' },
  fill: { flex: 1 },
  controls: { position: 'absolute', right: 14, left: 14, flexDirection: 'row', justifyContent: 'space-between' },
  close: {
    width: 44,
    height: 44,
    borderRadius: 22,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(0,0,0,0.6)',
  },
  save: {
    minHeight: 44,
    justifyContent: 'center',
    paddingHorizontal: 18,
    borderRadius: 22,
    backgroundColor: 'rgba(0,0,0,0.6)',
  },
  label: { ...typography.bodyBold, lineHeight: 21, color: '#ffffff' },
});

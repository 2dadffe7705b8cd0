/*
 * Shows the camera over the whole screen and hands one scanned text to its owner. Before that it
 * may show a page that asks for the camera permission, or a waiting page until a camera is found.
 * Cancelling works on all three, by touch or by the back button, and each way out passes through
 * `end`, which also stops the camera.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { ActivityIndicator, Pressable, StyleSheet, Text, View } from 'react-native';
import { inBackground } from '#/base/inBackground';
import { useT } from '#/i18n';
import { onTopmostBackPress } from '#/platform/backButton';
import { CodeCameraView } from '#/platform/camera';
import { openAppSettings } from '#/platform/links';
import { ActionButton } from '#/ui/parts/ActionButton';
import { TextLink } from '#/ui/parts/TextLink';
import { spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { useCameraPermission } from '#/ui/useCameraPermission';

/**
 * At most one of the two is called, and at most once for each mounted scanner. `onResult` never
 * gets an empty text.
 */
interface Props {
  onResult: (text: string) => void;
  onCancel: () => void;
}

/** Reads one QR code. The first code or the first cancel is reported, and nothing after it. */
export function QrScanner({ onResult, onCancel }: Props) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  // `isAllowed` and `isFound` choose the page below: permission first, then the camera, then the
  // scan.
  const { isAllowed, isFound, request } = useCameraPermission('back');
  // A ref: the camera may report several pictures before the next render.
  const isOver = useRef(false);
  const [isRunning, setRunning] = useState(true);

  // The ref is set before `report` runs, so a second code in the same moment, or a cancel right
  // after it, stops at the first line. It is never reset: another scan needs a newly mounted
  // scanner, which `MessagesHost` gets by removing this one when `endScan` runs.
  const end = (report: () => void) => {
    if (isOver.current) return;
    isOver.current = true;
    // Stops the camera at once, even if the owner takes a while to remove the scanner.
    setRunning(false);
    report();
  };
  const cancel = () => end(onCancel);
  // The handler below is registered once, yet must call the newest `onCancel`; `MessagesHost`
  // passes a new function at each render. An effect event gives it that without registering again.
  const back = useEffectEvent(cancel);

  // Stands above the early returns, so the back button cancels on the permission and waiting pages
  // as well.
  useEffect(
    () =>
      onTopmostBackPress(() => {
        back();
        // Marks the press as used, so that it ends the scan and does not also take the messenger a
        // step back.
        return true;
      }),
    [],
  );

  // There are two buttons because asking again may bring no dialog once the permission was refused
  // for good; then only the settings help.
  if (!isAllowed) {
    return (
      <View style={styles.page}>
        <Text role="heading" style={styles.title}>
          {t('scanCode.camera_access')}
        </Text>
        <Text style={styles.text}>{t('scanCode.scanning_uses_the_camera')}</Text>
        <ActionButton label={t('scanCode.allow_camera')} onPress={request} style={styles.button} />
        <ActionButton
          outlined
          label={t('scanCode.open_settings')}
          onPress={() => inBackground(openAppSettings())}
          style={styles.button}
        />
        <TextLink tone="quiet" label={t('scanCode.not_now')} onPress={cancel} />
      </View>
    );
  }
  // Permission is there but no back camera has been reported yet. Cancel stays within reach in
  // case none ever is.
  if (!isFound) {
    return (
      <View style={styles.page}>
        <ActivityIndicator color={theme.accent} />
        <Text style={styles.text}>{t('scanCode.starting_the_camera')}</Text>
        <TextLink tone="quiet" label={t('scanCode.cancel')} onPress={cancel} />
      </View>
    );
  }
  // The guide is built from veils around a clear square: one above, one on each side in the band,
  // and one below that carries the hint. It takes no touches. The cancel button comes last, so it
  // lies on top.
  return (
    <View style={styles.camera}>
      <CodeCameraView
        isActive={isRunning}
        onCodes={(texts) => {
          // One picture can hold several codes. From '', 'abc' and 'x' this takes 'abc'; with
          // nothing but empty texts the scan goes on.
          const text = texts.find((each) => each !== '');
          if (text) end(() => onResult(text));
        }}
        style={StyleSheet.absoluteFill}
      />
      <View style={styles.guide} pointerEvents="none">
        <View style={styles.veil} />
        <View style={styles.band}>
          <View style={styles.veil} />
          <View style={styles.window}>
            {CORNERS.map((corner) => (
              <View key={Object.keys(corner).join()} style={[styles.corner, corner]} />
            ))}
          </View>
          <View style={styles.veil} />
        </View>
        <View style={[styles.veil, styles.below]}>
          <Text style={styles.hint}>{t('scanCode.point_at_a_code')}</Text>
        </View>
      </View>
      <Pressable role="button" hitSlop={10} onPress={cancel} style={styles.cancel}>
        <Text style={styles.cancelLabel}>{t('scanCode.cancel')}</Text>
      </Pressable>
    </View>
  );
}

/**
 * Side of the clear square. The component above can use this and the corners, because it reads
 * them only when it renders, after the module has loaded.
 */
const WINDOW = 250;

/** Two edges of each corner of the window. */
const CORNERS = [
  { top: 0, left: 0, borderTopWidth: 3, borderLeftWidth: 3, borderTopLeftRadius: 6 },
  { top: 0, right: 0, borderTopWidth: 3, borderRightWidth: 3, borderTopRightRadius: 6 },
  { bottom: 0, left: 0, borderBottomWidth: 3, borderLeftWidth: 3, borderBottomLeftRadius: 6 },
  { bottom: 0, right: 0, borderBottomWidth: 3, borderRightWidth: 3, borderBottomRightRadius: 6 },
] as const;

/**
 * The veils above and below share the height that the window leaves. At 800 that is 550, so 275
 * each. At 600 it is 350, but the lower one keeps its minimum of 250, so the upper one shrinks to
 * 100. The cancel button starts 120 from the bottom and is at least 48 high, which leaves the hint
 * its room above. Colours over the camera picture are fixed, while the other pages follow the
 * theme.
 */
const useStyles = themedStyles((theme) => ({
  page: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    gap: spacing.md,
    padding: spacing.lg,
    backgroundColor: theme.background,
  },
  title: { ...typography.h2, textAlign: 'center', color: theme.textPrimary },
  text: { ...typography.body, lineHeight: 22, textAlign: 'center', color: theme.textSecondary },
  button: { alignSelf: 'stretch' },
  camera: { ...StyleSheet.absoluteFill, backgroundColor: '#000000' },
  guide: { ...StyleSheet.absoluteFill },
  veil: { flex: 1, backgroundColor: 'rgba(0,0,0,0.55)' },
  band: { height: WINDOW, flexDirection: 'row' },
  window: { width: WINDOW, height: WINDOW },
  corner: { position: 'absolute', width: 32, height: 32, borderColor: '#ffffff' },
  // On a low screen the window moves up, so that the hint stays clear of the button.
  below: { minHeight: 250, alignItems: 'center', paddingTop: spacing.lg, paddingHorizontal: spacing.lg },
  hint: { ...typography.body, lineHeight: 22, textAlign: 'center', color: '#ffffff' },
  cancel: {
    position: 'absolute',
    bottom: 120,
    alignSelf: 'center',
    minHeight: 48,
    justifyContent: 'center',
    paddingHorizontal: spacing.xl,
    borderRadius: 24,
    backgroundColor: 'rgba(0,0,0,0.7)',
  },
  cancelLabel: { ...typography.button, color: '#ffffff' },
}));

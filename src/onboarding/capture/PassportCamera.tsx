/*
 * Shows the live camera behind a page-shaped frame, with a hint, a shutter and the progress of the
 * photo. The layout is reported to the capture through `place`; the capture's `view` then comes
 * back in the state and is what `Frame` draws. Readings arrive the same way, as a verdict and a
 * count of steady ones, and decide hint, colours and shutter. The component holds no state of its
 * own, so whatever changes here has gone through the capture.
 */
import type { ReactNode } from 'react';
import { ActivityIndicator, Pressable, ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import Svg, { Path, Rect } from 'react-native-svg';
import { type TextKey, useT } from '#/i18n';
import { BalancedText } from '#/platform/balancedText';
import { PhotoCameraView } from '#/platform/camera';
import { idCheckAvailable } from '#/platform/native/idCheck';
import { spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { CaptureHeader } from './CaptureHeader';
import { PASSPORT_STEADY_READINGS, type PassportVerdict, type Size } from './captureRules';
import { type DocumentCapture, type DocumentCaptureState, PAGE } from './documentCapture';
import { StatusPill } from './StatusPill';

/**
 * Width divided by height, so a height is found by dividing by it.
 */
const FRAME_ASPECT = PAGE.width / PAGE.height;
/**
 * Kept free on each side: a window 390 wide leaves at most 330 for the frame.
 */
const FRAME_MARGIN = 30;
const FRAME_RADIUS = 14;

/** What to do about the first thing that is wrong. */
const HINTS: Partial<Record<PassportVerdict['hint'], TextKey>> = {
  corners: 'idCapture.hint_corners',
  glare: 'idCapture.hint_glare',
  blur: 'idCapture.hint_blur',
};

interface Props {
  /**
   * Passed in together with `capture`, which it must belong to: the state is only drawn, while
   * taps, layout and camera readiness go to the capture.
   */
  state: DocumentCaptureState;
  capture: DocumentCapture;
  step: ReactNode;
  isActive: boolean;
  onBack(): void;
}

export function PassportCamera({ state, capture, step, isActive, onBack }: Props) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const window = useWindowDimensions();
  // Never wider than the page size the capture works with, even on a tablet.
  const width = Math.min(PAGE.width, window.width - 2 * FRAME_MARGIN);
  // Not drawn directly. It goes to the capture with the measured area, and until `state.view`
  // exists no frame is shown.
  const frame = { width, height: width / FRAME_ASPECT };

  const isSaving = state.phase === 'saving';
  // Where the ID check is not available the count is ignored, so the frame never turns green and
  // the shutter depends on `isManualAllowed` alone.
  const isSteady = idCheckAvailable && state.steadyCount >= PASSPORT_STEADY_READINGS;
  // Governs the dimmed look and the caption. The button is also disabled while saving, so a second
  // tap cannot take another photo.
  const isShutterReady = isSteady || state.isManualAllowed;
  // Enough steady readings already switch the texts to holding still, before the saving phase
  // begins.
  const isTaking = isSteady || isSaving;
  // Falls back to moving closer in two cases: there is no verdict yet, or its hint has no entry in
  // `HINTS`. Without the ID check nothing is read, so the general rule stands here and its second
  // copy below is left out.
  const advice = idCheckAvailable
    ? ((state.verdict && HINTS[state.verdict.hint]) ?? 'idCapture.hint_closer')
    : 'idCapture.passport_rule';

  return (
    <ScrollView contentContainerStyle={styles.page} bounces={false}>
      <CaptureHeader
        onBack={onBack}
        step={step}
        title={t('idCapture.passport_title')}
        text={t('idCapture.passport_sub')}
      />

      <View
        style={[styles.area, { minHeight: frame.height + spacing.lg }]}
        onLayout={({ nativeEvent }) => capture.place({ area: nativeEvent.layout, frame })}
      >
        <PhotoCameraView isActive={isActive} onReady={capture.cameraReady} style={StyleSheet.absoluteFill} />
        {state.view && <Frame {...state.view} isGood={isSteady} />}
      </View>

      <View style={styles.status}>
        <StatusPill good={isTaking} text={t(isTaking ? 'idCapture.hold_still' : advice)} />
        {(idCheckAvailable || isSaving) && (
          <BalancedText style={styles.caption}>
            {t(isTaking ? 'idCapture.taking_photo' : 'idCapture.passport_rule')}
          </BalancedText>
        )}
      </View>

      <View style={styles.foot}>
        <Pressable
          role="button"
          aria-label={t('idCapture.take_photo')}
          aria-busy={isSaving}
          disabled={!isShutterReady || isSaving}
          onPress={capture.take}
          style={({ pressed }) => [styles.shutter, !isShutterReady && styles.off, pressed && styles.pressed]}
        >
          <View style={styles.shutterFace}>
            {isSaving && <ActivityIndicator aria-hidden color={theme.background} />}
          </View>
        </Pressable>
        <BalancedText style={styles.caption}>
          {t(isShutterReady ? 'idCapture.manual_caption' : 'idCapture.auto_caption')}
        </BalancedText>
      </View>
    </ScrollView>
  );
}

/** The frame for the page, and a veil over everything around it. */
function Frame({ area, frame, isGood }: { area: Size; frame: Size; isGood: boolean }) {
  const { theme } = useTheme();
  // Centres the frame: in an area 390 wide, a frame of 330 starts at 30. The area's minimum height
  // exceeds the frame's, so there is a strip of veil above and below too.
  const x = (area.width - frame.width) / 2;
  const y = (area.height - frame.height) / 2;
  const r = FRAME_RADIUS;
  // A quarter circle, clockwise, to a point relative to the current one.
  const corner = (dx: number, dy: number) => `a${r} ${r} 0 0 1 ${dx} ${dy}`;
  // Goes clockwise from the end of the top left corner. With a width of 330 and a radius of 14 the
  // top edge is 302 long, and the bottom edge is the same length with a minus sign. The even-odd
  // rule then cuts this shape out of the veil.
  const hole =
    `M${x + r} ${y}h${frame.width - 2 * r}${corner(r, r)}v${frame.height - 2 * r}${corner(-r, r)}` +
    `h${2 * r - frame.width}${corner(-r, -r)}v${2 * r - frame.height}${corner(r, -r)}z`;
  return (
    <View style={styles.overlay}>
      <Svg width={area.width} height={area.height}>
        <Path d={`M0 0h${area.width}v${area.height}H0z${hole}`} fillRule="evenodd" fill="#000" fillOpacity={0.55} />
        <Rect
          x={x}
          y={y}
          width={frame.width}
          height={frame.height}
          rx={r}
          fill="none"
          stroke={isGood ? theme.success : theme.white}
          strokeWidth={isGood ? 6 : 3}
        />
      </Svg>
    </View>
  );
}

/**
 * Used by `Frame` only. Inside `PassportCamera` the name `styles` means the themed sheet.
 */
const styles = StyleSheet.create({ overlay: { ...StyleSheet.absoluteFill, pointerEvents: 'none' } });

/**
 * The shutter's face is what remains inside border and padding: 76 - 2 * (4 + 5) = 58. Its radius
 * of 30 is more than half of that, so it is a full circle.
 */
const useStyles = themedStyles((theme) => ({
  page: { flexGrow: 1 },
  area: { flexGrow: 1, overflow: 'hidden', backgroundColor: theme.black },
  status: {
    // The camera's area must not change its size with each text. A phone that reads passports has some of two lines.
    minHeight: idCheckAvailable ? 118 : 84,
    justifyContent: 'center',
    gap: spacing.sm,
    paddingHorizontal: spacing.md,
    paddingTop: spacing.sm,
  },
  caption: { ...typography.small, lineHeight: 19, textAlign: 'center', color: theme.textSecondary },
  foot: { alignItems: 'center', gap: spacing.sm, paddingHorizontal: spacing.lg, paddingBottom: spacing.md },
  shutter: { width: 76, height: 76, padding: 5, borderRadius: 38, borderWidth: 4, borderColor: theme.white },
  shutterFace: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 30,
    backgroundColor: theme.white,
  },
  off: { opacity: 0.3 },
  pressed: { opacity: 0.7 },
}));

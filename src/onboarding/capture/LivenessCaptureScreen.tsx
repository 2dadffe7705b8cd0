/*
 * Guides the user through a filmed liveness check: align the face, follow the turns of the
 * challenge, wait for the saving. The outer component owns the gate and the capture and passes the
 * finished recording to the route's callback. `FaceCheck` subscribes to the capture and derives
 * title, hint, bars, ring and arrow from its state. The camera view stays mounted at the same
 * place in the tree through all phases, because the recording depends on it. User input goes back
 * through `capture.start` and `onBack`.
 */
import Ionicons from '@expo/vector-icons/Ionicons';
import { type RouteProp, useRoute } from '@react-navigation/native';
import { type ReactNode, useEffect, useState, useSyncExternalStore } from 'react';
import { ScrollView, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { type TextKey, useT } from '#/i18n';
import { type RootParamList, useSecureScreen, useStack } from '#/navigation';
import { BalancedText } from '#/platform/balancedText';
import { VideoCameraView } from '#/platform/camera';
import { idCheckAvailable } from '#/platform/native/idCheck';
import type { IconName } from '#/ui/frame';
import { ActionButton } from '#/ui/parts/ActionButton';
import { spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { CaptureHeader, StepLabel } from './CaptureHeader';
import { CapturePage } from './CapturePage';
import type { Turn } from './captureRules';
import { FaceOval } from './FaceOval';
import { createLivenessCapture, type LivenessCapture } from './livenessCapture';
import { StatusPill } from './StatusPill';
import { TurnBars } from './TurnBars';
import { newCameraGate, useCameraGate } from './useCameraGate';

const TEXTS = {
  title: 'livenessCapture.camera_access',
  reason: 'livenessCapture.verification_records_a_few_silent',
  allow: 'livenessCapture.allow_camera',
  settings: 'livenessCapture.open_settings',
  notNow: 'livenessCapture.not_now',
  starting: 'livenessCapture.starting_the_front_camera',
} as const;

/**
 * The keys are the values of `Turn`, so the compiler asks for a prompt here, and for an arrow
 * below, when a direction is added.
 */
const PROMPTS: Record<Turn, TextKey> = {
  left: 'idCapture.turn_left',
  right: 'idCapture.turn_right',
  up: 'idCapture.turn_up',
  down: 'idCapture.turn_down',
};

const ARROWS: Record<Turn, IconName> = {
  left: 'arrow-back',
  right: 'arrow-forward',
  up: 'arrow-up',
  down: 'arrow-down',
};

/**
 * Also the margin under the header on a tall phone, so that an arrow pointing up has its full size
 * free above the oval.
 */
const ARROW = 56;
/** Fits between the oval and two lines of a title with one below. */
const SMALL_ARROW = 40;
/**
 * Height divided by width: an oval 250 wide is 330 high.
 */
const OVAL_ASPECT = 1.32;
/** With two lines of a title and two below them. It is so high in all phases, so that the oval never moves. */
const HEADER_HEIGHT = 196;
/** What the oval leaves to the texts and the button on a short phone. */
const TEXTS_HEIGHT = 442;
/** From this height on there is room for a large arrow above the oval. */
const TALL = 760;

/** Films three head turns without sound, as a proof that a living person is there. */
export function LivenessCaptureScreen() {
  const { params } = useRoute<RouteProp<RootParamList, 'LivenessCapture'>>();
  const { goBack } = useStack();
  // Runs on the first render only, so the recording callback keeps the `goBack` and `params` of
  // that render. It leaves the screen before it hands over the recording, so that a navigation
  // made by the receiver comes after the step back.
  const [{ gate, capture }] = useState(() => {
    const gate = newCameraGate();
    const capture = createLivenessCapture(gate, idCheckAvailable, (recording) => {
      goBack();
      params.onCaptured(recording);
    });
    return { gate, capture };
  });
  const isCameraOn = useCameraGate(gate, capture.leave);
  useSecureScreen(true);
  // Nothing happens on mount: `close` is returned as the cleanup and runs when the screen goes
  // away. It is passed without its object, so it must not rely on `this`.
  useEffect(() => capture.close, [capture]);

  return (
    <CapturePage facing="front" texts={TEXTS}>
      <FaceCheck
        capture={capture}
        isActive={isCameraOn}
        onBack={goBack}
        step={<StepLabel step={params.step} total={params.total} />}
      />
    </CapturePage>
  );
}

interface Props {
  capture: LivenessCapture;
  isActive: boolean;
  /**
   * Withheld from the header while the recording is being saved, so the user cannot leave by that
   * button then.
   */
  onBack(): void;
  step: ReactNode;
}

/**
 * Subscribing here and not in the screen means that a change of progress renders this part again,
 * but not the `CapturePage` around it.
 */
function FaceCheck({ capture, isActive, onBack, step }: Props) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const window = useWindowDimensions();
  const state = useSyncExternalStore(capture.subscribe, capture.get);
  const { phase, turn, isTurnDone, isFaceFound, isRetrying } = state;
  // A turn that starts over is said again.
  const [retries, setRetries] = useState(0);
  // Remembers the value of the last render, so that a change can be noticed while rendering. The
  // comparison below is what ends the cycle: setting state during render without it would repeat
  // for ever.
  const [wasRetrying, setWasRetrying] = useState(isRetrying);
  if (isRetrying !== wasRetrying) {
    setWasRetrying(isRetrying);
    // Counts the starts of a retry, not their ends: false, true, false, true gives 2. The count is
    // part of the header's `said` value, which so goes from "1 0" to "1 1" although the turn is
    // still the same.
    if (isRetrying) setRetries(retries + 1);
  }
  const isAligning = phase === 'align';
  const isSaving = phase === 'saving';
  const insets = useSafeAreaInsets();
  // The room between the safe areas sets the sizes of both oval and arrow. With 667 of it and a
  // window 390 wide, (667 - 442) / 1.32 gives an oval 170 wide and 224 high. From 772 on the oval
  // has its full width of 250, and it never takes more than the window's width less 140, which
  // leaves room for the arrows at its sides.
  const height = window.height - insets.top - insets.bottom;
  const isTall = height >= TALL;
  // On a short phone the oval gives way, so that the button stays in sight.
  const width = Math.round(Math.min(250, window.width - 140, Math.max(150, (height - TEXTS_HEIGHT) / OVAL_ASPECT)));
  // `turn` counts from 0. When turn 1 of three is just done, the bars get 2 as done while the
  // label still says turn 2; during saving all bars count as done.
  const total = capture.challenge.length;
  // Undefined outside the turns, which hides the arrow and, unless the face is being aligned,
  // selects the closing title.
  const direction = phase === 'turns' ? capture.challenge[turn] : undefined;

  const title = isAligning ? 'idCapture.face_title' : direction ? PROMPTS[direction] : 'idCapture.face_done_title';
  // A retry outranks the other hints. During saving a single space is shown in place of this text.
  const text = isRetrying ? 'idCapture.try_again' : isAligning ? 'idCapture.face_sub' : 'idCapture.turn_sub';

  return (
    <ScrollView contentContainerStyle={styles.page} bounces={false}>
      <View style={{ minHeight: HEADER_HEIGHT, marginBottom: isTall ? ARROW : 0 }}>
        <CaptureHeader
          onBack={isSaving ? undefined : onBack}
          step={
            isAligning ? (
              step
            ) : (
              <TurnBars
                done={isSaving ? total : turn + (isTurnDone ? 1 : 0)}
                current={turn}
                total={total}
                label={isSaving ? t('idCapture.all_turns_done') : t('idCapture.turn_of', { n: turn + 1, total })}
              />
            )
          }
          title={t(title)}
          text={isSaving ? ' ' : t(text)}
          isUrgent={isRetrying}
          said={isAligning ? undefined : `${turn} ${retries}`}
        />
      </View>

      <View style={styles.middle}>
        <FaceOval
          size={{ width, height: Math.round(OVAL_ASPECT * width) }}
          isFound={isFaceFound}
          progress={isAligning ? undefined : isSaving ? 1 : state.progress}
          isDone={isSaving || (!isAligning && isTurnDone)}
        >
          <VideoCameraView isActive={isActive} onReady={capture.cameraReady} style={styles.picture} />
        </FaceOval>
        {direction && (
          <View style={[styles.arrow, styles[direction]]}>
            <Ionicons name={ARROWS[direction]} size={isTall ? ARROW : SMALL_ARROW} color={theme.accent} />
          </View>
        )}
      </View>

      <View style={styles.foot}>
        {isAligning ? (
          <>
            <StatusPill good={isFaceFound} text={t(isFaceFound ? 'idCapture.face_found' : 'idCapture.face_looking')} />
            <BalancedText style={styles.caption}>{t('idCapture.face_caption')}</BalancedText>
            <ActionButton
              label={t('idCapture.start')}
              disabled={!isFaceFound || !state.isCameraReady}
              onPress={capture.start}
              style={styles.start}
            />
            <BalancedText style={styles.caption}>{t('idCapture.face_turns_caption')}</BalancedText>
          </>
        ) : (
          <>
            <BalancedText style={styles.caption}>{t('idCapture.ring_caption')}</BalancedText>
            <BalancedText style={styles.caption}>{t('idCapture.tick_caption')}</BalancedText>
          </>
        )}
      </View>
    </ScrollView>
  );
}

/**
 * `left`, `right`, `up` and `down` must keep the names of the `Turn` values, since `FaceCheck`
 * looks them up by direction. An offset of 100% from the right edge puts the arrow just outside
 * the left one, and so on for the others.
 */
const useStyles = themedStyles((theme) => ({
  page: { flexGrow: 1 },
  middle: { alignSelf: 'center', justifyContent: 'center' },
  // Its edge lies under the oval's ring; flush with the mask it would shine through on half a pixel.
  picture: { position: 'absolute', inset: 1 },
  // Beside the oval, on the side that the head turns to; it takes no room, so that nothing moves.
  arrow: { position: 'absolute' },
  left: { right: '100%' },
  right: { left: '100%' },
  up: { bottom: '100%', alignSelf: 'center' },
  down: { top: '100%', alignSelf: 'center' },
  foot: {
    flexGrow: 1,
    justifyContent: 'flex-end',
    gap: spacing.sm,
    paddingTop: spacing.md,
    paddingHorizontal: spacing.lg,
    paddingBottom: spacing.md,
  },
  caption: { ...typography.small, lineHeight: 19, textAlign: 'center', color: theme.textSecondary },
  start: { minHeight: 56, marginTop: spacing.sm },
}));

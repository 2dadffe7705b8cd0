import { type ComponentType, type ReactNode, useContext, useEffect, useEffectEvent, useState } from 'react';
import { Keyboard, Pressable, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { callSession } from '#/platform/callSession';
import { stopVibration, vibrateRepeatedly } from '#/platform/feedback';
import { Dialog, OverPage } from '#/ui/modal';
import { typography } from '#/ui/theme';
import { useMessengerBack } from '../../navigation/useMessengerBack';
import { TileContext } from '../../seams/tileSeams';
import { LockIcon, MicIcon, PhoneIcon, SpeakerIcon } from '../../ui/icons';
import { useBottomRoom } from '../../ui/kit';
import { themedStyles, useTheme } from '../../ui/ThemeProvider';

const PULSE = [0, 700, 900];

interface PageProps {
  label: string;
  /** The back button hides the messenger, and the call goes on; otherwise it does nothing. */
  canLeave: boolean;
  children: ReactNode;
}

/** Lies over every page of the messenger for as long as there is a call. */
export function CallPage({ label, canLeave, children }: PageProps) {
  const styles = useStyles();
  const { top } = useSafeAreaInsets();
  const bottom = useBottomRoom();
  const { onClose } = useContext(TileContext);
  useMessengerBack(() => {
    if (canLeave) onClose?.();
    return true;
  });
  // The keyboard of the page below would cover the buttons.
  useEffect(() => Keyboard.dismiss(), []);
  return (
    <OverPage>
      <Dialog label={label} style={[styles.page, { paddingTop: top + 24, paddingBottom: bottom + 28 }]}>
        {children}
      </Dialog>
    </OverPage>
  );
}

export function PrivacyLine({ isDirect = false }: { isDirect?: boolean }) {
  const styles = useStyles();
  const { theme } = useTheme();
  return (
    <View style={styles.privacy}>
      <LockIcon color={theme.textSecondary} size={13} />
      <Text style={styles.privacyText}>
        {isDirect ? 'Encrypted · direct (verified)' : 'Encrypted · relayed for privacy'}
      </Text>
    </View>
  );
}

export function Controls({ children }: { children: ReactNode }) {
  const styles = useStyles();
  return <View style={styles.controls}>{children}</View>;
}

interface ControlProps {
  label: string;
  kind: 'accept' | 'end';
  onPress: () => void;
}

/** Takes a call, or ends it. */
export function Control({ label, kind, onPress }: ControlProps) {
  const styles = useStyles();
  const { theme } = useTheme();
  return (
    <Pressable role="button" aria-label={label} hitSlop={8} onPress={onPress} style={styles.control}>
      <View style={[styles.circle, { backgroundColor: kind === 'accept' ? theme.ok : theme.danger }]}>
        <View style={kind === 'end' && styles.hungUp}>
          <PhoneIcon color={theme.bg} size={28} />
        </View>
      </View>
      <Text style={styles.label}>{label}</Text>
    </Pressable>
  );
}

interface SwitchProps {
  label: string;
  /** What a screen reader calls it, whether it is on or off. */
  name?: string;
  icon: ComponentType<{ color: string; size?: number }>;
  isOn: boolean;
  onPress: () => void;
}

function CallSwitch({ label, name = label, icon: Icon, isOn, onPress }: SwitchProps) {
  const styles = useStyles();
  const { theme } = useTheme();
  return (
    <Pressable role="switch" aria-checked={isOn} aria-label={name} hitSlop={8} onPress={onPress} style={styles.control}>
      <View style={[styles.circle, styles.toggle, isOn && styles.on]}>
        <Icon color={isOn ? theme.bg : theme.text} size={24} />
      </View>
      <Text style={styles.label}>{label}</Text>
    </Pressable>
  );
}

interface TalkProps {
  endLabel: string;
  onEnd: () => void;
  onMute: (isMuted: boolean) => void;
  onSpeaker: (isLoud: boolean) => void;
}

/** The buttons while people talk: mute, end and speaker. */
export function TalkControls({ endLabel, onEnd, onMute, onSpeaker }: TalkProps) {
  const [isMuted, setMuted] = useState(false);
  const [isLoud, setLoud] = useState(false);
  return (
    <Controls>
      <CallSwitch
        label={isMuted ? 'Unmute' : 'Mute'}
        name="Mute"
        icon={MicIcon}
        isOn={isMuted}
        onPress={() => {
          setMuted(!isMuted);
          onMute(!isMuted);
        }}
      />
      <Control kind="end" label={endLabel} onPress={onEnd} />
      {callSession.setLoudspeaker && (
        <CallSwitch
          label="Speaker"
          icon={SpeakerIcon}
          isOn={isLoud}
          onPress={() => {
            setLoud(!isLoud);
            onSpeaker(!isLoud);
          }}
        />
      )}
    </Controls>
  );
}

/** Rings and vibrates while a call waits for an answer, for as long as its page is in sight: elsewhere nothing stops it. */
export function useRinging(isRinging: boolean) {
  const seams = useContext(TileContext);
  const isHeard = isRinging && seams.visible === true;
  const ring = useEffectEvent((on: boolean) => {
    seams.onCallRing?.(on);
    if (on) vibrateRepeatedly(PULSE);
    else stopVibration();
  });
  useEffect(() => {
    if (!isHeard) return;
    ring(true);
    return () => ring(false);
  }, [isHeard]);
}

const useStyles = themedStyles((theme) => ({
  page: {
    ...StyleSheet.absoluteFill,
    zIndex: 10,
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 20,
    backgroundColor: theme.bg,
  },
  privacy: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  privacyText: { ...typography.small, lineHeight: 19, color: theme.textSecondary },
  controls: {
    width: '100%',
    maxWidth: 320,
    flexDirection: 'row',
    justifyContent: 'space-evenly',
    marginTop: 'auto',
  },
  control: { minWidth: 72, alignItems: 'center', gap: 8 },
  circle: { width: 68, height: 68, borderRadius: 34, alignItems: 'center', justifyContent: 'center' },
  hungUp: { transform: [{ rotate: '135deg' }] },
  toggle: {
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.border,
    backgroundColor: theme.surface,
  },
  on: { backgroundColor: theme.text },
  label: { ...typography.small, lineHeight: 18, textAlign: 'center', color: theme.text },
}));

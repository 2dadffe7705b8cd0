import { type ReactNode, type Ref, useContext, useEffect, useEffectEvent, useState, useSyncExternalStore } from 'react';
import { PanResponder, Pressable, Text, TextInput, View } from 'react-native';
import { showSecureAlert } from '#/ui/modal';
import { typography } from '#/ui/theme';
import { TileContext } from '../seams/tileSeams';
import { ClockIcon, MicIcon, OneTimeIcon, PhoneIcon, PlusIcon } from '../ui/icons';
import { useMessageDraft } from '../ui/messageDraft';
import { themedStyles, useTheme } from '../ui/ThemeProvider';
import { useT } from '../ui/text';
import { SendButton } from './SendButton';
import type { Attachments } from './useAttachments';
import { RecordingBar } from './voice/RecordingBar';
import { createRecorder, type Recorder } from './voice/recorder';
import { useIsInFront } from './voice/useIsInFront';

interface Props {
  /** The peer or group. Its unsent text is kept until the session ends. */
  thread: string;
  placeholder: string;
  field?: Ref<TextInput>;
  /** A group: texts are never one-time, and the return key begins a new line instead of sending. */
  isGroup?: boolean;
  onSend: (text: string) => void;
  onType?: () => void;
  /** Missing where calls are not possible. */
  call?: { label: string; place: () => void };
  attachments: Attachments;
  /** How long messages stay, and what changes that. */
  timer: { label: string | null; onPress: () => void };
  /** Lies over the end of the messages, so that they keep still while it comes and goes. */
  note?: ReactNode;
}

/** Where a message is written. Only this component reads the typed text, so a key press does not draw the thread again. */
export function Composer({
  thread,
  onSend,
  onType,
  isGroup = false,
  call,
  attachments,
  timer,
  note,
  placeholder,
  field,
}: Props) {
  const styles = useStyles();
  const { theme } = useTheme();
  const recorder = useRecorder(attachments);
  const { isRecording } = useSyncExternalStore(recorder.subscribe, recorder.get);
  const draft = useMessageDraft(thread);
  const text = draft.value;
  const hasText = text.trim() !== '';
  const showsOneTime = attachments.isOneTime && !(isGroup && hasText);

  // The one-time setting ends with the page. A text written for it must not come back as an ordinary draft.
  const leave = useEffectEvent(() => {
    if (attachments.isOneTime && !isGroup) draft.clear();
  });
  useEffect(() => () => leave(), []);

  const type = (next: string) => {
    draft.set(next);
    if (next !== '') onType?.();
  };
  const send = () => {
    // On a busy phone the last letters come together with the press, before they are drawn.
    const typed = draft.get().trim();
    if (!typed) return;
    onSend(typed);
    draft.clear();
  };

  return (
    <View style={styles.composer}>
      {!isRecording && note && <View style={styles.note}>{note}</View>}
      {(isGroup || !isRecording) && (showsOneTime || timer.label) && (
        <View style={styles.pills}>
          {showsOneTime && (
            <Pressable
              role="button"
              aria-label="One-time on, tap to turn off"
              onPress={() => attachments.setOneTime(false)}
              style={styles.pill}
            >
              <OneTimeIcon color={theme.accent} size={13} />
              <Text style={styles.pillText}>One-time ×</Text>
            </Pressable>
          )}
          {timer.label && (
            <Pressable
              role="button"
              aria-label="Disappearing on, tap to change"
              onPress={timer.onPress}
              style={styles.pill}
            >
              <ClockIcon color={theme.accent} size={13} />
              <Text style={styles.pillText}>Disappears · {timer.label}</Text>
            </Pressable>
          )}
        </View>
      )}
      <View style={styles.row}>
        {!isRecording && call && (
          <Pressable role="button" aria-label={call.label} onPress={call.place} style={styles.control}>
            <PhoneIcon color={theme.textSecondary} size={21} />
          </Pressable>
        )}
        {!isRecording && (
          <Pressable
            role="button"
            aria-label="Add to message"
            onPress={() => attachments.setSheetOpen(true)}
            style={styles.control}
          >
            <PlusIcon color={theme.textSecondary} size={20} />
          </Pressable>
        )}
        <TextInput
          ref={field}
          aria-label={placeholder}
          placeholder={placeholder}
          placeholderTextColor={theme.muted}
          multiline
          submitBehavior={isGroup ? 'newline' : 'submit'}
          // The browser's form of the field does not know `submitBehavior`.
          blurOnSubmit={!isGroup}
          returnKeyType={isGroup ? 'default' : 'send'}
          editable={!isRecording}
          value={text}
          onChangeText={type}
          onSubmitEditing={isGroup ? undefined : send}
          style={styles.input}
        />
        <RecordingBar recorder={recorder} />
        <View style={styles.slot}>
          <Microphone recorder={recorder} />
          {hasText && !isRecording && <SendButton onPress={send} />}
        </View>
      </View>
    </View>
  );
}

function useRecorder({ isOneTime, setOneTime, sendMedia }: Attachments): Recorder {
  const t = useT();
  const seams = useContext(TileContext);
  const [recorder] = useState(createRecorder);
  useEffect(() =>
    recorder.attach({
      start() {
        seams.startVoiceRecording?.();
        if (!seams.startVoiceRecording) {
          showSecureAlert(
            t('messages.conversation.voice_note'),
            t('messages.conversation.recording_voice_notes_needs_the'),
          );
        }
        return seams.startVoiceRecording !== undefined;
      },
      stop: async () => (await seams.stopVoiceRecording?.()) ?? null,
      cancel: () => seams.cancelVoiceRecording?.(),
      // The one-time setting applies to this note and is then turned off.
      prepareSend() {
        if (isOneTime) setOneTime(false);
        return (note) => (note ? sendMedia(note, isOneTime) : isOneTime && setOneTime(true));
      },
    }),
  );
  useEffect(() => recorder.close, [recorder]);
  const isInFront = useIsInFront();
  useEffect(() => {
    if (!isInFront) void recorder.interrupt();
  }, [isInFront, recorder]);
  return recorder;
}

/** Records while it is held. Activated by a screen reader, it starts a locked recording. */
function Microphone({ recorder }: { recorder: Recorder }) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const { isRecording, isArmed } = useSyncExternalStore(recorder.subscribe, recorder.get);
  const [gesture] = useState(() =>
    PanResponder.create({
      onStartShouldSetPanResponder: () => true,
      onStartShouldSetPanResponderCapture: () => true,
      onMoveShouldSetPanResponder: () => true,
      onPanResponderTerminationRequest: () => false,
      onPanResponderGrant: recorder.press,
      onPanResponderMove: (_, { dx, dy }) => recorder.move(dx, dy),
      onPanResponderRelease: recorder.release,
      onPanResponderTerminate: recorder.release,
    }),
  );
  const recordWithoutHolding = () => {
    recorder.press();
    recorder.move(0, -Number.MAX_SAFE_INTEGER);
  };
  return (
    <View
      {...gesture.panHandlers}
      accessible
      role="button"
      aria-label={t('messages.conversation.voice_note')}
      accessibilityActions={[{ name: 'activate' }]}
      onAccessibilityAction={recordWithoutHolding}
      style={[styles.mic, isRecording && styles.recording, isArmed && styles.armed]}
    >
      <MicIcon color={isRecording ? theme.accentInk : theme.textSecondary} size={21} />
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  composer: { borderTopWidth: 1, borderTopColor: theme.hairline, backgroundColor: theme.bar },
  note: { position: 'absolute', bottom: '100%', left: 7, marginBottom: 4 },
  pills: { flexDirection: 'row', flexWrap: 'wrap', gap: 8, paddingHorizontal: 12, paddingTop: 8 },
  pill: {
    minHeight: 36,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingHorizontal: 11,
    borderRadius: 18,
    borderWidth: 1,
    borderColor: theme.border,
    backgroundColor: theme.surface,
  },
  pillText: { flexShrink: 1, ...typography.small, lineHeight: 19, color: theme.text },
  row: { minHeight: 60, flexDirection: 'row', alignItems: 'flex-end', paddingHorizontal: 6, paddingVertical: 6 },
  control: { width: 44, height: 48, alignItems: 'center', justifyContent: 'center' },
  input: {
    outlineStyle: 'solid',
    outlineWidth: 0,
    flex: 1,
    minWidth: 0,
    minHeight: 44,
    maxHeight: 132,
    marginVertical: 2,
    paddingHorizontal: 15,
    paddingVertical: 11,
    ...typography.body,
    lineHeight: 22,
    color: theme.text,
    borderRadius: 22,
    backgroundColor: theme.surface,
  },
  slot: { width: 52, height: 48, alignItems: 'center', justifyContent: 'center' },
  mic: { width: 44, height: 44, borderRadius: 22, alignItems: 'center', justifyContent: 'center' },
  recording: { backgroundColor: theme.accent },
  armed: { backgroundColor: theme.failedBubble },
}));

import { useSyncExternalStore } from 'react';
import { Pressable, Text, View } from 'react-native';
import { typography } from '#/ui/theme';
import { LockIcon } from '../../ui/icons';
import { themedStyles, useTheme } from '../../ui/ThemeProvider';
import { useT } from '../../ui/text';
import { SendButton } from '../SendButton';
import type { Recorder } from './recorder';
import { elapsedTime, recordingBars } from './waveform';

/** Covers the composer while a note is recorded. Until the recording is locked, touches reach the microphone below. */
export function RecordingBar({ recorder }: { recorder: Recorder }) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const { isRecording, elapsed, isArmed, isLocked } = useSyncExternalStore(recorder.subscribe, recorder.get);
  if (!isRecording) return null;
  return (
    <View
      style={[styles.bar, isArmed && styles.armed, isLocked && styles.locked]}
      pointerEvents={isLocked ? 'auto' : 'none'}
    >
      <View style={styles.dot} />
      <Text role="timer" style={styles.time}>
        {elapsedTime(elapsed)}
      </Text>
      <View aria-hidden style={styles.strip}>
        {recordingBars(elapsed).map((height, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the bars keep their places.
          <View key={index} style={[styles.sound, { height: `${height}%` }]} />
        ))}
      </View>
      {isLocked ? (
        <>
          <Pressable role="button" onPress={recorder.cancelLocked} style={styles.cancel}>
            <Text style={styles.cancelLabel}>{t('messages.conversation.cancel')}</Text>
          </Pressable>
          <SendButton right={8} onPress={recorder.sendLocked} />
        </>
      ) : (
        <>
          <Text numberOfLines={1} style={[styles.hint, isArmed && styles.armedHint]}>
            {t(isArmed ? 'messages.conversation.release_to_cancel' : 'messages.conversation.slide_to_cancel')}
          </Text>
          <View aria-hidden style={styles.lock}>
            <LockIcon color={theme.muted} size={14} />
          </View>
        </>
      )}
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  bar: {
    position: 'absolute',
    top: 0,
    right: 0,
    bottom: 0,
    left: 0,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingLeft: 16,
    paddingRight: 60,
    backgroundColor: theme.bar,
  },
  armed: { backgroundColor: '#2a1219' },
  /** Its buttons take the place of the microphone. */
  locked: { zIndex: 1 },
  dot: { width: 9, height: 9, borderRadius: 5, backgroundColor: theme.accent },
  time: { ...typography.body, lineHeight: 21, fontVariant: ['tabular-nums'], color: theme.text },
  strip: { flex: 1, height: 22, flexDirection: 'row', alignItems: 'center', gap: 2, overflow: 'hidden' },
  sound: { width: 3, borderRadius: 2, backgroundColor: theme.accent },
  hint: { flexShrink: 1, ...typography.small, lineHeight: 19, color: theme.textSecondary },
  armedHint: { color: theme.accent },
  lock: {
    position: 'absolute',
    right: 14,
    top: -44,
    width: 32,
    height: 32,
    borderRadius: 16,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: theme.surface,
  },
  cancel: { minHeight: 48, justifyContent: 'center', paddingHorizontal: 8 },
  cancelLabel: { ...typography.bodyBold, lineHeight: 22, color: theme.textSecondary },
}));

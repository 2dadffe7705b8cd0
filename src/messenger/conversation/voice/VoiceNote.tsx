import { useContext, useEffect, useRef, useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { ignoreFailure } from '#/base/inBackground';
import { showSecureAlert } from '#/ui/modal';
import { typography } from '#/ui/theme';
import type { KeptMedia } from '../../chat/records';
import { useMedia } from '../../chat/useChat';
import { TileContext } from '../../seams/tileSeams';
import { PlayIcon, StopIcon } from '../../ui/icons';
import { themedStyles, useTheme } from '../../ui/ThemeProvider';
import { useT } from '../../ui/text';
import { useIsInFront } from './useIsInFront';
import { noteLength, waveformOf } from './waveform';

/** A voice note in its bubble: a tap plays it, another one stops it. */
export function VoiceNote({ media, out }: { media: KeptMedia; out: boolean }) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const { playVoiceNote, stopVoiceNote } = useContext(TileContext);
  const content = useMedia(media);
  const [isPlaying, setPlaying] = useState(false);
  const isOwnSound = useRef(false);
  const ink = out ? theme.bubbleOutText : theme.text;
  const played = out ? theme.bg : theme.accent;
  const idle = out ? 'rgba(23,20,28,0.4)' : theme.faint;

  // Behind a lock or a call there is no button that stops the note.
  const isInFront = useIsInFront();
  useEffect(() => {
    if (!isInFront) return;
    return () => {
      if (isOwnSound.current) stopVoiceNote?.();
    };
  }, [isInFront]);

  const play = async () => {
    if (!content || !playVoiceNote) return;
    setPlaying(true);
    isOwnSound.current = true;
    await playVoiceNote(content.mime, content.b64).catch(ignoreFailure);
    isOwnSound.current = false;
    setPlaying(false);
  };
  const press = () => {
    if (isPlaying) {
      stopVoiceNote?.();
      return setPlaying(false);
    }
    if (playVoiceNote) return void play();
    showSecureAlert(t('messages.voiceNote.voice_note'), t('messages.voiceNote.playing_voice_notes_needs_the'));
  };

  return (
    <View style={styles.note}>
      <Pressable
        role="button"
        aria-label={`${t('messages.voiceNote.voice_note')}, ${noteLength(media.durationMs)}`}
        aria-busy={content === undefined}
        disabled={!content}
        hitSlop={8}
        onPress={press}
        style={[styles.button, { borderColor: idle }, !content && styles.off]}
      >
        {isPlaying ? <StopIcon color={ink} /> : <PlayIcon color={ink} />}
      </Pressable>
      <View aria-hidden style={styles.bars}>
        {waveformOf(content?.b64 ?? '').map((height, index) => (
          <View
            // biome-ignore lint/suspicious/noArrayIndexKey: the bars keep their places.
            key={index}
            style={[styles.bar, { height: `${height}%`, backgroundColor: isPlaying ? played : idle }]}
          />
        ))}
      </View>
      <Text style={[styles.length, { color: ink }]}>{noteLength(media.durationMs)}</Text>
    </View>
  );
}

const useStyles = themedStyles(() => ({
  note: { minWidth: 196, minHeight: 44, flexDirection: 'row', alignItems: 'center', gap: 10 },
  button: {
    width: 36,
    height: 36,
    borderRadius: 18,
    borderWidth: 1.5,
    alignItems: 'center',
    justifyContent: 'center',
  },
  off: { opacity: 0.4 },
  bars: { flex: 1, height: 26, flexDirection: 'row', alignItems: 'center', gap: 1.5 },
  bar: { flex: 1, maxWidth: 3, borderRadius: 2 },
  length: { ...typography.caption, lineHeight: 17, fontVariant: ['tabular-nums'] },
}));

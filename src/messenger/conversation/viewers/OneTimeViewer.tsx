import { useContext, useEffect, useEffectEvent } from 'react';
import { Image, Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { ignoreFailure } from '#/base/inBackground';
import { BalancedText } from '#/platform/balancedText';
import { Dialog } from '#/ui/modal';
import { typography } from '#/ui/theme';
import type { ChatMedia } from '../../core/media';
import { dataUri } from '../../core/media';
import { useMessengerBack } from '../../navigation/useMessengerBack';
import { TileContext } from '../../seams/tileSeams';
import { themedStyles, useTheme } from '../../ui/ThemeProvider';
import { LongText } from '../rows/LongText';

/** The content of an opened one-time message. The stored message no longer has it. */
export type OneTimeView = { kind: 'photo' | 'voice'; media: ChatMedia } | { kind: 'text'; text: string };

export function OneTimeViewer({ view, onClose }: { view: OneTimeView; onClose: () => void }) {
  const styles = useStyles();
  const { theme } = useTheme();
  const { top, bottom } = useSafeAreaInsets();
  useMessengerBack(() => {
    onClose();
    return true;
  });
  return (
    <Dialog label="One-time view" style={[styles.cover, { paddingTop: top, paddingBottom: bottom }]}>
      <View style={styles.head}>
        <Text role="heading" style={styles.title}>
          One-time view · not saved
        </Text>
        <BalancedText style={styles.note}>
          Screenshots are blocked, but a photo of the screen is still possible.
        </BalancedText>
      </View>
      {view.kind === 'photo' && (
        <Image
          source={{ uri: dataUri(view.media.mime, view.media.b64) }}
          resizeMode="contain"
          style={styles.fill}
          alt="Photo"
        />
      )}
      {view.kind === 'text' && (
        <ScrollView contentContainerStyle={styles.page}>
          <LongText text={view.text} color={theme.text} style={styles.text} />
        </ScrollView>
      )}
      {view.kind === 'voice' && <PlaysOnce media={view.media} onEnd={onClose} />}
      <Pressable role="button" onPress={onClose} style={({ pressed }) => [styles.done, pressed && styles.pressed]}>
        <Text style={styles.doneLabel}>Done</Text>
      </Pressable>
    </Dialog>
  );
}

function PlaysOnce({ media, onEnd }: { media: ChatMedia; onEnd: () => void }) {
  const styles = useStyles();
  const { playVoiceNote, stopVoiceNote } = useContext(TileContext);
  const end = useEffectEvent(onEnd);
  const stop = useEffectEvent(() => stopVoiceNote?.());
  useEffect(() => {
    let isCurrent = true;
    playVoiceNote?.(media.mime, media.b64)
      .catch(ignoreFailure)
      .then(() => {
        if (isCurrent) end();
      });
    return () => {
      isCurrent = false;
      stop();
    };
  }, []);
  return (
    <View style={[styles.fill, styles.page]}>
      <Text style={styles.text}>Playing once…</Text>
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  cover: { ...StyleSheet.absoluteFill, zIndex: 3, backgroundColor: '#0b0a0e' },
  fill: { flex: 1 },
  head: { gap: 3, paddingHorizontal: 20, paddingVertical: 14 },
  title: { ...typography.bodyBold, lineHeight: 21, textAlign: 'center', color: theme.text },
  note: { ...typography.caption, lineHeight: 17, textAlign: 'center', color: theme.textSecondary },
  page: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', padding: 24 },
  text: { ...typography.h3, fontWeight: '400', lineHeight: 27, textAlign: 'center', color: theme.text },
  done: {
    minHeight: 50,
    alignSelf: 'center',
    justifyContent: 'center',
    marginVertical: 14,
    paddingHorizontal: 44,
    borderRadius: 25,
    backgroundColor: theme.surface,
  },
  pressed: { opacity: 0.7 },
  doneLabel: { ...typography.button, lineHeight: 22, color: theme.text },
}));

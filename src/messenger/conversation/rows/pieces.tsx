import type { ComponentType, ReactNode } from 'react';
import { Image, Pressable, Text, View } from 'react-native';
import { BalancedText } from '#/platform/balancedText';
import { longPress } from '#/ui/reader';
import { typography } from '#/ui/theme';
import { isVoiceNote } from '../../chat/conversations';
import type { KeptMedia } from '../../chat/records';
import { useMedia } from '../../chat/useChat';
import { dataUri } from '../../core/media';
import { EyeOffIcon, ImageIcon } from '../../ui/icons';
import { themedStyles, useTheme } from '../../ui/ThemeProvider';
import { useT } from '../../ui/text';
import { radius } from '../../ui/tokens';
import type { RowLayout } from '../threadRows';
import { VoiceNote } from '../voice/VoiceNote';
import { LongText } from './LongText';

// What the rows of one-to-one and group threads are made of.

const LONG_PRESS_MS = 350;

interface SystemLineProps {
  icon: ComponentType<{ color: string; size?: number }>;
  children: ReactNode;
  color?: string;
  onPress?: () => void;
}

/** A centred line between the messages. */
export function SystemLine({ icon: Icon, children, color, onPress }: SystemLineProps) {
  const styles = useStyles();
  const { theme } = useTheme();
  const ink = color ?? theme.muted;
  const line = (
    <BalancedText style={[styles.systemText, { color: ink }]}>
      <View style={styles.systemIcon}>
        <Icon color={ink} size={12} />
      </View>
      {children}
    </BalancedText>
  );
  if (!onPress) return <View style={styles.system}>{line}</View>;
  return (
    <Pressable
      role="button"
      onPress={onPress}
      style={({ pressed }) => [styles.system, styles.tappable, pressed && styles.pressed]}
    >
      {line}
    </Pressable>
  );
}

export function LinkWords({ children }: { children: string }) {
  const { theme } = useTheme();
  return <Text style={{ fontWeight: '600', color: theme.accent }}>{children}</Text>;
}

interface BubbleProps {
  out: boolean;
  place?: RowLayout['place'];
  hasFailed?: boolean;
  /** What a screen reader says of the message. */
  says: string;
  onPress?: () => void;
  onLongPress?: () => void;
  /** Names the long press. */
  action?: string;
  children: ReactNode;
}

/** The background of a message. Its corners on the sender's side are tighter towards other bubbles of its group. */
export function Bubble(props: BubbleProps) {
  const { out, place = 'single', hasFailed = false, says, onPress, onLongPress, action, children } = props;
  const styles = useStyles();
  const tightTop = place === 'mid' || place === 'last';
  const tightBottom = place === 'mid' || place === 'first';
  return (
    <Pressable
      role={onPress ? 'button' : 'article'}
      aria-label={says}
      delayLongPress={LONG_PRESS_MS}
      onPress={onPress}
      {...longPress(onLongPress, action)}
      style={[
        styles.bubble,
        out ? styles.own : styles.theirs,
        hasFailed && styles.failed,
        tightTop && (out ? { borderTopRightRadius: radius.bubbleTight } : { borderTopLeftRadius: radius.bubbleTight }),
        tightBottom &&
          (out ? { borderBottomRightRadius: radius.bubbleTight } : { borderBottomLeftRadius: radius.bubbleTight }),
      ]}
    >
      {children}
    </Pressable>
  );
}

interface ContentProps {
  text: string;
  out: boolean;
  media?: KeptMedia;
  isForwarded?: boolean;
  hasFailed?: boolean;
  /** A tap on the photo; without it the bubble takes the tap. */
  onPhoto?: (media: KeptMedia) => void;
  /** A long press on the photo, which the bubble around it does not get. */
  onHold?: () => void;
}

export function MessageContent({ text, out, media, isForwarded, hasFailed, onPhoto, onHold }: ContentProps) {
  const styles = useStyles();
  const { theme } = useTheme();
  const ink = hasFailed ? theme.failedBubbleText : out ? theme.bubbleOutText : theme.bubbleInText;
  return (
    <>
      {isForwarded && <Text style={[styles.forwarded, { color: out ? ink : theme.muted }]}>Forwarded</Text>}
      {media &&
        (isVoiceNote(media) ? (
          <VoiceNote media={media} out={out} />
        ) : (
          <Photo media={media} onOpen={onPhoto} onHold={onHold} />
        ))}
      {text !== '' && <LongText text={text} color={ink} style={styles.text} />}
    </>
  );
}

interface PhotoProps {
  media: KeptMedia;
  onOpen?: (media: KeptMedia) => void;
  onHold?: () => void;
}

function Photo({ media, onOpen, onHold }: PhotoProps) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const content = useMedia(media);
  const picture = content ? (
    // An image element draws it, whatever type the sender gave: it cannot run as a document.
    <Image
      source={{ uri: dataUri(content.mime, content.b64) }}
      style={styles.photo}
      alt={t('messages.preview.photo')}
    />
  ) : (
    <View style={styles.photo}>
      <ImageIcon color={theme.faint} size={30} />
    </View>
  );
  if (!onOpen || !content) return picture;
  return (
    <Pressable
      role="button"
      aria-label={t('messages.preview.photo')}
      delayLongPress={LONG_PRESS_MS}
      onPress={() => onOpen(media)}
      {...longPress(onHold)}
    >
      {picture}
    </Pressable>
  );
}

interface SealedProps {
  text: string;
  /** What a screen reader says of the message. */
  says: string;
  /** Only for incoming messages: own ones cannot be opened. */
  hint?: string;
  onPress?: () => void;
  children?: ReactNode;
}

/** An unopened one-time message. */
export function SealedCard({ text, says, hint, onPress, children }: SealedProps) {
  const styles = useStyles();
  const { theme } = useTheme();
  return (
    <Pressable
      role={onPress ? 'button' : 'article'}
      aria-label={says}
      disabled={!onPress}
      onPress={onPress}
      style={({ pressed }) => [styles.sealed, pressed && styles.pressed]}
    >
      {children}
      <View style={styles.sealedRow}>
        <EyeOffIcon color={theme.accent} size={15} />
        <Text style={styles.sealedText}>{text}</Text>
      </View>
      {hint && <Text style={styles.hint}>{hint}</Text>}
    </Pressable>
  );
}

const useStyles = themedStyles((theme) => ({
  system: { alignSelf: 'center', justifyContent: 'center', maxWidth: 290, paddingVertical: 6 },
  tappable: { minHeight: 48 },
  /** It stands in the first line, before the words. */
  systemIcon: { width: 18, height: 12, transform: [{ translateY: 2 }] },
  systemText: { ...typography.caption, lineHeight: 18, textAlign: 'center' },
  pressed: { opacity: 0.6 },
  bubble: { maxWidth: '100%', gap: 5, paddingHorizontal: 13, paddingVertical: 8, borderRadius: radius.bubble },
  own: { alignSelf: 'flex-end', backgroundColor: theme.bubbleOut },
  theirs: { alignSelf: 'flex-start', backgroundColor: theme.bubbleIn },
  failed: { backgroundColor: theme.failedBubble },
  text: { ...typography.body, lineHeight: 21 },
  forwarded: { ...typography.tiny, lineHeight: 16, fontStyle: 'italic', opacity: 0.8 },
  /** Closer to the edge of its bubble than a text. */
  photo: {
    width: 214,
    height: 214,
    marginHorizontal: -9,
    marginVertical: -4,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.card,
    backgroundColor: theme.surface2,
  },
  sealed: {
    minHeight: 48,
    justifyContent: 'center',
    gap: 3,
    paddingHorizontal: 14,
    paddingVertical: 10,
    borderRadius: radius.bubble,
    borderWidth: 1,
    borderStyle: 'dashed',
    borderColor: theme.accent,
  },
  sealedRow: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  sealedText: { flexShrink: 1, ...typography.body, lineHeight: 22, color: theme.text },
  hint: { ...typography.caption, lineHeight: 17, color: theme.textSecondary },
}));

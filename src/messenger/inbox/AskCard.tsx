import type { ReactNode } from 'react';
import { Pressable, Text, View } from 'react-native';
import { typography } from '#/ui/theme';
import type { ConversationSummary } from '../chat/records';
import { useChat } from '../chat/useChat';
import { useMessengerStack } from '../navigation/routes';
import { Avatar } from '../ui/Avatar';
import { ShoutIcon } from '../ui/icons';
import { avatarColor } from '../ui/people';
import { previewText } from '../ui/previews';
import { themedStyles, useTheme } from '../ui/ThemeProvider';
import { useT } from '../ui/text';
import { grid, radius } from '../ui/tokens';
import { useRemoval } from '../ui/useRemoval';
import { Time } from './parts';
import { stubOf } from './stubs';
import { useFace } from './useFace';

interface Props {
  request: ConversationSummary;
  /** Stands below the handle of a person without a saved name. */
  introduction?: string;
  /** Where the message comes from. */
  chip?: string | null;
  accept: string;
  block: string;
  avatarSize?: number;
  showsPhoto?: boolean;
}

/** The first message of a new person, to accept or to block. */
export function AskCard({ request, introduction, chip, accept, block, avatarSize = 40, showsPhoto = false }: Props) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const { navigate } = useMessengerStack();
  const { acceptRequest } = useChat();
  const { blockPeer } = useRemoval();
  const { userId, handle, colorIndex, shownAt } = request;
  const { name, label, photo } = useFace(request);
  const open = () => navigate('Conversation', { conversation: stubOf(request) });
  const sub = name ? handle : introduction;
  return (
    <AnswerCard>
      <Pressable role="button" onPress={open} style={({ pressed }) => [styles.top, pressed && styles.pressed]}>
        <Avatar
          label={label}
          color={avatarColor(colorIndex)}
          photo={showsPhoto ? photo : undefined}
          size={avatarSize}
        />
        <View style={styles.words}>
          <Text numberOfLines={1} style={styles.name}>
            {name ?? handle}
          </Text>
          {sub && (
            <Text numberOfLines={name ? 1 : 2} style={styles.sub}>
              {sub}
            </Text>
          )}
        </View>
        <Time at={shownAt} />
      </Pressable>
      {chip && (
        <View style={styles.chip}>
          <ShoutIcon color={theme.gold} size={10} />
          <Text style={styles.chipText}>{chip}</Text>
        </View>
      )}
      <Text numberOfLines={3} style={styles.preview}>
        {previewText(t, request.preview, request.previewKind)}
      </Text>
      <AnswerButtons
        person={name ?? handle}
        yes={accept}
        onYes={() => {
          acceptRequest(userId);
          open();
        }}
        no={block}
        onNo={() => blockPeer(userId)}
      />
    </AnswerCard>
  );
}

interface AnswerProps {
  /** Whose request it is: a screen reader finds the buttons of many in one list. */
  person: string;
  yes: string;
  onYes: () => void;
  no: string;
  onNo: () => void;
}

/** The frame of what waits for an answer. */
export function AnswerCard({ children }: { children: ReactNode }) {
  const styles = useStyles();
  return <View style={styles.card}>{children}</View>;
}

/** The two answers to a request or an invitation, side by side. */
export function AnswerButtons({ person, yes, onYes, no, onNo }: AnswerProps) {
  const styles = useStyles();
  return (
    <View style={styles.answers}>
      <Pressable
        role="button"
        aria-label={`${yes}, ${person}`}
        onPress={onYes}
        style={({ pressed }) => [styles.answer, styles.yes, pressed && styles.pressed]}
      >
        <Text style={[styles.answerLabel, styles.yesLabel]}>{yes}</Text>
      </Pressable>
      <Pressable
        role="button"
        aria-label={`${no}, ${person}`}
        onPress={onNo}
        style={({ pressed }) => [styles.answer, pressed && styles.pressed]}
      >
        <Text style={styles.answerLabel}>{no}</Text>
      </Pressable>
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  card: {
    gap: 10,
    marginHorizontal: grid.screenX,
    marginTop: 8,
    paddingHorizontal: grid.cardX,
    paddingVertical: grid.cardY,
    borderRadius: radius.card,
    borderWidth: 1,
    borderColor: theme.border,
    backgroundColor: theme.surface2,
  },
  pressed: { opacity: 0.7 },
  top: { minHeight: 44, flexDirection: 'row', alignItems: 'center', gap: 12 },
  words: { flex: 1 },
  name: { ...typography.bodyBold, lineHeight: 22, color: theme.text },
  sub: { ...typography.caption, lineHeight: 17, color: theme.textSecondary },
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    alignSelf: 'flex-start',
    gap: 5,
    maxWidth: '100%',
    paddingHorizontal: 8,
    paddingVertical: 3,
    borderRadius: 6,
    borderWidth: 1,
    borderColor: theme.goldBorder,
    backgroundColor: theme.goldBg,
  },
  chipText: {
    flexShrink: 1,
    ...typography.tiny,
    fontWeight: '600',
    lineHeight: 16,
    letterSpacing: 0.8,
    color: theme.gold,
  },
  preview: { ...typography.body, lineHeight: 22, color: theme.text },
  answers: { flexDirection: 'row', gap: 8 },
  answer: {
    flex: 1,
    minHeight: 48,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 8,
    borderRadius: radius.card,
    borderWidth: 1,
    borderColor: theme.border,
  },
  yes: { borderColor: theme.accent, backgroundColor: theme.accent },
  answerLabel: { ...typography.bodyBold, lineHeight: 22, textAlign: 'center', color: theme.text },
  yesLabel: { color: theme.accentInk },
}));

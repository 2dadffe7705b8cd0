import { Pressable, Text, View } from 'react-native';
import { useCrampedWindow } from '#/ui/frame';
import { typography } from '#/ui/theme';
import { useHasKeyboard } from '#/ui/useHasKeyboard';
import { useChat } from '../chat/useChat';
import { useMessengerStack } from '../navigation/routes';
import { ShoutIcon } from '../ui/icons';
import { themedStyles, useTheme } from '../ui/ThemeProvider';
import { fmtDayMonth, useLang, useT } from '../ui/text';
import { grid } from '../ui/tokens';
import { beginningOf } from './rows/LongText';

/** The card draws two lines. The peer's phone may send a subject of any length. */
const MOST_SHOWN = 300;

/** What a conversation is about: the Shout post that it answers, else a line that both people can change. */
export function PinCard({ peer, handle }: { peer: string; handle: string }) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const lang = useLang();
  const { navigate } = useMessengerStack();
  const card = useChat((chat) => chat.shoutCardFor(peer));
  const about = useChat((chat) => chat.subjectFor(peer));
  const isCramped = useCrampedWindow();
  const hasKeyboard = useHasKeyboard();

  // It would leave the messages no room.
  if (isCramped && hasKeyboard) return null;
  if (card) {
    return (
      <View style={[styles.card, styles.shout]}>
        <View style={styles.eyebrow}>
          <ShoutIcon color={theme.gold} size={11} />
          <Text style={[styles.eyebrowText, { color: theme.gold }]}>{t('messages.conversation.from_a_shout')}</Text>
        </View>
        {card.status === 'removed' ? (
          <Text style={styles.headline}>{t('messages.conversation.this_shout_was_removed')}</Text>
        ) : (
          <>
            <Text numberOfLines={2} style={styles.headline}>
              {card.headline}
            </Text>
            {card.status !== 'live' && (
              <Text style={styles.meta}>
                {t(card.status === 'expired' ? 'messages.conversation.expired' : 'messages.conversation.taken')}
              </Text>
            )}
          </>
        )}
      </View>
    );
  }
  if (about?.subject) {
    const { subject, by, ts } = about;
    return (
      <Pressable
        role="button"
        onPress={() => navigate('SetSubject', { peerId: peer, handle, current: subject })}
        style={({ pressed }) => [styles.card, pressed && styles.pressed]}
      >
        <Text style={styles.eyebrowText}>{t('messages.conversation.about')}</Text>
        <Text numberOfLines={2} style={styles.headline}>
          {beginningOf(subject, MOST_SHOWN)}
        </Text>
        <Text style={styles.meta}>
          {t('messages.conversation.set_by_v0_v1_tap', {
            v0: by === 'me' ? t('messages.conversation.by_you') : handle,
            v1: fmtDayMonth(ts, lang),
          })}
        </Text>
      </Pressable>
    );
  }
  return (
    <Pressable
      role="button"
      onPress={() => navigate('SetSubject', { peerId: peer, handle })}
      style={({ pressed }) => [styles.link, pressed && styles.pressed]}
    >
      <Text style={styles.linkText}>{t('messages.conversation.set_what_this_is_about')}</Text>
    </Pressable>
  );
}

const useStyles = themedStyles((theme) => ({
  card: {
    minHeight: 48,
    gap: 2,
    paddingHorizontal: grid.screenX,
    paddingVertical: 9,
    borderLeftWidth: 3,
    borderLeftColor: theme.border,
    backgroundColor: theme.surface2,
  },
  shout: { borderLeftColor: theme.gold },
  pressed: { opacity: 0.6 },
  eyebrow: { flexDirection: 'row', alignItems: 'center', gap: 5 },
  eyebrowText: { ...typography.tiny, fontWeight: '600', lineHeight: 16, letterSpacing: 0.8, color: theme.eyebrow },
  headline: { ...typography.body, fontWeight: '500', lineHeight: 22, color: theme.text },
  meta: { ...typography.tiny, lineHeight: 16, color: theme.textSecondary },
  link: { minHeight: 44, alignItems: 'center', justifyContent: 'center' },
  linkText: { ...typography.small, lineHeight: 19, color: theme.textSecondary },
}));

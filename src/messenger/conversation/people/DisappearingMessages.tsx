import { type RouteProp, useRoute } from '@react-navigation/native';
import { Pressable, Text, View } from 'react-native';
import { showSecureAlert } from '#/ui/modal';
import { typography } from '#/ui/theme';
import { useChat } from '../../chat/useChat';
import { type MessengerRoutes, useMessengerStack } from '../../navigation/routes';
import { AppHeader, Lead, Radio, Screen, ScrollView } from '../../ui/kit';
import { themedStyles } from '../../ui/ThemeProvider';
import { useT } from '../../ui/text';
import { radius } from '../../ui/tokens';
import { useRemoval } from '../../ui/useRemoval';
import { DISAPPEARING_OPTIONS } from '../timers';

/** How long the messages to one person stay on both phones. */
export function DisappearingMessages() {
  const styles = useStyles();
  const t = useT();
  const { goBack, popToTop } = useMessengerStack();
  const { peerId, handle } = useRoute<RouteProp<MessengerRoutes, 'DisappearingMessages'>>().params;
  const { setTimer } = useChat();
  const { deleteConversation } = useRemoval();
  const timer = useChat((chat) => chat.timerFor(peerId));

  const confirmWipe = () =>
    showSecureAlert(
      'Wipe this chat now?',
      `Deletes every message in your conversation with ${handle} from this phone. Instant, permanent, no way back.`,
      [
        { text: 'Cancel', style: 'cancel' },
        {
          text: 'Wipe now',
          style: 'destructive',
          onPress() {
            if (peerId) deleteConversation(peerId);
            popToTop();
          },
        },
      ],
    );

  return (
    <Screen>
      <AppHeader title={t('messages.conversationDetail.disappearing_messages_2')} onBack={goBack} />
      <ScrollView contentContainerStyle={styles.column}>
        <Text role="heading" style={styles.title}>
          {t('messages.conversationDetail.wipe_this_chat_automatically')}
        </Text>
        <Lead>{t('messages.conversationDetail.messages_you_send_in_this')}</Lead>
        <View role="radiogroup" style={styles.options}>
          {DISAPPEARING_OPTIONS.map(({ seconds, key }) => (
            <Pressable
              key={seconds}
              role="radio"
              aria-checked={timer === seconds}
              onPress={() => {
                if (peerId) setTimer(peerId, seconds);
              }}
              style={({ pressed }) => [styles.option, pressed && styles.pressed]}
            >
              <Text style={styles.optionLabel}>{t(key)}</Text>
              <Radio on={timer === seconds} />
            </Pressable>
          ))}
        </View>
        <Text style={styles.note}>
          This clears the message from their phone and yours when the time's up. It can't stop someone photographing the
          screen or writing it down.
        </Text>
        <Pressable
          role="button"
          onPress={confirmWipe}
          style={({ pressed }) => [styles.wipe, pressed && styles.pressed]}
        >
          <Text style={styles.wipeLabel}>Wipe this chat now</Text>
        </Pressable>
      </ScrollView>
    </Screen>
  );
}

const useStyles = themedStyles((theme) => ({
  column: { flexGrow: 1, paddingTop: 16, paddingBottom: 24 },
  title: { ...typography.h2, lineHeight: 30, marginHorizontal: 18, color: theme.text },
  options: { marginHorizontal: 18, marginTop: 16, borderRadius: radius.card, backgroundColor: theme.surface },
  option: {
    minHeight: 54,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingHorizontal: 16,
  },
  pressed: { opacity: 0.6 },
  optionLabel: { ...typography.body, lineHeight: 22, color: theme.text },
  note: {
    marginHorizontal: 18,
    marginTop: 16,
    padding: 14,
    ...typography.small,
    lineHeight: 20,
    borderRadius: radius.card,
    color: theme.textSecondary,
    backgroundColor: theme.surface2,
    overflow: 'hidden',
  },
  wipe: { minHeight: 50, alignItems: 'center', justifyContent: 'center', marginTop: 16 },
  wipeLabel: { ...typography.bodyBold, lineHeight: 21, color: theme.danger },
}));

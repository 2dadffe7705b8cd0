import { useEffect } from 'react';
import { FlatList, Text, View } from 'react-native';
import { BalancedText } from '#/platform/balancedText';
import { typography } from '#/ui/theme';
import type { ConversationSummary } from '../chat/records';
import { useChat } from '../chat/useChat';
import { useMessengerStack } from '../navigation/routes';
import { AppHeader, Lead, Screen, useBottomRoom } from '../ui/kit';
import { themedStyles } from '../ui/ThemeProvider';
import { useT } from '../ui/text';
import { AskCard } from './AskCard';

/** All requests that wait for an answer. No page leads here: people see them in `InboxList`. */
export function MessageRequestsScreen() {
  const styles = useStyles();
  const t = useT();
  const { goBack } = useMessengerStack();
  const room = useBottomRoom();
  const requests = useChat((chat) => chat.requests());
  return (
    <Screen isFullHeight>
      <AppHeader title={t('messages.messageRequests.message_requests')} onBack={goBack} />
      <FlatList
        data={requests}
        keyExtractor={({ userId }) => userId}
        renderItem={({ item }) => <Request request={item} />}
        ListHeaderComponent={
          requests.length > 0 ? <Lead>{t('messages.messageRequests.these_people_arent_in_your')}</Lead> : null
        }
        ListFooterComponent={
          requests.length > 0 ? <Lead>{t('messages.messageRequests.blocking_is_silent_theyre_never')}</Lead> : null
        }
        ListEmptyComponent={
          <View style={styles.empty}>
            <Text role="heading" style={styles.title}>
              {t('messages.messageRequests.no_requests')}
            </Text>
            <BalancedText style={styles.text}>
              {t('messages.messageRequests.when_someone_you_havent_added')}
            </BalancedText>
          </View>
        }
        contentContainerStyle={[styles.list, { paddingBottom: room + 24 }]}
      />
    </Screen>
  );
}

function Request({ request }: { request: ConversationSummary }) {
  const t = useT();
  const { refreshShout } = useChat();
  const card = useChat((chat) => chat.shoutCardFor(request.userId));
  useEffect(() => refreshShout(request.userId), [request.userId]);
  const chip =
    card &&
    (card.status === 'removed'
      ? t('messages.messageRequests.from_shout')
      : t('messages.messageRequests.from_shout_typelabel', { typeLabel: card.typeLabel }));
  return (
    <AskCard
      request={request}
      avatarSize={34}
      chip={chip}
      accept={t('messages.messageRequests.accept')}
      block={t('messages.messageRequests.block')}
    />
  );
}

const useStyles = themedStyles((theme) => ({
  list: { flexGrow: 1 },
  empty: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 10, padding: 32 },
  title: { ...typography.h3, lineHeight: 25, textAlign: 'center', color: theme.text },
  text: { ...typography.body, lineHeight: 22, textAlign: 'center', color: theme.textSecondary },
}));

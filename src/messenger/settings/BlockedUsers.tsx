import { useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { inBackground } from '#/base/inBackground';
import { BalancedText } from '#/platform/balancedText';
import { typography } from '#/ui/theme';
import { useChat } from '../chat/useChat';
import { useMessengerStack } from '../navigation/routes';
import { Avatar } from '../ui/Avatar';
import { blockedWhen } from '../ui/blockedWhen';
import { BlockIcon } from '../ui/icons';
import { AppHeader, Lead, Screen, ScrollView } from '../ui/kit';
import { Card, ListItem, Note } from '../ui/kit/rows';
import { avatarColor, colorFor, initialOf } from '../ui/people';
import { themedStyles, useTheme } from '../ui/ThemeProvider';
import { useLang, useT } from '../ui/text';

/** The blocked people, newest first. */
export function BlockedUsers() {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const lang = useLang();
  const { goBack } = useMessengerStack();
  const { unblock } = useChat();
  const blocked = useChat((chat) => chat.blockedList());
  const [now] = useState(Date.now);

  return (
    <Screen>
      <AppHeader title={t('messages.settingsDetail.blocked')} onBack={goBack} />
      {blocked.length === 0 ? (
        <View style={styles.empty}>
          <View style={styles.well}>
            <BlockIcon color={theme.muted} size={26} />
          </View>
          <Text role="heading" style={styles.title}>
            {t('messages.settingsDetail.no_one_blocked')}
          </Text>
          <BalancedText style={styles.text}>{t('messages.settingsDetail.anyone_you_block_shows_up')}</BalancedText>
        </View>
      ) : (
        <ScrollView contentContainerStyle={styles.column}>
          <Lead>{t('messages.settingsDetail.they_cant_message_you_and')}</Lead>
          <Card>
            {blocked.map(({ peerId, handle, blockedAt }) => (
              <ListItem
                key={peerId}
                icon={<Avatar label={initialOf(handle)} color={avatarColor(colorFor(peerId))} size={40} />}
                label={handle}
                sub={blockedWhen(blockedAt, now, t, lang)}
                right={
                  <Pressable
                    role="button"
                    aria-label={`${t('messages.settingsDetail.unblock')} ${handle}`}
                    onPress={() => inBackground(unblock(peerId))}
                    style={({ pressed }) => [styles.unblock, pressed && styles.pressed]}
                  >
                    <Text style={styles.unblockLabel}>{t('messages.settingsDetail.unblock')}</Text>
                  </Pressable>
                }
              />
            ))}
          </Card>
          <Note>{t('messages.settingsDetail.blocking_isnt_reporting_report_them')}</Note>
        </ScrollView>
      )}
    </Screen>
  );
}

const useStyles = themedStyles((theme) => ({
  column: { paddingBottom: 28 },
  empty: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 10, padding: 24 },
  well: {
    width: 60,
    height: 60,
    borderRadius: 18,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: theme.surface,
  },
  title: { ...typography.h3, lineHeight: 26, color: theme.text },
  text: { maxWidth: 360, ...typography.body, lineHeight: 22, textAlign: 'center', color: theme.textSecondary },
  unblock: { minHeight: 44, justifyContent: 'center', paddingLeft: 10 },
  unblockLabel: { ...typography.bodyBold, lineHeight: 22, color: theme.accent },
  pressed: { opacity: 0.6 },
}));

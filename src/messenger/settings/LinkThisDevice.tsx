import Ionicons from '@expo/vector-icons/Ionicons';
import { type ComponentProps, useContext, useEffect, useState } from 'react';
import { Text, View } from 'react-native';
import { ignoreFailure } from '#/base/inBackground';
import { typography } from '#/ui/theme';
import { useChat } from '../chat/useChat';
import { formatLinkCode, LINK_WINDOW_MS } from '../core/crypto/linkCode';
import { TileContext } from '../seams/tileSeams';
import { Header } from '../ui/Header';
import { Button, Screen } from '../ui/kit';
import { themedStyles, useTheme } from '../ui/ThemeProvider';
import { type MessagesKey, useT } from '../ui/text';
import { percent } from './devices';

const CODE_PAUSE_MS = Math.min(LINK_WINDOW_MS, 30_000);

interface Failure {
  icon: ComponentProps<typeof Ionicons>['name'];
  title: MessagesKey;
  text: MessagesKey;
  button: MessagesKey;
}

/** Shown on a device that asks to be linked. A phone never does. */
const LINK_FAILURES: Record<string, Failure | undefined> = {
  rejected: {
    icon: 'close-circle-outline',
    title: 'messages.link.fail_rejected_title',
    text: 'messages.link.fail_rejected_body',
    button: 'messages.link.try_again',
  },
  expired: {
    icon: 'time-outline',
    title: 'messages.link.fail_expired_title',
    text: 'messages.link.fail_expired_body',
    button: 'messages.link.new_code',
  },
  offline: {
    icon: 'cloud-offline-outline',
    title: 'messages.link.fail_offline_title',
    text: 'messages.link.fail_offline_body',
    button: 'messages.link.try_again',
  },
  limit: {
    icon: 'copy-outline',
    title: 'messages.link.fail_limit_title',
    text: 'messages.link.fail_limit_body',
    button: 'messages.link.ok',
  },
};

/** Replaces the messenger's pages while the history of another device is being received. */
export function LinkThisDevice() {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const { onClose, openNonce } = useContext(TileContext);
  const { linking } = useChat();
  const arriving = useChat((chat) => chat.backfillRecv);
  const failureKind: string | null = useChat((chat) => chat.linkFail);
  const [code, setCode] = useState<string | null>(null);

  useEffect(() => {
    let isCurrent = true;
    const ask = () => linking.myLinkCode().then((next) => isCurrent && setCode(next), ignoreFailure);
    void ask();
    const timer = setInterval(ask, CODE_PAUSE_MS);
    return () => {
      isCurrent = false;
      clearInterval(timer);
    };
  }, [linking]);

  // The user was asked to remove a device first. Opening the messenger again repeats the request.
  useEffect(() => {
    if (failureKind === 'limit') linking.retryLink();
  }, [openNonce]);

  const failure = failureKind && !arriving ? LINK_FAILURES[failureKind] : undefined;
  return (
    <Screen>
      <Header title={t('messages.header.messages')} />
      <View style={styles.body}>
        <View style={styles.tile}>
          <Ionicons aria-hidden name={failure?.icon ?? 'laptop-outline'} size={34} color={theme.accent} />
        </View>
        <Text role="heading" style={styles.title}>
          {t(failure?.title ?? 'messages.link.this_title')}
        </Text>
        {failure && <Text style={styles.text}>{t(failure.text)}</Text>}
        {arriving && (
          <Text style={styles.text}>
            {t('messages.link.receiving', { pct: percent(arriving.received, arriving.total) })}
          </Text>
        )}
        {!failure && !arriving && (
          <>
            <Text style={styles.text}>{t('messages.link.this_body')}</Text>
            <Text style={styles.code}>{code ? formatLinkCode(code) : '· · ·'}</Text>
            <Text style={styles.text}>{t('messages.link.code_hint')}</Text>
            <Text style={styles.text}>{t('messages.link.waiting')}</Text>
          </>
        )}
      </View>
      {failure && (
        <View style={styles.foot}>
          <Button
            label={t(failure.button)}
            onPress={() => (failureKind === 'limit' ? onClose?.() : linking.retryLink())}
          />
        </View>
      )}
    </Screen>
  );
}

const useStyles = themedStyles((theme) => ({
  body: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 12, padding: 24 },
  tile: {
    width: 72,
    height: 72,
    borderRadius: 20,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: theme.surface,
  },
  title: { ...typography.h2, lineHeight: 30, textAlign: 'center', color: theme.text },
  text: { maxWidth: 420, ...typography.body, lineHeight: 22, textAlign: 'center', color: theme.textSecondary },
  code: { fontSize: 32, lineHeight: 42, fontWeight: '700', letterSpacing: 3, color: theme.text },
  foot: { paddingBottom: 40 },
}));

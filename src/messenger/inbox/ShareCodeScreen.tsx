import { ActivityIndicator, Pressable, Text, View } from 'react-native';
import QRCode from 'react-native-qrcode-svg';
import { inBackground } from '#/base/inBackground';
import { shareLinkForCode } from '#/navigation';
import { BalancedText } from '#/platform/balancedText';
import { copyText } from '#/platform/clipboard';
import { shareText } from '#/platform/share';
import { showSecureAlert } from '#/ui/modal';
import { typography } from '#/ui/theme';
import { useMessengerStack } from '../navigation/routes';
import { AppHeader, Button, Form, Lead, Screen } from '../ui/kit';
import { NotLoaded } from '../ui/NotLoaded';
import { themedStyles, useTheme } from '../ui/ThemeProvider';
import { useT } from '../ui/text';
import { radius } from '../ui/tokens';
import { useShareCode } from './useShareCode';

type ShareCode = ReturnType<typeof useShareCode>;

/** The user's contact code, with which people who do not know the handle can send a request. */
export function ShareCodeScreen() {
  const styles = useStyles();
  const t = useT();
  const { goBack } = useMessengerStack();
  const own = useShareCode();
  return (
    <Screen>
      <AppHeader title={t('messages.shareCode.my_code')} onBack={goBack} />
      <Form style={styles.column}>
        <Lead>{t('messages.shareCode.show_this_to_their_phone')}</Lead>
        {(own.phase === 'loading' || own.phase === 'error') && (
          <NotLoaded
            error={own.phase === 'error' ? t('messages.shareCode.couldnt_reach_the_server_check') : null}
            retryLabel={t('messages.shareCode.try_again')}
            busy={own.isBusy}
            onRetry={own.retry}
          />
        )}
        {own.phase === 'needs' && (
          <>
            <Text role="heading" style={styles.title}>
              {t('messages.shareCode.your_code_isnt_on_this')}
            </Text>
            <Lead>{t('messages.shareCode.you_have_a_share_code')}</Lead>
            <CodeButton label={t('messages.shareCode.make_a_new_code_2')} isBusy={own.isBusy} onPress={own.mint} />
          </>
        )}
        {own.phase === 'ready' && own.code && <Code own={own} code={own.code} />}
      </Form>
    </Screen>
  );
}

interface CodeButtonProps {
  label: string;
  isBusy: boolean;
  onPress: () => Promise<void>;
}

function CodeButton({ label, isBusy, onPress }: CodeButtonProps) {
  const styles = useStyles();
  const { theme } = useTheme();
  if (!isBusy) return <Button label={label} onPress={() => void onPress()} />;
  return (
    <View style={styles.busy} aria-busy>
      <ActivityIndicator color={theme.accentInk} />
    </View>
  );
}

function Code({ own, code }: { own: ShareCode; code: string }) {
  const styles = useStyles();
  const t = useT();
  const link = shareLinkForCode(code);

  const copy = async () => {
    const isCopied = await copyText(link).then(
      () => true,
      () => false,
    );
    if (isCopied) {
      showSecureAlert(t('messages.shareCode.link_copied'), t('messages.shareCode.it_carries_only_your_code'));
    }
  };
  const confirm = () =>
    showSecureAlert(t('messages.shareCode.make_a_new_code'), t('messages.shareCode.the_old_one_stops_working'), [
      { text: 'Keep my code', style: 'cancel' },
      { text: 'Make new code', style: 'destructive', onPress: () => void own.mint() },
    ]);

  return (
    <>
      <View style={styles.card} accessible role="img" aria-label={t('messages.shareCode.my_code')}>
        <QRCode value={link} size={176} color="#17141c" backgroundColor="#efeae2" ecl="M" />
      </View>
      <Text style={styles.handle}>@{own.username ?? 'you'}</Text>
      <BalancedText style={styles.text}>{t('messages.shareCode.anyone_with_this_can_send')}</BalancedText>
      <View style={styles.row}>
        <View style={styles.half}>
          <Button kind="ghost" label={t('messages.shareCode.copy_link')} onPress={() => void copy()} />
        </View>
        <View style={styles.half}>
          <Button label={t('messages.shareCode.share')} onPress={() => inBackground(shareText(link))} />
        </View>
      </View>
      <Pressable
        role="button"
        aria-busy={own.isBusy}
        disabled={own.isBusy}
        onPress={confirm}
        style={({ pressed }) => [styles.renew, pressed && styles.pressed]}
      >
        <Text style={styles.renewTitle}>
          {t(own.isBusy ? 'messages.shareCode.working' : 'messages.shareCode.make_a_new_code_3')}
        </Text>
        <Text style={styles.renewText}>{t('messages.shareCode.the_old_one_stops_working_2')}</Text>
      </Pressable>
    </>
  );
}

const useStyles = themedStyles((theme) => ({
  column: { paddingBottom: 28 },
  title: { ...typography.h3, lineHeight: 26, marginHorizontal: 18, marginTop: 18, color: theme.text },
  busy: {
    minHeight: 50,
    alignItems: 'center',
    justifyContent: 'center',
    marginHorizontal: 18,
    marginTop: 12,
    borderRadius: radius.card,
    opacity: 0.6,
    backgroundColor: theme.accent,
  },
  card: {
    width: 208,
    height: 208,
    alignSelf: 'center',
    alignItems: 'center',
    justifyContent: 'center',
    marginTop: 18,
    borderRadius: 18,
    backgroundColor: '#efeae2',
  },
  handle: { ...typography.h2, lineHeight: 30, marginTop: 14, textAlign: 'center', color: theme.text },
  text: {
    ...typography.small,
    lineHeight: 19,
    marginHorizontal: 28,
    marginTop: 6,
    textAlign: 'center',
    color: theme.textSecondary,
  },
  row: { flexDirection: 'row', paddingHorizontal: 9, marginTop: 6 },
  half: { flex: 1, marginHorizontal: -9 },
  renew: {
    gap: 3,
    marginHorizontal: 18,
    marginTop: 20,
    padding: 15,
    borderRadius: radius.card,
    backgroundColor: theme.surface,
  },
  pressed: { opacity: 0.7 },
  renewTitle: { ...typography.bodyBold, lineHeight: 21, color: theme.accent },
  renewText: { ...typography.small, lineHeight: 19, color: theme.textSecondary },
}));

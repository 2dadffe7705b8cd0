/*
 * Draws the form in which a member explains why a report should be withdrawn. It holds no state
 * itself: the text, the open flag and the sending flag come from the `withdrawal` part of
 * `useReport`, and typing, closing and sending go back through the callbacks found there. Sending
 * stays disabled while the reason is blank after trimming, the same condition on which
 * `sendRequest` returns early.
 */
import { Text, View } from 'react-native';
import { useT } from '#/i18n';
import { ActionButton } from '#/ui/parts/ActionButton';
import { Sheet } from '#/ui/parts/Sheet';
import { TextArea } from '#/ui/parts/TextArea';
import { TextLink } from '#/ui/parts/TextLink';
import { themedStyles, typography } from '#/ui/theme';
import type { useReport } from './useReport';

/**
 * Counted on the text as typed, so spaces at its ends use up the allowance although `sendRequest`
 * trims them.
 */
const MAX_REASON = 1000;

/** Asks a moderator to take a report out of the searches. */
export function WithdrawalSheet(props: ReturnType<typeof useReport>['withdrawal']) {
  const { isAsking, setAsking, reason, setReason, isSending, send } = props;
  const styles = useStyles();
  const t = useT();
  // Does nothing while a request is under way, so the sheet stays until the outcome is known.
  // Closing changes the open flag and leaves the reason as it was.
  const close = () => {
    if (!isSending) setAsking(false);
  };
  return (
    <Sheet title={t('reportDetail.request_withdrawal')} isOpen={isAsking} onClose={close}>
      <Text role="heading" style={styles.title}>
        {t('reportDetail.request_withdrawal')}
      </Text>
      <Text style={styles.text}>{t('reportDetail.a_moderator_will_review_this')}</Text>
      <Text style={styles.label}>{t('reportDetail.why_are_you_withdrawing_this')}</Text>
      <TextArea
        autoFocus
        maxLength={MAX_REASON}
        aria-label={t('reportDetail.why_are_you_withdrawing_this')}
        placeholder={t('reportDetail.tell_the_moderator_why')}
        value={reason}
        onChangeText={setReason}
        style={styles.input}
      />
      <View>
        <ActionButton
          label={t('reportDetail.send_request')}
          busy={isSending}
          disabled={!reason.trim()}
          onPress={send}
        />
        <TextLink tone="quiet" label={t('reportDetail.cancel')} onPress={close} disabled={isSending} />
      </View>
    </Sheet>
  );
}

const useStyles = themedStyles((theme) => ({
  title: { ...typography.h2, color: theme.textPrimary },
  text: { ...typography.body, lineHeight: 23, color: theme.textSecondary },
  label: { ...typography.bodyBold, lineHeight: 22, color: theme.textPrimary },
  input: { backgroundColor: theme.background },
}));

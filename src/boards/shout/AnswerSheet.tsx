import { Text, View } from 'react-native';
import { useT } from '#/i18n';
import { ErrorBanner } from '#/ui/kit/ErrorBanner';
import { ActionButton } from '#/ui/parts/ActionButton';
import { Sheet } from '#/ui/parts/Sheet';
import { TextArea } from '#/ui/parts/TextArea';
import { radius, spacing, themedStyles, typography } from '#/ui/theme';
import type { ShoutType } from './client';
import { LONGEST_ANSWER } from './rules';
import { TypeTag } from './TypeTag';

const PLACEHOLDERS: Record<ShoutType, string | undefined> = {
  stay: 'Is the room still going?',
  partner: 'Are you still looking?',
  ask: undefined,
};

interface Props {
  text: string;
  onChangeText(text: string): void;
  onClose(): void;
  /** Takes the text without the blanks around it. */
  onSend(text: string): void;
  posterName: string;
  type: ShoutType;
  typeLabel: string;
  headline: string;
  error: string | null;
}

/** Writes the first message of a conversation with a shout's poster. */
export function AnswerSheet({ text, onChangeText, onClose, onSend, posterName, type, error, ...post }: Props) {
  const styles = useStyles();
  const t = useT();
  const title = t('answerSheet.answering', { name: posterName });
  const answer = text.trim();
  return (
    <Sheet
      title={title}
      isOpen
      onClose={onClose}
      footer={
        <>
          <ErrorBanner message={error} />
          <ActionButton
            icon="paper-plane"
            label={t('answerSheet.send_to_messages')}
            disabled={!answer}
            onPress={() => onSend(answer)}
          />
        </>
      }
    >
      <Text role="heading" style={styles.title}>
        {title}
      </Text>
      <View style={styles.quote}>
        <TypeTag>{post.typeLabel}</TypeTag>
        <Text style={styles.headline}>{post.headline}</Text>
      </View>
      <TextArea
        autoFocus
        value={text}
        onChangeText={onChangeText}
        maxLength={LONGEST_ANSWER}
        placeholder={PLACEHOLDERS[type]}
        aria-label={title}
        style={styles.answer}
      />
      <Text style={styles.note}>{t('answerSheet.privacy', { name: posterName })}</Text>
      <Text style={styles.note}>{t('answerSheet.press_send_and_this_becomes')}</Text>
    </Sheet>
  );
}

const useStyles = themedStyles((theme) => ({
  title: { ...typography.h3, lineHeight: 26, color: theme.textPrimary },
  quote: {
    gap: 2,
    paddingVertical: spacing.sm,
    paddingHorizontal: 14,
    borderLeftWidth: 3,
    borderColor: theme.accent,
    borderRadius: radius.sm,
    backgroundColor: theme.background,
  },
  headline: { ...typography.body, lineHeight: 22, color: theme.textPrimary },
  answer: { minHeight: 96 },
  note: { ...typography.small, lineHeight: 19, color: theme.textSecondary },
}));

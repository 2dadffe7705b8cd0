import { Text, View } from 'react-native';
import { useT } from '#/i18n';
import { Card } from '#/ui/kit';
import { ActionButton } from '#/ui/parts/ActionButton';
import { spacing, themedStyles, typography } from '#/ui/theme';
import type { AskedYouEntry } from './client';
import { PersonRow } from './PersonRow';
import { hasAccepted } from './rules';
import { Complaint, StatusLine } from './StatusLine';
import type { CircleState } from './useCircle';

interface Props extends Pick<CircleState, 'isBusy' | 'complaint' | 'sayYes' | 'notNow' | 'addBack'> {
  entry: AskedYouEntry;
  /** The user's own circle has no room left. */
  isFull: boolean;
  /** The person is in the user's own circle as well; undefined until that has been read. */
  isMutual: boolean | undefined;
}

/** One person who has asked the user into their three, with the ways to answer. */
export function AskedYou({ entry, isFull, isMutual, isBusy, complaint, sayYes, notNow, addBack }: Props) {
  const styles = useStyles();
  const t = useT();
  const name = entry.name || t('panic.member');
  const dismiss = () => notNow(entry.id);
  const isOpen = entry.state === 'invited';

  return (
    <Card style={styles.card}>
      <PersonRow
        name={name}
        photoUrl={entry.avatar_url}
        onRemove={hasAccepted(entry) ? dismiss : undefined}
        isRemoveOff={isBusy}
      >
        {isOpen ? (
          <Text style={styles.wish}>
            {t('yourThree.wants_you', { name: entry.username ? `@${entry.username}` : name })}
          </Text>
        ) : (
          <>
            {/* Many share a working name, and the button below gives one of them her address. */}
            {entry.username && <Text style={styles.wish}>@{entry.username}</Text>}
            <StatusLine tone="safe" text={`✓ ${t('yourThree.one_of_their_three')}`} />
          </>
        )}
      </PersonRow>
      {complaint?.id === entry.id && <Complaint text={complaint.text} />}
      {isOpen && (
        <View style={styles.choice}>
          <ActionButton
            label={t('yourThree.not_now')}
            tone="neutral"
            disabled={isBusy}
            onPress={dismiss}
            style={styles.half}
          />
          <ActionButton
            label={t('yourThree.say_yes')}
            disabled={isBusy}
            onPress={() => sayYes(entry.id)}
            style={styles.half}
          />
        </View>
      )}
      {!isOpen && isMutual === false && (
        <ActionButton
          label={isFull ? t('yourThree.three_full') : t('yourThree.add_to_your_three', { name })}
          tone="neutral"
          disabled={isFull || isBusy}
          onPress={() => addBack(entry.owner_id)}
        />
      )}
    </Card>
  );
}

const useStyles = themedStyles((theme) => ({
  card: { gap: 12 },
  wish: { ...typography.body, lineHeight: 22, color: theme.textSecondary },
  choice: { flexDirection: 'row', gap: spacing.sm },
  half: { flex: 1 },
}));

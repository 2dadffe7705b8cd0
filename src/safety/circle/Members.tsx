import { Text, View } from 'react-native';
import { useT } from '#/i18n';
import { Card } from '#/ui/kit';
import { showSecureAlert } from '#/ui/modal';
import { Waiting } from '#/ui/parts/Waiting';
import { spacing, themedStyles, typography } from '#/ui/theme';
import { OutOfDateNotice } from '../parts/OutOfDateNotice';
import type { CircleMember } from './client';
import { PersonRow } from './PersonRow';
import { hasAccepted } from './rules';
import { Complaint, StatusLine } from './StatusLine';
import type { CircleState } from './useCircle';

type Props = Pick<CircleState, 'members' | 'complaint' | 'remove' | 'reload'>;

export function Members({ members, complaint, remove, reload }: Props) {
  const styles = useStyles();
  const t = useT();
  const { value, hasFailed } = members;
  if (!value) {
    if (hasFailed) return <OutOfDateNotice isKnown={false} isLoading={members.isLoading} onRetry={reload} />;
    return (
      <View style={styles.wait}>
        <Waiting />
      </View>
    );
  }
  // A failed load does not mean that the circle is empty.
  if (value.length === 0 && hasFailed) return null;
  if (value.length === 0) return <Text style={styles.empty}>{t('yourThree.empty')}</Text>;
  return (
    <Card style={styles.list}>
      {value.map((member) => (
        <Member
          key={member.id}
          member={member}
          complaint={complaint?.id === member.id ? complaint.text : null}
          onRemove={() => remove(member.id)}
        />
      ))}
    </Card>
  );
}

interface MemberProps {
  member: CircleMember;
  /** Why she is still there. */
  complaint: string | null;
  onRemove: () => void;
}

function Member({ member, complaint, onRemove }: MemberProps) {
  const t = useT();
  const name = member.member_name?.trim() || t('panic.member');
  const isIn = hasAccepted(member);
  const isMutual = member.reciprocal_state === 'accepted';

  const confirm = () =>
    showSecureAlert(t('yourThree.remove_title', { name }), t('yourThree.remove_body', { name }), [
      { text: t('yourThree.remove_cancel'), style: 'cancel' },
      { text: t('yourThree.remove_confirm'), style: 'destructive', onPress: onRemove },
    ]);
  return (
    <PersonRow name={member.member_name} photoUrl={member.avatar_url} onRemove={confirm}>
      <View>
        {isIn ? (
          <StatusLine tone="safe" text={`✓ ${t(isMutual ? 'yourThree.each_others' : 'yourThree.in_your_three')}`} />
        ) : (
          <StatusLine tone="warn" text={t('yourThree.waiting_for_yes')} />
        )}
        {isIn && member.reachable !== true && (
          <StatusLine tone="dangerText" text={t('yourThree.state_accepted_unreachable')} />
        )}
        {complaint && <Complaint text={complaint} />}
      </View>
    </PersonRow>
  );
}

const useStyles = themedStyles((theme) => ({
  wait: { padding: spacing.lg },
  empty: { paddingVertical: spacing.md, ...typography.body, lineHeight: 22, color: theme.textSecondary },
  list: { gap: spacing.md },
}));

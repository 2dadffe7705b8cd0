/*
 * Shows an invitation to a group as a card with the inviter's handle, the number of members and
 * two answers. Joining and declining both go to the chat with the invite's id, and the card keeps
 * no state of its own.
 */
import { Text } from 'react-native';
import { typography } from '#/ui/theme';
import type { GroupInviteSummary } from '../chat/records';
import { useChat } from '../chat/useChat';
import { themedStyles } from '../ui/ThemeProvider';
import { AnswerButtons, AnswerCard } from './AskCard';

export function InviteCard({ invite: { id, owner, memberCount } }: { invite: GroupInviteSummary }) {
  const styles = useStyles();
  const { acceptGroupInvite, declineGroupInvite } = useChat();
  // The invite carries just the owner's id, so the handle is looked up in the chat. It serves both
  // the title and the answer buttons.
  const handle = useChat((chat) => chat.handleFor(owner));
  return (
    <AnswerCard>
      <Text numberOfLines={1} style={styles.title}>
        {handle} added you to a group
      </Text>
      <Text style={styles.text}>
        A group of {memberCount} people. Joining lets them see that you all know each other.
      </Text>
      <AnswerButtons
        person={handle}
        yes="Join"
        onYes={() => acceptGroupInvite(id)}
        no="Decline"
        onNo={() => declineGroupInvite(id)}
      />
    </AnswerCard>
  );
}

const useStyles = themedStyles((theme) => ({
  title: { ...typography.bodyBold, lineHeight: 21, color: theme.text },
  text: { ...typography.small, lineHeight: 19, color: theme.textSecondary },
}));

import Ionicons from '@expo/vector-icons/Ionicons';
import { useState } from 'react';
import { Pressable, ScrollView, Text, View } from 'react-native';
import { useAuth } from '#/api/AuthProvider';
import { ensureFullScreenIntentPermission } from '#/api/checkinNotification';
import { type TextKey, useT } from '#/i18n';
import { useSecureScreen, useStack } from '#/navigation';
import { InitialAvatar } from '#/ui/avatars';
import { type IconName, ScreenContainer, ScreenHeader } from '#/ui/frame';
import { Card } from '#/ui/kit';
import { useChange, useLoaded } from '#/ui/loading';
import { EmptyState } from '#/ui/parts/EmptyState';
import { Waiting } from '#/ui/parts/Waiting';
import { spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { HoldButton } from '../hold/HoldButton';
import { EqualRow } from '../parts/EqualRow';
import { OutOfDateNotice } from '../parts/OutOfDateNotice';
import { acceptInvite, declineInvite, getInvitations, type InvitationEntry } from './client';
import { Complaint } from './StatusLine';

/** The people who want the user in their three. */
export function InvitationScreen() {
  const styles = useStyles();
  const t = useT();
  const { token } = useAuth();
  const { goBack } = useStack();
  const { value: invitations, hasFailed, isLoading, reload, put } = useLoaded(getInvitations);
  const { isBusy, make } = useChange();
  const [complaint, setComplaint] = useState<{ id: string; text: string } | null>(null);
  useSecureScreen(true);

  const respond = async (id: string, isYes: boolean) => {
    if (!token) return;
    setComplaint(null);
    const answer = isYes ? acceptInvite : declineInvite;
    const outcome = await make(answer(token, id), `${isYes} ${id}`);
    if (!outcome) return;
    if (outcome.end === 'done') {
      put((invitations ?? []).filter((entry) => entry.id !== id));
      if (isYes) void ensureFullScreenIntentPermission();
    } else {
      setComplaint({ id, text: t('account.something_went_wrong') });
      // The invitation may be gone.
      await reload();
    }
  };

  return (
    <ScreenContainer>
      <ScreenHeader title={t('circleInvite.title')} onBack={goBack} />
      <ScrollView showsVerticalScrollIndicator={false} contentContainerStyle={styles.column}>
        {hasFailed && <OutOfDateNotice isKnown={!!invitations} isLoading={isLoading} onRetry={reload} />}
        {!invitations && !hasFailed && <Waiting />}
        {complaint && !invitations?.some(({ id }) => id === complaint.id) && (
          // It was withdrawn, or answered on another phone.
          <Complaint centred text={complaint.text} />
        )}
        {invitations?.length === 0 && !hasFailed && (
          <EmptyState icon="people-outline" title={t('circleInvite.empty')} />
        )}
        {invitations?.map((invitation) => (
          <Invitation
            key={invitation.id}
            invitation={invitation}
            isBusy={isBusy}
            complaint={complaint?.id === invitation.id ? complaint.text : null}
            onAnswer={(isYes) => respond(invitation.id, isYes)}
          />
        ))}
      </ScrollView>
    </ScreenContainer>
  );
}

const DUTIES: [icon: IconName, text: TextKey][] = [
  ['notifications-outline', 'circleInvite.you_alerted'],
  ['call-outline', 'circleInvite.you_may_call'],
  ['location-outline', 'circleInvite.you_get_address'],
];

interface InvitationProps {
  invitation: InvitationEntry;
  isBusy: boolean;
  /** Why the last answer did not go through. */
  complaint: string | null;
  onAnswer: (isYes: boolean) => void;
}

function Invitation({ invitation: { member_name }, isBusy, complaint, onAnswer }: InvitationProps) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  return (
    <Card style={styles.card}>
      <View style={styles.asker}>
        <InitialAvatar name={member_name || '?'} size={64} />
        <Text role="heading" style={styles.name}>
          {member_name?.trim() || t('panic.someone')}
        </Text>
        <Text style={styles.asks}>{t('circleInvite.asks')}</Text>
      </View>
      <EqualRow>
        {DUTIES.map(([icon, text]) => (
          <View key={text} style={styles.duty}>
            <Ionicons aria-hidden name={icon} size={22} color={theme.textSecondary} />
            <Text style={styles.caption}>{t(text)}</Text>
          </View>
        ))}
      </EqualRow>
      {complaint && <Complaint centred text={complaint} />}
      <HoldButton label={t('circleInvite.hold_accept')} tone="safe" onHold={() => onAnswer(true)} disabled={isBusy} />
      <Pressable
        role="button"
        disabled={isBusy}
        onPress={() => onAnswer(false)}
        style={({ pressed }) => [styles.decline, (pressed || isBusy) && styles.dim]}
      >
        <Text style={styles.declineLabel}>{t('circleInvite.decline')}</Text>
      </Pressable>
    </Card>
  );
}

const useStyles = themedStyles((theme) => ({
  column: { flexGrow: 1, gap: spacing.md, paddingVertical: spacing.md },
  card: { gap: spacing.md, paddingBottom: spacing.sm },
  asker: { alignItems: 'center', gap: spacing.xs },
  name: { ...typography.h2, marginTop: spacing.sm, textAlign: 'center', color: theme.textPrimary },
  asks: { ...typography.body, lineHeight: 22, textAlign: 'center', color: theme.textSecondary },
  duty: { paddingVertical: spacing.sm, alignItems: 'center', gap: 6 },
  caption: { ...typography.small, lineHeight: 19, textAlign: 'center', color: theme.textSecondary },
  decline: { minHeight: 48, alignItems: 'center', justifyContent: 'center' },
  declineLabel: { ...typography.bodyBold, color: theme.textSecondary },
  dim: { opacity: 0.5 },
}));

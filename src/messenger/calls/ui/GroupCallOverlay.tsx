import { ScrollView, Text, View } from 'react-native';
import { SaidText } from '#/ui/reader';
import { typography } from '#/ui/theme';
import { useChat } from '../../chat/useChat';
import { Avatar } from '../../ui/Avatar';
import { avatarColor, colorFor } from '../../ui/people';
import { themedStyles, useTheme } from '../../ui/ThemeProvider';
import { useMember } from '../../ui/useMember';
import { groupCallStatus } from '../callStatus';
import { CallPage, Control, Controls, PrivacyLine, TalkControls, useRinging } from './parts';

/** A call of a group, over everything in the messenger. */
export function GroupCallOverlay() {
  const phase = useChat((chat) => chat.groupCallState.phase);
  useRinging(phase === 'ringing');
  return phase === 'ringing' || phase === 'connected' ? <GroupCall isRinging={phase === 'ringing'} /> : null;
}

function GroupCall({ isRinging }: { isRinging: boolean }) {
  const styles = useStyles();
  const call = useChat((chat) => chat.groupCallState);
  const { groupId, participants, connected } = call;
  const name = useChat((chat) => chat.groupName(groupId ?? '')) || 'Group';
  return (
    <CallPage label={`Call of ${name}`} canLeave={!isRinging}>
      <Text role="heading" numberOfLines={1} style={styles.name}>
        {name}
      </Text>
      <SaidText style={styles.status}>{groupCallStatus(call)}</SaidText>
      <PrivacyLine />
      <ScrollView style={styles.people} contentContainerStyle={styles.grid}>
        {participants.map((user) => (
          <Participant key={user} user={user} isConnected={connected.includes(user)} isInCall={!isRinging} />
        ))}
      </ScrollView>
      <GroupControls isRinging={isRinging} />
    </CallPage>
  );
}

function Participant({ user, isConnected, isInCall }: { user: string; isConnected: boolean; isInCall: boolean }) {
  const styles = useStyles();
  const { theme } = useTheme();
  const { name, initial, photo } = useMember(user);
  return (
    <View style={styles.person}>
      <View style={[styles.ring, isConnected && { borderColor: theme.ok }]}>
        <Avatar label={initial} color={avatarColor(colorFor(user))} photo={photo} size={66} radius={20} />
      </View>
      <Text numberOfLines={1} style={styles.personName}>
        {name}
      </Text>
      {isInCall && (
        <Text style={[styles.leg, isConnected && { color: theme.ok }]}>
          {isConnected ? 'Connected' : 'Connecting…'}
        </Text>
      )}
    </View>
  );
}

function GroupControls({ isRinging }: { isRinging: boolean }) {
  const { joinGroupCall, hangupGroupCall, setGroupCallMuted, setGroupCallSpeaker } = useChat();
  if (isRinging) {
    return (
      <Controls>
        <Control kind="end" label="Decline" onPress={hangupGroupCall} />
        <Control kind="accept" label="Join" onPress={joinGroupCall} />
      </Controls>
    );
  }
  return (
    <TalkControls endLabel="Leave" onEnd={hangupGroupCall} onMute={setGroupCallMuted} onSpeaker={setGroupCallSpeaker} />
  );
}

const useStyles = themedStyles((theme) => ({
  name: { maxWidth: '100%', ...typography.h2, lineHeight: 30, color: theme.text },
  status: { ...typography.body, lineHeight: 22, color: theme.textSecondary },
  people: { flex: 1, alignSelf: 'stretch', marginVertical: 14 },
  grid: {
    flexGrow: 1,
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignContent: 'center',
    justifyContent: 'center',
    gap: 18,
  },
  person: { width: 96, alignItems: 'center', gap: 5 },
  ring: { padding: 3, borderRadius: 23, borderWidth: 2, borderColor: 'transparent' },
  personName: { maxWidth: '100%', ...typography.small, lineHeight: 19, color: theme.text },
  leg: { ...typography.caption, lineHeight: 17, color: theme.muted },
}));

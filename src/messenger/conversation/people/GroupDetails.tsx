import { type RouteProp, useRoute } from '@react-navigation/native';
import { useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { showSecureAlert } from '#/ui/modal';
import { typography } from '#/ui/theme';
import { useAuth } from '../../chat/AuthProvider';
import type { GroupRecord } from '../../chat/records';
import { useChat } from '../../chat/useChat';
import { MAX_GROUP_MEMBERS } from '../../core/crypto/groupRules';
import { type MessengerRoutes, useMessengerStack } from '../../navigation/routes';
import { Avatar } from '../../ui/Avatar';
import { ClockIcon, LockIcon } from '../../ui/icons';
import { AppHeader, Button, Form, Lead, Screen, SectionLabel, TextField } from '../../ui/kit';
import { Card, ListItem } from '../../ui/kit/rows';
import { initialOf } from '../../ui/people';
import { themedStyles, useTheme } from '../../ui/ThemeProvider';
import { fmtDayMonthShort } from '../../ui/text';
import { useMember } from '../../ui/useMember';
import { useRemoval } from '../../ui/useRemoval';
import { useGroupTimer } from '../useGroupTimer';

export function GroupDetails() {
  const styles = useStyles();
  const { goBack } = useMessengerStack();
  const { groupId } = useRoute<RouteProp<MessengerRoutes, 'GroupDetails'>>().params;
  const group = useChat((chat) => chat.groupFor(groupId));
  return (
    <Screen>
      <AppHeader title="Group" onBack={goBack} />
      {group ? (
        <Details group={group} />
      ) : (
        <View style={styles.gone}>
          <Text style={styles.goneText}>This group is no longer available.</Text>
        </View>
      )}
    </Screen>
  );
}

function Details({ group }: { group: GroupRecord }) {
  const styles = useStyles();
  const { theme } = useTheme();
  const { popToTop } = useMessengerStack();
  const { session } = useAuth();
  const chat = useChat();
  const { leaveGroup } = useRemoval();
  const { id, owner, members, createdAt } = group;
  const me = session?.userId ?? '';
  const isOwner = owner === me;
  const others = members.filter((member) => member !== me);
  const timer = useGroupTimer(id);
  const { name: ownerName } = useMember(owner);
  const known = useChat((reads) => reads.people().filter(({ userId }) => !members.includes(userId)));
  const canAdd = isOwner && members.length < MAX_GROUP_MEMBERS && known.length > 0;

  const confirmLeave = () =>
    showSecureAlert(
      isOwner ? 'Dissolve this group?' : 'Leave this group?',
      isOwner
        ? 'You are the owner, so leaving dissolves the group for everyone. Hand it over first if you want it to continue.'
        : 'You will stop receiving messages. Your name for the group and its history are removed from this phone.',
      [
        { text: 'Cancel', style: 'cancel' },
        {
          text: isOwner ? 'Dissolve' : 'Leave',
          style: 'destructive',
          onPress() {
            leaveGroup(id);
            popToTop();
          },
        },
      ],
    );

  return (
    <Form style={styles.column}>
      <View style={styles.top}>
        <View aria-hidden style={styles.cluster}>
          {others.slice(0, 4).map((member, index) => (
            <ClusterFace key={member} user={member} isFirst={index === 0} />
          ))}
        </View>
        <Text style={styles.created}>
          Created by {isOwner ? 'you' : ownerName} · {fmtDayMonthShort(createdAt, 'en')}
        </Text>
      </View>
      <GroupName group={id} />
      <SectionLabel>Settings</SectionLabel>
      <Card>
        <ListItem
          icon={<ClockIcon color={theme.muted} size={18} />}
          label="Disappearing messages"
          value={timer.label ?? 'Off'}
          onPress={timer.onPress}
        />
        <ListItem label="Who can add people" value="Only the owner" />
        <ListItem
          icon={<LockIcon color={theme.muted} size={18} />}
          label="Only verified people can join"
          value="Always on"
          isGood
        />
      </Card>
      <SectionLabel>Members</SectionLabel>
      <Card>
        {members.map((member) => (
          <Member
            key={member}
            group={id}
            user={member}
            isMe={member === me}
            isOwner={member === owner}
            canManage={isOwner && member !== me}
          />
        ))}
      </Card>
      <Lead>{'Each person is checked one to one. There is no single group verification.'}</Lead>
      {canAdd && (
        <>
          <SectionLabel>Add someone</SectionLabel>
          <Card>
            {known.map(({ userId, name, handle }) => (
              <ListItem
                key={userId}
                label={name ?? handle}
                right={<Text style={styles.manageLabel}>Add</Text>}
                onPress={() => chat.addToGroup(id, userId)}
              />
            ))}
          </Card>
        </>
      )}
      <Button kind="danger" label={isOwner ? 'Dissolve group' : 'Leave group'} onPress={confirmLeave} />
    </Form>
  );
}

function ClusterFace({ user, isFirst }: { user: string; isFirst: boolean }) {
  const styles = useStyles();
  const { initial, color, photo } = useMember(user);
  return (
    <View style={[styles.face, !isFirst && styles.nextFace]}>
      <Avatar label={initial} color={color} photo={photo} size={44} radius={13} />
    </View>
  );
}

/** The user's own name for the group. It stays on this phone. */
function GroupName({ group }: { group: string }) {
  const { nameGroup } = useChat();
  const shown = useChat((chat) => chat.groupName(group));
  const [name, setName] = useState(shown);
  return (
    <>
      <SectionLabel>Name (only you see this)</SectionLabel>
      <TextField
        aria-label="Group name"
        placeholder="Group name"
        autoCorrect={false}
        returnKeyType="done"
        value={name}
        // A phone does not tell of the lost focus when the page is left.
        onChangeText={(text) => {
          setName(text);
          nameGroup(group, text);
        }}
      />
    </>
  );
}

interface MemberProps {
  group: string;
  user: string;
  isMe: boolean;
  isOwner: boolean;
  canManage: boolean;
}

function Member({ group, user, isMe, isOwner, canManage }: MemberProps) {
  const styles = useStyles();
  const { theme } = useTheme();
  const { navigate } = useMessengerStack();
  const { name, initial, color, photo } = useMember(user);
  // The chat engine has no person record of its own user.
  const { session } = useAuth();
  const face = isMe
    ? { label: initialOf(session?.username ?? 'You'), photo: session?.photo }
    : { label: initial, photo };
  const handle = useChat((chat) => chat.handleFor(user));
  const isChecked = useChat((chat) => chat.safetyFor(user).state === 'checked');
  const manage = useManage(group, user, name);
  const state = isMe
    ? 'Verified · you'
    : isChecked
      ? 'Verified · safety words matched'
      : 'Verified · not matched with you yet';
  return (
    <View style={styles.member}>
      <Pressable
        role={isMe ? undefined : 'button'}
        disabled={isMe}
        onPress={() => navigate('VerifySafetyNumber', { handle, peerId: user })}
        style={({ pressed }) => [styles.memberMain, pressed && styles.pressed]}
      >
        <Avatar {...face} color={color} size={40} radius={13} />
        <View style={styles.fill}>
          <View style={styles.nameLine}>
            <Text numberOfLines={1} style={styles.name}>
              {isMe ? 'You' : name}
            </Text>
            {isOwner && <Text style={styles.tag}>Owner</Text>}
          </View>
          <Text style={[styles.state, !isMe && isChecked && { color: theme.ok }]}>{state}</Text>
        </View>
      </Pressable>
      {canManage && (
        <Pressable role="button" aria-label={`Manage ${name}`} onPress={manage} style={styles.manage}>
          <Text style={styles.manageLabel}>Manage</Text>
        </Pressable>
      )}
    </View>
  );
}

/** The owner's actions on another member, each with a confirmation. */
function useManage(group: string, user: string, name: string) {
  const { transferOwnership, removeFromGroup } = useChat();
  const confirmOwner = () =>
    showSecureAlert(
      'Make owner?',
      `${name} will manage this group. You become a regular member and can then leave without dissolving it.`,
      [
        { text: 'Cancel', style: 'cancel' },
        { text: 'Make owner', onPress: () => transferOwnership(group, user) },
      ],
    );
  const confirmRemoval = () =>
    showSecureAlert('Remove from group?', `${name} will no longer receive messages sent after this.`, [
      { text: 'Cancel', style: 'cancel' },
      { text: 'Remove', style: 'destructive', onPress: () => removeFromGroup(group, user) },
    ]);
  return () =>
    showSecureAlert(name, undefined, [
      { text: 'Make owner', onPress: confirmOwner },
      { text: 'Remove from group', style: 'destructive', onPress: confirmRemoval },
      { text: 'Cancel', style: 'cancel' },
    ]);
}

const useStyles = themedStyles((theme) => ({
  fill: { flex: 1 },
  gone: { flex: 1, alignItems: 'center', justifyContent: 'center', padding: 32 },
  goneText: { ...typography.body, lineHeight: 22, textAlign: 'center', color: theme.textSecondary },
  column: { paddingBottom: 28 },
  top: { alignItems: 'center', gap: 10, paddingTop: 16, paddingHorizontal: 24 },
  cluster: { flexDirection: 'row' },
  // The edge keeps two faces of the same colour apart.
  face: { padding: 2, borderRadius: 15, backgroundColor: theme.bg },
  nextFace: { marginLeft: -14 },
  created: { ...typography.small, lineHeight: 19, textAlign: 'center', color: theme.textSecondary },
  pressed: { opacity: 0.6 },
  member: { flexDirection: 'row', alignItems: 'center', backgroundColor: theme.surface },
  memberMain: { flex: 1, minHeight: 64, flexDirection: 'row', alignItems: 'center', gap: 12, padding: 12 },
  nameLine: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  name: { flexShrink: 1, ...typography.bodyBold, lineHeight: 21, color: theme.text },
  tag: {
    paddingHorizontal: 7,
    paddingVertical: 1,
    ...typography.tiny,
    lineHeight: 16,
    borderRadius: 6,
    color: theme.gold,
    backgroundColor: theme.goldBg,
    overflow: 'hidden',
  },
  state: { ...typography.small, lineHeight: 19, color: theme.muted },
  manage: { minHeight: 48, justifyContent: 'center', paddingHorizontal: 15 },
  manageLabel: { ...typography.bodyBold, lineHeight: 22, color: theme.accent },
}));

import { useRef, useState } from 'react';
import { FlatList, Pressable, StyleSheet, Text, View } from 'react-native';
import { AboveKeyboard } from '#/ui/parts/AboveKeyboard';
import { typography } from '#/ui/theme';
import type { PersonView } from '../../chat/records';
import { useChat } from '../../chat/useChat';
import { useMessengerStack } from '../../navigation/routes';
import { AppHeader, Button, Lead, Screen, SectionLabel, TextField } from '../../ui/kit';
import { themedStyles } from '../../ui/ThemeProvider';
import { radius } from '../../ui/tokens';

/** With the user there are five in a group at most. */
export const MAX_GROUP_PICK = 4;

export function CreateGroup() {
  const styles = useStyles();
  const { goBack, replace } = useMessengerStack();
  const { createGroup, nameGroup } = useChat();
  const people = useChat((chat) => chat.people());
  const [name, setName] = useState('');
  const [picks, setPicks] = useState<readonly string[]>([]);

  const toggle = (user: string) => {
    if (picks.includes(user)) setPicks(picks.filter((each) => each !== user));
    else if (picks.length < MAX_GROUP_PICK) setPicks([...picks, user]);
  };
  const hasCreated = useRef(false);
  const create = () => {
    const group = picks.length > 0 && !hasCreated.current ? createGroup([...picks]) : null;
    if (!group) return;
    hasCreated.current = true;
    if (name.trim()) nameGroup(group, name);
    replace('GroupThread', { groupId: group });
  };

  return (
    <Screen>
      <AppHeader title="New group" onBack={goBack} />
      <AboveKeyboard>
        <FlatList
          data={people}
          keyExtractor={({ userId }) => userId}
          keyboardShouldPersistTaps="handled"
          ListHeaderComponent={
            <>
              <Lead>{'People you already know, up to five'}</Lead>
              <SectionLabel>Name (only you see this)</SectionLabel>
              <TextField
                aria-label="Group name"
                placeholder="Group name"
                autoCorrect={false}
                value={name}
                onChangeText={setName}
              />
              <SectionLabel>{`Members ${picks.length > 0 ? `(${picks.length}/${MAX_GROUP_PICK})` : ''}`}</SectionLabel>
            </>
          }
          renderItem={({ item }) => (
            <Person person={item} isPicked={picks.includes(item.userId)} onPress={() => toggle(item.userId)} />
          )}
          ListEmptyComponent={<Lead>{'You can only add people you have talked to. Start a conversation first.'}</Lead>}
          contentContainerStyle={styles.list}
        />
        <View style={styles.foot}>
          <Button label="Create group" disabled={picks.length === 0} onPress={create} />
        </View>
      </AboveKeyboard>
    </Screen>
  );
}

function Person({ person, isPicked, onPress }: { person: PersonView; isPicked: boolean; onPress: () => void }) {
  const styles = useStyles();
  const { name, handle } = person;
  return (
    <Pressable
      role="checkbox"
      aria-checked={isPicked}
      onPress={onPress}
      style={({ pressed }) => [styles.person, pressed && styles.pressed]}
    >
      <View style={styles.fill}>
        <Text numberOfLines={1} style={styles.name}>
          {name ?? handle}
        </Text>
        {name && (
          <Text numberOfLines={1} style={styles.handle}>
            {handle}
          </Text>
        )}
      </View>
      <View style={[styles.mark, isPicked && styles.picked]}>{isPicked && <Text style={styles.tick}>✓</Text>}</View>
    </Pressable>
  );
}

const useStyles = themedStyles((theme) => ({
  fill: { flex: 1 },
  list: { flexGrow: 1, paddingBottom: 16 },
  person: {
    minHeight: 58,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    marginHorizontal: 18,
    paddingVertical: 8,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: theme.border,
  },
  pressed: { opacity: 0.6 },
  name: { ...typography.body, lineHeight: 22, color: theme.text },
  handle: { ...typography.small, lineHeight: 19, color: theme.muted },
  mark: {
    width: 24,
    height: 24,
    borderRadius: radius.card,
    borderWidth: 2,
    alignItems: 'center',
    justifyContent: 'center',
    borderColor: theme.border,
  },
  picked: { borderColor: theme.accent, backgroundColor: theme.accent },
  tick: { ...typography.small, fontWeight: '700', lineHeight: 17, color: theme.accentInk },
  foot: { paddingBottom: 12 },
}));

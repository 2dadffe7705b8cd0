import { useState } from 'react';
import { FlatList, Pressable, StyleSheet, Text, View } from 'react-native';
import type { PersonView } from '../chat/records';
import { useChat } from '../chat/useChat';
import { useMessengerStack } from '../root/routes';
import { PersonAddIcon, StarIcon } from '../ui/icons';
import { themedStyles, useTheme } from '../ui/ThemeProvider';
import { useLang, useT } from '../ui/text';
import { grid } from '../ui/tokens';
import { talkedWhen } from './dates';
import { Band, EmptyButton, EmptyPage, ListAvatar, SearchField, useListRoom } from './parts';
import { stubOfPerson } from './stubs';

type Item = { key: string; person: PersonView; hasLine: boolean } | { key: 'band' } | { key: 'none' };

function itemsOf(people: readonly PersonView[], typed: string): Item[] {
  const query = typed.trim().toLowerCase();
  const matches = people.filter(({ handle, name }) =>
    [handle, name].some((text) => text?.toLowerCase().includes(query) ?? false),
  );
  const rows = (isSaved: boolean): Item[] =>
    matches
      .filter(({ saved }) => saved === isSaved)
      .map((person, index) => ({ key: person.userId, person, hasLine: index > 0 }));
  const others = rows(false);
  if (matches.length === 0) return [{ key: 'none' }];
  return [...rows(true), ...(others.length > 0 ? [{ key: 'band' } as const, ...others] : [])];
}

/** Everybody the user has talked to, the saved ones first. */
export function PeopleList() {
  const styles = useStyles();
  const t = useT();
  const { navigate } = useMessengerStack();
  const room = useListRoom();
  const people = useChat((chat) => chat.people());
  const [typed, setTyped] = useState('');

  if (people.length === 0) {
    return (
      <EmptyPage
        icon={PersonAddIcon}
        title={t('messages.peopleList.nobody_yet')}
        text={t('messages.peopleList.everyone_you_talk_to_appears')}
      >
        <EmptyButton
          icon={PersonAddIcon}
          label={t('messages.peopleList.add_someone_by_handle')}
          onPress={() => navigate('Discovery')}
        />
      </EmptyPage>
    );
  }
  return (
    <FlatList
      data={itemsOf(people, typed)}
      keyExtractor={({ key }) => key}
      keyboardShouldPersistTaps="handled"
      ListHeaderComponent={
        <SearchField placeholder={t('messages.peopleList.search_your_contacts')} value={typed} onChange={setTyped} />
      }
      renderItem={({ item }) => {
        if ('person' in item) return <PersonRow person={item.person} hasLine={item.hasLine} />;
        if (item.key === 'band') return <Band title={t('messages.peopleList.talked_to')} />;
        return <Text style={styles.none}>{t('messages.peopleList.no_one_matches_that')}</Text>;
      }}
      contentContainerStyle={{ paddingBottom: room }}
    />
  );
}

function PersonRow({ person, hasLine }: { person: PersonView; hasLine: boolean }) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const lang = useLang();
  const { navigate } = useMessengerStack();
  const { userId, handle, name, initial, colorIndex, saved, safety, lastTalkedAt } = person;
  const photo = useChat((chat) => chat.photoFor(userId));
  return (
    <Pressable
      role="button"
      onPress={() => navigate('ContactInfo', { conversation: stubOfPerson(person) })}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      {hasLine && <View style={styles.line} />}
      <ListAvatar
        label={initial}
        colorIndex={colorIndex}
        photo={photo}
        shield={safety === 'checked' ? theme.ok : theme.muted}
      />
      <View style={styles.words}>
        <Text numberOfLines={1} style={[styles.name, !name && styles.handleName]}>
          {name ?? handle}
        </Text>
        <Text numberOfLines={1} style={styles.sub}>
          {name ? handle : talkedWhen(t, lastTalkedAt, lang)}
        </Text>
      </View>
      {saved && <StarIcon color={theme.accent} />}
    </Pressable>
  );
}

const useStyles = themedStyles((theme) => ({
  row: {
    minHeight: 68,
    flexDirection: 'row',
    alignItems: 'center',
    gap: grid.gutter,
    paddingHorizontal: grid.screenX,
    paddingVertical: grid.rowY,
  },
  pressed: { backgroundColor: theme.surface2 },
  line: {
    position: 'absolute',
    top: 0,
    right: 0,
    left: grid.screenX + grid.hairlineInset,
    height: StyleSheet.hairlineWidth,
    backgroundColor: theme.border,
  },
  words: { flex: 1, gap: 2 },
  name: { fontSize: 15.5, lineHeight: 21, fontWeight: '600', color: theme.text },
  handleName: { color: theme.textSecondary },
  sub: { fontSize: 13, lineHeight: 18, color: theme.muted },
  none: { padding: 28, fontSize: 14, lineHeight: 20, textAlign: 'center', color: theme.textSecondary },
}));

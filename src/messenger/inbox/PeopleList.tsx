import { useState } from 'react';
import { Keyboard, Text } from 'react-native';
import { LongList } from '#/ui/parts/LongList';
import { typography } from '#/ui/theme';
import type { PersonView } from '../chat/records';
import { useChat } from '../chat/useChat';
import { useMessengerStack } from '../navigation/routes';
import { PersonAddIcon, StarIcon } from '../ui/icons';
import { SearchField } from '../ui/SearchField';
import { themedStyles, useTheme } from '../ui/ThemeProvider';
import { useLang, useT } from '../ui/text';
import { useToday } from '../ui/useToday';
import { talkedWhen } from './dates';
import { ListRow, RowPreview, RowTitle } from './ListRow';
import { Band, EmptyButton, EmptyPage, ListAvatar, useListRoom } from './parts';
import { stubOfPerson } from './stubs';

type Item = { id: string; person: PersonView; hasLine: boolean } | { id: 'band' } | { id: 'none' };

function itemsOf(people: readonly PersonView[], typed: string): Item[] {
  const query = typed.trim().toLowerCase();
  const matches = people.filter(({ handle, name }) =>
    [handle, name].some((text) => text?.toLowerCase().includes(query) ?? false),
  );
  const rows = (isSaved: boolean): Item[] =>
    matches
      .filter(({ saved }) => saved === isSaved)
      .map((person, index) => ({ id: person.userId, person, hasLine: index > 0 }));
  const others = rows(false);
  if (matches.length === 0) return [{ id: 'none' }];
  return [...rows(true), ...(others.length > 0 ? [{ id: 'band' } as const, ...others] : [])];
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
    <LongList
      items={itemsOf(people, typed)}
      keyboardShouldPersistTaps="handled"
      onScrollBeginDrag={Keyboard.dismiss}
      ListHeaderComponent={
        <SearchField placeholder={t('messages.peopleList.search_your_contacts')} value={typed} onChange={setTyped} />
      }
      renderItem={(item) => {
        if ('person' in item) return <PersonRow person={item.person} hasLine={item.hasLine} />;
        if (item.id === 'band') return <Band title={t('messages.peopleList.talked_to')} />;
        return <Text style={styles.none}>{t('messages.peopleList.no_one_matches_that')}</Text>;
      }}
      contentContainerStyle={{ paddingBottom: room }}
    />
  );
}

function PersonRow({ person, hasLine }: { person: PersonView; hasLine: boolean }) {
  const { theme } = useTheme();
  const t = useT();
  const lang = useLang();
  const today = useToday();
  const { navigate } = useMessengerStack();
  const { userId, handle, name, initial, colorIndex, saved, safety, lastTalkedAt } = person;
  const photo = useChat((chat) => chat.photoFor(userId));
  return (
    <ListRow
      avatar={
        <ListAvatar
          label={initial}
          colorIndex={colorIndex}
          photo={photo}
          shield={safety === 'checked' ? theme.ok : theme.muted}
        />
      }
      hasLine={hasLine}
      end={saved && <StarIcon color={theme.accent} />}
      onPress={() => navigate('ContactInfo', { conversation: stubOfPerson(person) })}
    >
      <RowTitle name={name} handle={name ? undefined : handle} />
      <RowPreview text={name ? handle : talkedWhen(t, lastTalkedAt, lang, today)} />
    </ListRow>
  );
}

const useStyles = themedStyles((theme) => ({
  none: { padding: 28, ...typography.body, lineHeight: 22, textAlign: 'center', color: theme.textSecondary },
}));

import { useState } from 'react';
import { FlatList, Keyboard, Pressable, Text, View } from 'react-native';
import { IconField } from '#/ui/kit';
import { SaidText } from '#/ui/reader';
import { radius, themedStyles, typography } from '#/ui/theme';
import { type CodeDocument, GOLD, GOLD_BRIGHT, sectionNumber } from './documents';
import { inkOf } from './look';
import { type CodeSearchResult, findSections, isSearching, queryOf, searchIndexOf } from './searching';

interface Props {
  cachedDocs: readonly CodeDocument[];
  /** How many documents there are; null while the list has not come. */
  totalDocs: number | null;
  onOpenResult(docId: string, index: number): void;
  bottomInset?: number;
}

const count = (number: number, word: string) => `${number} ${word}${number === 1 ? '' : 's'}`;

/** Finds sections among the documents on this phone. */
export function Search({ cachedDocs, totalDocs, onOpenResult, bottomInset = 0 }: Props) {
  const styles = useStyles();
  const [typed, setTyped] = useState('');
  const index = searchIndexOf(cachedDocs);
  const query = queryOf(typed);
  const results = findSections(index, query);
  return (
    <View style={styles.page}>
      <IconField
        icon="search"
        placeholder="Search all six documents…"
        value={typed}
        onChangeText={setTyped}
        autoFocus
        autoCorrect={false}
        returnKeyType="search"
      />
      {isSearching(query) && (
        <SaidText says={count(results.length, 'result')} style={styles.count}>
          {`${count(results.length, 'result')} · search covers the ${count(cachedDocs.length, 'document')} you've opened on this phone`}
        </SaidText>
      )}
      <FlatList
        data={results}
        keyExtractor={({ docId, index }) => `${index} ${docId}`}
        renderItem={({ item }) => <Result result={item} onOpen={onOpenResult} />}
        initialNumToRender={8}
        style={styles.list}
        contentContainerStyle={{ paddingTop: 12, paddingBottom: bottomInset }}
        showsVerticalScrollIndicator={false}
        keyboardShouldPersistTaps="handled"
        // The last results would stay behind the keyboard.
        keyboardDismissMode="on-drag"
        ListFooterComponent={<Text style={styles.note}>{noteOn(cachedDocs.length, totalDocs)}</Text>}
      />
    </View>
  );
}

function noteOn(stored: number, total: number | null) {
  const missing = total === null ? null : total - stored;
  return [
    "A document is searchable once you've opened it.",
    missing !== null && (missing > 0 ? `${missing} not yet opened on this phone.` : 'All documents opened.'),
    'The crisis card is built into the app and needs no signal, ever.',
  ]
    .filter(Boolean)
    .join(' ');
}

function Result({ result, onOpen }: { result: CodeSearchResult; onOpen: Props['onOpenResult'] }) {
  const styles = useStyles();
  const { docId, docTitle, index, label, snippet } = result;
  return (
    <Pressable
      role="button"
      onPress={() => {
        Keyboard.dismiss();
        onOpen(docId, index);
      }}
      style={({ pressed }) => [styles.card, pressed && styles.pressed]}
    >
      <Text style={styles.place}>{`${docTitle} · ${sectionNumber(index)} ${label}`}</Text>
      <Text style={styles.snippet} numberOfLines={3}>
        {snippet.pre}
        <Text style={styles.match}>{snippet.match}</Text>
        {snippet.post}
      </Text>
    </Pressable>
  );
}

const useStyles = themedStyles((theme) => ({
  page: { flex: 1 },
  count: { ...typography.caption, lineHeight: 17, marginTop: 10, color: theme.textSecondary },
  list: { flex: 1 },
  card: {
    gap: 4,
    marginBottom: 10,
    paddingHorizontal: 14,
    paddingVertical: 12,
    borderWidth: 1,
    borderRadius: radius.md,
    borderColor: theme.border,
    backgroundColor: theme.surface,
  },
  pressed: { opacity: 0.7 },
  place: { ...typography.caption, lineHeight: 17, color: inkOf(GOLD, theme) },
  snippet: { fontSize: 14, lineHeight: 21, color: theme.textSecondary },
  match: { fontWeight: '700', color: inkOf(GOLD_BRIGHT, theme) },
  note: { ...typography.caption, lineHeight: 18, paddingVertical: 8, color: theme.textSecondary },
}));

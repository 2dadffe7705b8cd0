/*
 * Draws the handbook's entry screen from the state it is given and sends every tap back through
 * `actions`, keeping no state of its own. With at least one document it shows the view named by
 * state.view; with none it shows why there are none. `listed` tells whether the list has loaded,
 * separately from whether there are documents, so stored ones can be read while loading still runs
 * or has failed. The crisis card can be reached from the library and from the screen without
 * documents.
 */
import type { ReactNode } from 'react';
import { ActivityIndicator, ScrollView, Text, View } from 'react-native';
import { useT } from '#/i18n';
import { FOOTER_GAP, ScreenContainer, ScreenHeader } from '#/ui/frame';
import { LoadFailure } from '#/ui/parts/LoadFailure';
import { RetryBox } from '#/ui/parts/RetryBox';
import { Waiting } from '#/ui/parts/Waiting';
import { spacing, themedStyles, typography } from '#/ui/theme';
import { Constellation } from './Constellation';
import { CrisisRow } from './CrisisRow';
import { GOLD } from './documents';
import { documentsOf, type Handbook, type HandbookState } from './handbook';
import { Library } from './Library';
import { inkOf, SERIF } from './look';
import { Search } from './Search';

interface Props {
  state: HandbookState;
  /**
   * Taken from Handbook itself, so a changed action shows up here as a type error.
   */
  actions: Handbook['actions'];
}

/** The handbook's documents, as a list, as a constellation or searched. */
export function Home({ state, actions }: Props) {
  const styles = useStyles();
  const t = useT();
  const { view, listed } = state;
  // Can be true before `listed` is set, because stored documents count as well.
  const hasDocuments = documentsOf(state).length > 0;
  // Sets both the icon and the target of the second header button: the constellation offers the
  // way to the library, while the library and the search both offer the way to the constellation.
  const isConstellation = view === 'const';
  // Back exists in the search alone and returns to the library; the other two views stand side by
  // side and have nothing to go back to. The header buttons wait for documents or a loaded list,
  // so a first load that is running or has failed shows none.
  return (
    <ScreenContainer edges={['top']} homeBar style={styles.page}>
      <ScreenHeader
        title={t('theCode.the_code')}
        onBack={view === 'search' ? () => actions.show('library') : undefined}
        rightActions={
          hasDocuments || listed
            ? [
                { icon: 'search', onPress: () => actions.show('search'), accessibilityLabel: t('theCode.search') },
                {
                  icon: isConstellation ? 'list' : 'sparkles-outline',
                  onPress: () => actions.show(isConstellation ? 'library' : 'const'),
                  accessibilityLabel: t('theCode.constellation'),
                },
              ]
            : []
        }
      />
      {hasDocuments ? <CurrentView state={state} actions={actions} /> : <NoDocuments state={state} actions={actions} />}
    </ScreenContainer>
  );
}

/**
 * The order of the cases matters. A loaded list without documents gives the "being prepared" text,
 * even if an error is set. Then comes waiting, which also covers the moment before loading has
 * begun, when isLoading is false and there is no error yet; without `!error` that moment would
 * show an empty failure. During a retry isLoading wins over the old error.
 */
function NoDocuments({ state, actions }: Props) {
  const styles = useStyles();
  const t = useT();
  const { listed, isLoading, error } = state;
  return (
    <>
      {listed ? (
        <Text style={styles.prepared}>{t('theCode.the_code_is_being_prepared')}</Text>
      ) : isLoading || !error ? (
        <Waiting color={GOLD} />
      ) : (
        // On a low phone it scrolls: the way to the crisis card stays whole above the tab bar.
        <ScrollView contentContainerStyle={styles.failure}>
          <LoadFailure tone="gold" message={error} retryLabel={t('theCode.try_again')} onRetry={actions.load} />
        </ScrollView>
      )}
      <CrisisRow onPress={actions.showCrisis} />
    </>
  );
}

/** The spinner or the error above the stored documents, until the list has loaded. */
function ListState({ state, actions }: Props) {
  const styles = useStyles();
  const { listed, isLoading, error } = state;
  // RetryBox is given `error` as it is, with or without a message, until the list has loaded.
  // After that both children go and the empty view keeps its minimum height.
  return (
    <View style={styles.listState}>
      {!listed && isLoading && <ActivityIndicator size="small" color={GOLD} accessibilityLabel="Loading" />}
      {!listed && <RetryBox message={error} onRetry={actions.load} />}
    </View>
  );
}

function CurrentView({ state, actions }: Props): ReactNode {
  const styles = useStyles();
  const t = useT();
  const { view, progress, last, listed, stored } = state;
  const docs = documentsOf(state);
  // Made once for all three views. The library and the constellation scroll it along with their
  // content, while in the search it stays above the results.
  const listState = <ListState state={state} actions={actions} />;
  switch (view) {
    case 'library':
      // Choosing a document leads to its overview first, but continuing opens the reader at the
      // stored section. `last` can be null, hence the check before its fields are read.
      return (
        <Library
          docs={docs}
          lastDoc={last}
          progress={progress}
          onSelect={actions.showOverview}
          onContinue={() => last && actions.open(last.docId, last.index)}
          onCrisis={actions.showCrisis}
        >
          {listState}
        </Library>
      );
    case 'search':
      // totalDocs is null until the list has loaded, which keeps "not known yet" apart from a list
      // of 0 documents.
      return (
        <View style={styles.search}>
          {listState}
          <Search
            cachedDocs={stored}
            totalDocs={listed?.length ?? null}
            onOpenResult={actions.open}
            bottomInset={FOOTER_GAP}
          />
        </View>
      );
    case 'const':
      return (
        <ScrollView contentContainerStyle={styles.sky} showsVerticalScrollIndicator={false}>
          {listState}
          <Text role="heading" aria-level={2} style={styles.name}>
            {t('theCode.the_code_2')}
          </Text>
          <Text style={styles.tagline}>{t('theCode.the_industry_has_no_handbook')}</Text>
          <Constellation
            docs={docs}
            progress={progress}
            onSelect={actions.showOverview}
            onCentre={actions.showCentre}
          />
          <Text style={styles.caption}>{t('theCode.the_five_codes_orbit_the')}</Text>
        </ScrollView>
      );
  }
}

/**
 * `name` has a letter spacing of 8, which also adds 8 after the last letter; the right margin of
 * -8 takes that back, so the word sits in the true centre. The automatic vertical margins of
 * `prepared` centre the text in the free height and thereby push the crisis row to the bottom.
 */
const useStyles = themedStyles((theme) => ({
  page: { paddingHorizontal: 0 },
  failure: { flexGrow: 1 },
  prepared: {
    ...typography.body,
    lineHeight: 22,
    marginVertical: 'auto',
    paddingHorizontal: spacing.lg,
    textAlign: 'center',
    color: theme.textSecondary,
  },
  // As high with its spinner as without: nothing moves when the list comes.
  listState: { alignSelf: 'stretch', minHeight: 24, justifyContent: 'center', paddingTop: 4 },
  search: { flex: 1, paddingHorizontal: spacing.lg },
  sky: {
    flexGrow: 1,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: spacing.lg,
    paddingBottom: FOOTER_GAP,
  },
  name: { marginTop: 8, fontFamily: SERIF, fontSize: 22, letterSpacing: 8, marginRight: -8, color: theme.textPrimary },
  tagline: { marginTop: 6, fontSize: 14, fontStyle: 'italic', color: inkOf(GOLD, theme) },
  caption: { ...typography.caption, lineHeight: 18, maxWidth: 280, textAlign: 'center', color: theme.textSecondary },
}));

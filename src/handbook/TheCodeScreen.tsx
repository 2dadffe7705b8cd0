import { useIsFocused } from '@react-navigation/native';
import { type ReactNode, useEffect, useState, useSyncExternalStore } from 'react';
import { ActivityIndicator, ScrollView, StyleSheet, Text, View } from 'react-native';
import { useAuth } from '#/api/AuthProvider';
import { useT } from '#/i18n';
import { useSecureScreen } from '#/navigation';
import { FOOTER_GAP, ScreenContainer, ScreenHeader, useReadingView } from '#/ui/frame';
import { showSecureAlert } from '#/ui/modal';
import { RetryBox } from '#/ui/parts/RetryBox';
import { themedStyles, typography } from '#/ui/theme';
import { Constellation } from './Constellation';
import { Crisis } from './Crisis';
import { CrisisRow } from './CrisisRow';
import { GOLD } from './documents';
import { createHandbook, documentsOf, type Handbook, type HandbookState } from './handbook';
import { Library } from './Library';
import { inkOf, SERIF } from './look';
import { Overview } from './Overview';
import { Reader } from './Reader';
import { Search } from './Search';

export function TheCodeScreen() {
  useSecureScreen(true);
  const { user } = useAuth();
  const userId = user?.id ?? 'anon';
  return <HandbookOf key={userId} userId={userId} />;
}

const sayMissing = () => showSecureAlert('You need a connection to open this document the first time.');

function HandbookOf({ userId }: { userId: string }) {
  const { token } = useAuth();
  const { setReadingOverlayOpen } = useReadingView();
  const [handbook] = useState(() => createHandbook({ userId, token, onMissing: sayMissing }));
  const state = useSyncExternalStore(handbook.subscribe, handbook.get);
  const { overview, reader, isCrisisOpen, isOpening } = state;
  const { open, closeOverview, closeReader, closeCrisis } = handbook.actions;

  useEffect(() => handbook.start(), [handbook]);
  useEffect(() => handbook.actions.renewToken(token), [handbook, token]);

  // Only in front: another page keeps its tab bar, and with it the alarm.
  const isReading = useIsFocused() && reader !== null;
  useEffect(() => {
    setReadingOverlayOpen(isReading);
    return () => setReadingOverlayOpen(false);
  }, [isReading, setReadingOverlayOpen]);

  return (
    <View style={StyleSheet.absoluteFill}>
      <Layer isInFront={!overview && !reader && !isCrisisOpen}>
        <Home state={state} actions={handbook.actions} />
      </Layer>
      {overview && (
        <Layer isInFront={!reader}>
          <Overview {...overview} onRead={(index) => open(overview.doc.id, index)} onBack={closeOverview} />
        </Layer>
      )}
      {reader && (
        <Layer key={reader.opening} isInFront>
          <Reader
            doc={reader.doc}
            uid={userId}
            startIndex={reader.startIndex}
            initialRead={reader.read}
            onExit={closeReader}
          />
        </Layer>
      )}
      {isCrisisOpen && (
        <Layer isInFront>
          <Crisis onClose={closeCrisis} />
        </Layer>
      )}
      {isOpening && <Opening />}
    </View>
  );
}

/** Lets touches through. Where a document opens at once, this does not flash up. */
function Opening() {
  const [isLate, setLate] = useState(false);
  useEffect(() => {
    const waiting = setTimeout(() => setLate(true), 200);
    return () => clearTimeout(waiting);
  }, []);
  if (!isLate) return null;
  return (
    <View pointerEvents="none" style={frame.opening}>
      <ActivityIndicator size="large" color={GOLD} aria-label="Opening" />
    </View>
  );
}

/** What another layer covers keeps its state, and is out of reach for fingers and screen readers. */
function Layer({ isInFront, children }: { isInFront: boolean; children: ReactNode }) {
  return <View style={[StyleSheet.absoluteFill, !isInFront && frame.covered]}>{children}</View>;
}

function Home({ state, actions }: { state: HandbookState; actions: Handbook['actions'] }) {
  const t = useT();
  const { view } = state;
  const hasDocuments = documentsOf(state).length > 0;
  const isConstellation = view === 'const';
  return (
    <ScreenContainer edges={['top']} homeBar style={frame.page}>
      <ScreenHeader
        title={t('theCode.the_code')}
        onBack={view === 'search' ? () => actions.show('library') : undefined}
        rightActions={
          hasDocuments || state.listed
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
      <ListState state={state} onRetry={actions.load} />
      {hasDocuments ? (
        <View style={frame.fill}>
          <CurrentView state={state} actions={actions} />
        </View>
      ) : (
        <NoDocuments state={state} onCrisis={actions.showCrisis} />
      )}
    </ScreenContainer>
  );
}

/** Above the documents until the list has come: that it is awaited, or why it did not come. */
function ListState({ state, onRetry }: { state: HandbookState; onRetry(): void }) {
  const { listed, isLoading, error } = state;
  return (
    <View style={frame.listState}>
      {!listed && isLoading && <ActivityIndicator size="small" color={GOLD} aria-label="Loading" />}
      {!listed && <RetryBox message={error} onRetry={onRetry} />}
    </View>
  );
}

function NoDocuments({ state, onCrisis }: { state: HandbookState; onCrisis(): void }) {
  const styles = useStyles();
  const t = useT();
  return (
    <>
      <View style={styles.middle}>
        {state.listed && <Text style={styles.prepared}>{t('theCode.the_code_is_being_prepared')}</Text>}
      </View>
      <CrisisRow onPress={onCrisis} />
    </>
  );
}

function CurrentView({ state, actions }: { state: HandbookState; actions: Handbook['actions'] }) {
  const styles = useStyles();
  const t = useT();
  const { view, progress, last, listed, stored } = state;
  const docs = documentsOf(state);
  switch (view) {
    case 'library':
      return (
        <Library
          docs={docs}
          lastDoc={last}
          progress={progress}
          onSelect={actions.showOverview}
          onContinue={() => last && actions.open(last.docId, last.index)}
          onCrisis={actions.showCrisis}
        />
      );
    case 'search':
      return (
        <Search
          cachedDocs={stored}
          totalDocs={listed?.length ?? null}
          onOpenResult={actions.open}
          bottomInset={FOOTER_GAP}
        />
      );
    case 'const':
      return (
        <ScrollView contentContainerStyle={styles.sky} showsVerticalScrollIndicator={false}>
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

const frame = StyleSheet.create({
  covered: { display: 'none' },
  opening: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(13,11,17,0.4)',
  },
  page: { paddingHorizontal: 0 },
  fill: { flex: 1 },
  // As high with its spinner as without: nothing moves when the list comes.
  listState: { minHeight: 24, justifyContent: 'center', paddingHorizontal: 20, paddingTop: 4 },
});

const useStyles = themedStyles((theme) => ({
  middle: { flex: 1, alignItems: 'center', justifyContent: 'center', paddingHorizontal: 32 },
  prepared: { ...typography.body, lineHeight: 23, textAlign: 'center', color: theme.textSecondary },
  sky: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', paddingBottom: FOOTER_GAP },
  name: { fontFamily: SERIF, fontSize: 22, letterSpacing: 8, marginRight: -8, color: theme.textPrimary },
  tagline: { marginTop: 6, fontSize: 14, fontStyle: 'italic', color: inkOf(GOLD, theme) },
  caption: {
    ...typography.caption,
    lineHeight: 18,
    maxWidth: 280,
    textAlign: 'center',
    color: theme.textSecondary,
  },
}));

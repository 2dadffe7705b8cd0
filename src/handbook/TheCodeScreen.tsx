import { type RouteProp, useIsFocused, useRoute } from '@react-navigation/native';
import { type ReactNode, useEffect, useState, useSyncExternalStore } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { useAuth } from '#/api/AuthProvider';
import { type RootParamList, useSecureScreen, useStack } from '#/navigation';
import { coveredStyle } from '#/platform/covered';
import { useReadingView } from '#/ui/frame';
import { showSecureAlert } from '#/ui/modal';
import { Covered } from '#/ui/reader';
import { Crisis } from './Crisis';
import { GOLD } from './documents';
import { Home } from './Home';
import { createHandbook } from './handbook';
import { Overview } from './Overview';
import { Reader } from './Reader';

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
  const { navigation } = useStack();
  // The page's own parameter: a page that opens again after the lock shows the same card.
  const { crisis } = useRoute<RouteProp<RootParamList, 'TheCode'>>().params ?? {};
  const isCrisisOpen = crisis !== undefined;
  const showCard = (card?: string) => navigation.setParams({ crisis: card });
  const [handbook] = useState(() =>
    createHandbook({ userId, token, onMissing: sayMissing, onCrisis: () => showCard('') }),
  );
  const state = useSyncExternalStore(handbook.subscribe, handbook.get);
  const { overview, reader, isOpening } = state;
  const { open, closeOverview, closeReader } = handbook.actions;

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
          <Crisis cardId={crisis} onChoose={showCard} onClose={() => showCard()} />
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
      <ActivityIndicator size="large" color={GOLD} accessibilityLabel="Opening" />
    </View>
  );
}

/** A covered layer keeps its state, takes no touches and is hidden from screen readers. */
function Layer({ isInFront, children }: { isInFront: boolean; children: ReactNode }) {
  return (
    <Covered by={!isInFront} style={[StyleSheet.absoluteFill, !isInFront && coveredStyle]}>
      {children}
    </Covered>
  );
}

const frame = StyleSheet.create({
  opening: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(13,11,17,0.4)',
  },
});

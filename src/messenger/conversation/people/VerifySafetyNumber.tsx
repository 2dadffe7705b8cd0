import { type RouteProp, useRoute } from '@react-navigation/native';
import { useEffect, useRef, useState } from 'react';
import { Text, View } from 'react-native';
import { prolongTap } from '#/platform/touch';
import { typography } from '#/ui/theme';
import { useChat } from '../../chat/useChat';
import type { SafetyNumberResult } from '../../core/crypto/manager/linking';
import { type MessengerRoutes, useMessengerStack } from '../../navigation/routes';
import { AppHeader, Button, Lead, Screen, ScrollView } from '../../ui/kit';
import { themedStyles } from '../../ui/ThemeProvider';
import { fmtDayMonth } from '../../ui/text';
import { radius } from '../../ui/tokens';
import { useRemoval } from '../../ui/useRemoval';
import { changeHistory } from './history';
import { safetyWords } from './safetyWords';

/** Two people read nine words to each other. The same words prove that their phones hold each other's true keys. */
export function VerifySafetyNumber() {
  const { goBack } = useMessengerStack();
  const { peerId, handle } = useRoute<RouteProp<MessengerRoutes, 'VerifySafetyNumber'>>().params;
  const { result, load } = useSafetyNumber(peerId);
  return (
    <Screen>
      <AppHeader title="Check it's them" onBack={goBack} />
      <ScrollView contentContainerStyle={{ flexGrow: 1, paddingBottom: 24 }}>
        <Lead>
          {
            'Ring them, their actual voice, not a message here. If someone else has their account, messaging it only asks the wrong person whether they’re the wrong person.'
          }
        </Lead>
        {!result && <Notice text="Generating…" />}
        {result?.kind === 'ok' && <Words peer={peerId} handle={handle} words={safetyWords(result.fp)} />}
        {result?.kind === 'unreachable' && <Unreachable peer={peerId} handle={handle} onRetry={load} />}
        {result?.kind === 'nosession' && (
          <Notice text="The safety words appear once you’ve exchanged a message with this contact. That’s when your devices have each other’s keys." />
        )}
      </ScrollView>
    </Screen>
  );
}

function useSafetyNumber(peer: string) {
  const { safetyNumber } = useChat();
  const [result, setResult] = useState<SafetyNumberResult | null>(null);
  const isLoading = useRef(false);
  const turn = useRef(0);

  const load = async () => {
    if (isLoading.current) return;
    isLoading.current = true;
    turn.current += 1;
    const mine = turn.current;
    setResult(null);
    const answer: SafetyNumberResult = peer
      ? await safetyNumber(peer).catch(() => ({ kind: 'unreachable' as const }))
      : { kind: 'nosession' };
    isLoading.current = false;
    // "They match, it's them" may come up where the way to this page was.
    prolongTap();
    if (mine === turn.current) setResult(answer);
  };
  useEffect(() => {
    void load();
  }, [peer]);
  return { result, load: () => void load() };
}

function Notice({ text }: { text: string }) {
  const styles = useStyles();
  return <Text style={styles.notice}>{text}</Text>;
}

/** Buttons that go back, or block the person and return to the inbox. */
function Ways({ peer, handle, mayBlock = true }: { peer: string; handle: string; mayBlock?: boolean }) {
  const { goBack, popToTop } = useMessengerStack();
  const { blockPeer } = useRemoval();
  return (
    <>
      <Button kind="ghost" label="Not now" onPress={goBack} />
      {mayBlock && (
        <Button
          kind="danger"
          label={`Block ${handle}`}
          onPress={() => {
            blockPeer(peer);
            popToTop();
          }}
        />
      )}
    </>
  );
}

function Words({ peer, handle, words }: { peer: string; handle: string; words: readonly string[] }) {
  const styles = useStyles();
  const { goBack } = useMessengerStack();
  const { markChecked } = useChat();
  const history = useChat((chat) => changeHistory(chat.safetyFor(peer)));
  return (
    <>
      <View role="list" style={styles.grid}>
        {words.map((word, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: a word may come twice.
          <View key={index} role="listitem" style={styles.cell}>
            <Text style={styles.number}>{index + 1}</Text>
            <Text style={styles.word}>{word}</Text>
          </View>
        ))}
      </View>
      <Lead>{'Read these nine words to each other. If they match, it’s them.'}</Lead>
      <Button
        label="They match, it's them"
        onPress={() => {
          markChecked(peer);
          goBack();
        }}
      />
      <Ways peer={peer} handle={handle} />
      {history && <Notice text={history} />}
    </>
  );
}

function Unreachable({ peer, handle, onRetry }: { peer: string; handle: string; onRetry: () => void }) {
  const checkedAt = useChat((chat) => chat.safetyFor(peer).checkedAt);
  const isChecked = checkedAt !== undefined;
  return (
    <>
      <Notice text={isChecked ? `Checked ${fmtDayMonth(checkedAt, 'en')}.` : "Can't check right now."} />
      <Lead>{isChecked ? "Can't re-check right now." : 'You need a connection to see the words.'}</Lead>
      <Button label="Try again" onPress={onRetry} />
      <Ways peer={peer} handle={handle} mayBlock={!isChecked} />
    </>
  );
}

const useStyles = themedStyles((theme) => ({
  notice: { margin: 18, ...typography.body, lineHeight: 22, textAlign: 'center', color: theme.text },
  grid: { flexDirection: 'row', flexWrap: 'wrap', gap: 8, marginHorizontal: 18, marginTop: 18 },
  cell: {
    flexGrow: 1,
    flexBasis: '30%',
    minHeight: 62,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 2,
    paddingVertical: 8,
    borderRadius: radius.card,
    backgroundColor: theme.surface,
  },
  number: { ...typography.tiny, lineHeight: 15, fontVariant: ['tabular-nums'], color: theme.muted },
  word: { ...typography.bodyBold, lineHeight: 21, fontFamily: 'monospace', color: theme.text },
}));

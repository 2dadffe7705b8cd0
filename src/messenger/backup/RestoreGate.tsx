import { type ReactNode, useEffect, useState } from 'react';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { BalancedText } from '#/platform/balancedText';
import { typography } from '#/ui/theme';
import { useChat } from '../chat/useChat';
import { Button, ScrollView, useBottomRoom } from '../ui/kit';
import { themedStyles, useTheme } from '../ui/ThemeProvider';
import { useBackup } from './BackupProvider';
import { type Secret, SecretEntry } from './SecretEntry';

/** Most starts know at once that there is nothing to restore: those show no page in between. */
const PAGE_DELAY_MS = 400;

/** Covers the messenger while the saved people come back, or while their owner has to say how. */
export function RestoreGate({ children }: { children: ReactNode }) {
  const { restorePhase, restoreCount, finishRestore } = useBackup();
  if (restorePhase === 'proceed') return children;
  if (restorePhase === 'checking' || restorePhase === 'restoring') return <Restoring />;
  if (restorePhase !== 'restored') return <Locked />;
  return (
    <Page
      sign="✓"
      tone="ok"
      title={restoreCount === 1 ? '1 person is back' : `${restoreCount} people are back`}
      text="With the names you gave them. Your conversations are not here, because messages are never backed up."
      note="Everyone starts as not checked on a new phone. Ring the ones that matter and check the nine words again."
    >
      <Button label="Open Messages" onPress={finishRestore} />
    </Page>
  );
}

/** The phone cannot open the copy by itself. */
function Locked() {
  const { restorePhase, restoreHasRecovery, finishRestore } = useBackup();
  const hasPeople = useChat((chat) => chat.savedForBackup().length > 0);
  const [typing, setTyping] = useState<Secret>();
  const isPhraseOnly = restorePhase === 'phrase';
  return (
    <View style={StyleSheet.absoluteFill}>
      <Page
        sign="🔑"
        title="Unlock your backup"
        text={
          isPhraseOnly
            ? 'This backup opens with your twelve word recovery phrase. Enter it to get your people back.'
            : 'This backup opens with your password, or with the one that you had before. Enter it to get your people back.'
        }
        note={
          restoreHasRecovery && !isPhraseOnly
            ? 'If you kept your twelve word recovery phrase, you can use it now.'
            : undefined
        }
      >
        {!isPhraseOnly && <Button label="Enter my password" onPress={() => setTyping('password')} />}
        {isPhraseOnly && <Button label="Enter my recovery phrase" onPress={() => setTyping('phrase')} />}
        {restoreHasRecovery && !isPhraseOnly && (
          <Button kind="ghost" label="Use my recovery phrase" onPress={() => setTyping('phrase')} />
        )}
        <Button kind="ghost" label={hasPeople ? 'Go on without them' : 'Start with nobody'} onPress={finishRestore} />
      </Page>
      {typing && <SecretEntry kind={typing} onCancel={() => setTyping(undefined)} />}
    </View>
  );
}

function Restoring() {
  const styles = useStyles();
  const { theme } = useTheme();
  const [isLong, setLong] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setLong(true), PAGE_DELAY_MS);
    return () => clearTimeout(timer);
  }, []);
  if (!isLong) return <View style={styles.page} />;
  return (
    <Page
      sign={<ActivityIndicator size="large" color={theme.accent} />}
      title="Getting your people back"
      text="Unlocking your backup with your password. This happens on this phone."
    />
  );
}

interface PageProps {
  sign: ReactNode;
  tone?: 'ok' | 'accent';
  title: string;
  text: string;
  note?: string;
  children?: ReactNode;
}

function Page({ sign, tone = 'accent', title, text, note, children }: PageProps) {
  const styles = useStyles();
  const { top } = useSafeAreaInsets();
  const bottom = useBottomRoom();
  return (
    <View style={[styles.page, { paddingTop: top, paddingBottom: bottom }]}>
      <ScrollView contentContainerStyle={styles.column}>
        {typeof sign === 'string' ? (
          <Text aria-hidden style={[styles.sign, styles[tone]]}>
            {sign}
          </Text>
        ) : (
          sign
        )}
        <Text role="heading" style={styles.title}>
          {title}
        </Text>
        <BalancedText style={styles.text}>{text}</BalancedText>
        {note && <BalancedText style={styles.note}>{note}</BalancedText>}
        <View style={styles.actions}>{children}</View>
      </ScrollView>
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  page: { ...StyleSheet.absoluteFill, backgroundColor: theme.bg },
  column: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', gap: 12, padding: 24 },
  sign: { fontSize: 44, lineHeight: 54 },
  ok: { color: theme.ok },
  accent: { color: theme.accent },
  title: { ...typography.h2, lineHeight: 30, textAlign: 'center', color: theme.text },
  text: { maxWidth: 420, ...typography.body, lineHeight: 22, textAlign: 'center', color: theme.textSecondary },
  note: { maxWidth: 420, ...typography.small, lineHeight: 20, textAlign: 'center', color: theme.muted },
  actions: { alignSelf: 'stretch', marginTop: 8 },
}));

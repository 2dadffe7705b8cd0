import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { PageLayers } from '#/ui/modal';
import { typography } from '#/ui/theme';
import { BackupProvider } from '../backup/BackupProvider';
import { RestoreGate } from '../backup/RestoreGate';
import { Calls } from '../calls/ui/Calls';
import { useAuth } from '../chat/AuthProvider';
import { ChatProvider } from '../chat/ChatProvider';
import { useChat } from '../chat/useChat';
import { Badges } from '../inbox/Badges';
import { LinkApprovalWatcher } from '../settings/LinkApprovalWatcher';
import { LinkThisDevice } from '../settings/LinkThisDevice';
import { useBottomRoom } from '../ui/kit';
import { themedStyles } from '../ui/ThemeProvider';
import { useT } from '../ui/text';
import { HandleGate } from './HandleGate';
import { Navigation } from './Navigation';
import { OnceSeen } from './OnceSeen';

/** From the messenger's own sign-in to its pages: a handle, the chats, the backup. */
export function Gate() {
  const { authState } = useAuth();
  if (authState === 'loading') return <Splash />;
  if (authState === 'signedout') return <Landing />;
  return (
    <HandleGate>
      <ChatProvider fallback={(progress) => <Splash progress={progress} />}>
        <PageLayers>
          <BackupProvider>
            <OnceSeen>
              <RestoreGate>
                <PageLayers>
                  <Pages />
                </PageLayers>
              </RestoreGate>
            </OnceSeen>
          </BackupProvider>
          <Badges />
          <Calls />
        </PageLayers>
      </ChatProvider>
    </HandleGate>
  );
}

/** While the history of another device is received, its progress takes the place of all pages. */
function Pages() {
  const isArriving = useChat((chat) => chat.backfillRecv !== null);
  if (isArriving) return <LinkThisDevice />;
  return (
    <>
      <Navigation />
      <LinkApprovalWatcher />
    </>
  );
}

/** `progress`: how much of an older install's messages has been taken over, from 0 to 1. */
function Splash({ progress }: { progress?: number }) {
  const styles = useStyles();
  const t = useT();
  const percent = progress === undefined ? 0 : Math.round(progress * 100);
  return (
    <View style={styles.page}>
      <View style={styles.tile}>
        <Text aria-hidden style={styles.lock}>
          🔒
        </Text>
      </View>
      {progress !== undefined && (
        <View
          role="progressbar"
          aria-label={t('messages.messagesTab.messages')}
          aria-valuenow={percent}
          style={styles.track}
        >
          <View style={[styles.done, { width: `${percent}%` }]} />
        </View>
      )}
    </View>
  );
}

/** The messenger's sign-in has failed. It is tried again when the messenger is opened the next time. */
function Landing() {
  const styles = useStyles();
  const { top } = useSafeAreaInsets();
  const bottom = useBottomRoom();
  return (
    <View style={[styles.page, { paddingTop: top, paddingBottom: bottom + 24 }]}>
      <View style={styles.words}>
        <View style={[styles.tile, styles.largeTile]}>
          <Text aria-hidden style={[styles.lock, styles.largeLock]}>
            🔒
          </Text>
        </View>
        <Text role="heading" style={styles.title}>
          Messages
        </Text>
        <Text style={styles.body}>
          Open Messages from your Kestrava app to sign in. Your account and encryption keys come from there, there's no
          separate password here.
        </Text>
      </View>
      <Text style={styles.foot}>🔒 End-to-end encrypted</Text>
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  page: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 24,
    backgroundColor: theme.bg,
  },
  words: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 14 },
  tile: {
    width: 64,
    height: 64,
    borderRadius: 18,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: theme.accent,
  },
  // Below the padlock, which stays in the middle.
  track: {
    position: 'absolute',
    top: '50%',
    marginTop: 56,
    width: 160,
    height: 4,
    borderRadius: 2,
    overflow: 'hidden',
    backgroundColor: theme.border,
  },
  done: { height: 4, backgroundColor: theme.accent },
  largeTile: { width: 72, height: 72, borderRadius: 20 },
  lock: { fontSize: 30 },
  largeLock: { fontSize: 34 },
  title: { ...typography.h2, fontWeight: '800', lineHeight: 30, color: theme.text },
  body: { fontSize: 13.5, lineHeight: 20, textAlign: 'center', color: theme.muted },
  foot: { ...typography.tiny, lineHeight: 16, textAlign: 'center', color: theme.muted },
}));

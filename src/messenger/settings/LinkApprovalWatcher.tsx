import { useContext, useEffect, useState } from 'react';
import { Text } from 'react-native';
import { ignoreFailure, inBackground } from '#/inBackground';
import { useChat } from '../chat/useChat';
import { formatLinkCode } from '../core/crypto/linkCode';
import type { PendingLink } from '../core/crypto/manager/linking';
import { TileContext } from '../host/tileSeams';
import { BottomSheet } from '../ui/BottomSheet';
import { Button, useBottomRoom } from '../ui/kit';
import { SheetActions, SheetText, SheetTitle } from '../ui/sheetParts';
import { themedStyles } from '../ui/ThemeProvider';
import { useT } from '../ui/text';

const POLL_MS = 5000;
/** The other device chose it. */
const LONGEST_LABEL = 40;

/**
 * Asks about each device that wants to open the account's messages. It asks only while somebody looks at the messenger,
 * and inside of it: nobody can let a device in on a locked phone.
 */
export function LinkApprovalWatcher() {
  const { visible = false } = useContext(TileContext);
  const { linking } = useChat();
  const isAnchor = useChat((chat) => chat.isAnchorDevice);
  const [requests, setRequests] = useState<readonly PendingLink[]>([]);
  const [answers, setAnswers] = useState(0);
  const isAsking = visible && isAnchor;

  useEffect(() => {
    if (!isAsking) return;
    let isCurrent = true;
    const poll = () => linking.pendingLinks().then((list) => isCurrent && setRequests(list), ignoreFailure);
    void poll();
    const timer = setInterval(poll, POLL_MS);
    return () => {
      isCurrent = false;
      clearInterval(timer);
      setRequests([]);
    };
  }, [isAsking, answers, linking]);

  async function reject({ deviceId }: PendingLink) {
    await linking.rejectLink(deviceId);
  }
  async function approve(request: PendingLink) {
    const { deviceId, code } = request;
    if (await linking.approveLink(deviceId, code)) linking.startBackfill(deviceId);
    else await reject(request);
  }
  const answer = (act: (request: PendingLink) => Promise<void>) => (request: PendingLink) => {
    // What is still pending after this is asked about again.
    const next = () => setAnswers((count) => count + 1);
    setRequests((list) => list.filter((one) => one !== request));
    inBackground(act(request).finally(next));
  };

  const [request] = requests;
  return request && <Question request={request} onReject={answer(reject)} onApprove={answer(approve)} />;
}

interface QuestionProps {
  request: PendingLink;
  onReject: (request: PendingLink) => void;
  onApprove: (request: PendingLink) => void;
}

function Question({ request, onReject, onApprove }: QuestionProps) {
  const styles = useStyles();
  const t = useT();
  const bottom = useBottomRoom();
  const title = t('messages.link.approve_title');
  const label = request.label.trim().slice(0, LONGEST_LABEL) || 'A new device';
  return (
    <BottomSheet title={title} onClose={() => {}} bottomInset={bottom} isFirm>
      <SheetTitle>{title}</SheetTitle>
      <SheetText>{t('messages.link.approve_body', { label })}</SheetText>
      <Text style={styles.code}>{formatLinkCode(request.code)}</Text>
      <SheetActions>
        <Button label={t('messages.link.approve')} onPress={() => onApprove(request)} />
        <Button kind="ghost" label={t('messages.link.not_me')} onPress={() => onReject(request)} />
      </SheetActions>
    </BottomSheet>
  );
}

const useStyles = themedStyles((theme) => ({
  code: {
    marginVertical: 14,
    fontSize: 32,
    lineHeight: 42,
    fontWeight: '700',
    letterSpacing: 3,
    textAlign: 'center',
    color: theme.text,
  },
}));

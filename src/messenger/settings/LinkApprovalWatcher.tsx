import { useContext, useEffect, useState } from 'react';
import { Text } from 'react-native';
import { ignoreFailure, inBackground } from '#/base/inBackground';
import { useChat } from '../chat/useChat';
import { formatLinkCode } from '../core/crypto/linkCode';
import type { PendingLink } from '../core/crypto/manager/linking';
import { TileContext } from '../seams/tileSeams';
import { BottomSheet } from '../ui/BottomSheet';
import { Button, useBottomRoom } from '../ui/kit';
import { SheetActions, SheetText, SheetTitle } from '../ui/sheetParts';
import { themedStyles } from '../ui/ThemeProvider';
import { useT } from '../ui/text';
import { useTurn } from '../ui/useTurn';

const POLL_MS = 5000;
const LONGEST_LABEL = 40;

/** White space, and invisible characters that change the direction of writing. */
const BLANKS = /[\s\u200b-\u200f\u202a-\u202e\u2060-\u2069]+/g;

/** The label comes from the other device and must not garble the question. */
const readable = (label: string) => label.replace(BLANKS, ' ').trim().slice(0, LONGEST_LABEL);

/** "Approve" is disabled for this long, so that a tap meant for the page below, or a double tap, approves nothing. */
const SETTLE_MS = 1000;

/** A device that asks with another key is another request. */
const idOf = ({ deviceId, key }: PendingLink) => `${deviceId} ${key}`;

/** Keeps known requests in their order and appends new ones, so that the open question does not change. */
const keepOrder = (known: readonly PendingLink[], listed: readonly PendingLink[]): PendingLink[] => {
  const places = new Map(known.map((request, index) => [idOf(request), index]));
  const placeOf = (request: PendingLink) => places.get(idOf(request)) ?? known.length;
  return [...listed].sort((a, b) => placeOf(a) - placeOf(b));
};

/**
 * Asks about each device that wants to open the account's messages, one after the other. The question is part of the
 * messenger and stands only while that is visible, so a device cannot be let in on a locked phone.
 */
export function LinkApprovalWatcher() {
  const { visible = false } = useContext(TileContext);
  const { linking } = useChat();
  const isAnchor = useChat((chat) => chat.isAnchorDevice);
  const [requests, setRequests] = useState<readonly PendingLink[]>([]);
  /** Requests whose answer is being sent. The server still lists their requests. */
  const [answered, setAnswered] = useState<readonly string[]>([]);
  const [polls, setPolls] = useState(0);
  const isAsking = visible && isAnchor;

  useEffect(() => {
    if (!isAsking) return;
    let isCurrent = true;
    const poll = () =>
      linking.pendingLinks().then((list) => isCurrent && setRequests((known) => keepOrder(known, list)), ignoreFailure);
    void poll();
    const timer = setInterval(poll, POLL_MS);
    return () => {
      isCurrent = false;
      clearInterval(timer);
    };
  }, [isAsking, polls, linking]);

  useEffect(() => {
    if (!isAsking) setRequests([]);
  }, [isAsking]);

  async function reject({ deviceId }: PendingLink) {
    await linking.rejectLink(deviceId);
  }
  async function approve(request: PendingLink) {
    const { deviceId, code, key } = request;
    if (await linking.approveLink(deviceId, code, key)) linking.startBackfill(deviceId);
    else await reject(request);
  }
  const answer = (act: (request: PendingLink) => Promise<void>) => (request: PendingLink) => {
    const id = idOf(request);
    setAnswered((ids) => [...ids, id]);
    const settle = () => {
      // A request that is still pending after its answer is asked about again.
      setRequests((list) => list.filter((one) => idOf(one) !== id));
      setAnswered((ids) => ids.filter((other) => other !== id));
      setPolls((count) => count + 1);
    };
    inBackground(act(request).finally(settle));
  };

  const request = isAsking && requests.find((one) => !answered.includes(idOf(one)));
  const isTurn = useTurn(!!request);
  if (!request || !isTurn) return null;
  return <Question key={idOf(request)} request={request} onReject={answer(reject)} onApprove={answer(approve)} />;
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
  const [isSettled, setSettled] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setSettled(true), SETTLE_MS);
    return () => clearTimeout(timer);
  }, []);
  const title = t('messages.link.approve_title');
  const label = readable(request.label) || 'A new device';
  return (
    <BottomSheet title={title} onClose={() => {}} bottomInset={bottom} isFirm>
      <SheetTitle>{title}</SheetTitle>
      <SheetText>{t('messages.link.approve_body', { label })}</SheetText>
      <Text style={styles.code}>{formatLinkCode(request.code)}</Text>
      <SheetActions>
        <Button label={t('messages.link.approve')} disabled={!isSettled} onPress={() => onApprove(request)} />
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

import { useEffect, useState } from 'react';
import { Text } from 'react-native';
import { ignoreFailure, inBackground } from '#/base/inBackground';
import { ModalCard, SecureModal } from '#/ui/modal';
import { colors, typography } from '#/ui/theme';
import { useChat } from '../chat/useChat';
import { formatLinkCode } from '../core/crypto/linkCode';
import type { PendingLink } from '../core/crypto/manager/linking';
import { type Translate, useT } from '../ui/text';

const POLL_MS = 5000;
const LONGEST_LABEL = 40;

/** White space, and invisible characters that change the direction of writing. */
const BLANKS = /[\s\u200b-\u200f\u202a-\u202e\u2060-\u2069]+/g;

/** The label comes from the other device and must not garble the question. */
const readable = (label: string) => label.replace(BLANKS, ' ').trim().slice(0, LONGEST_LABEL);

/** "Approve" does nothing for this long, so that a tap meant for the page below, or a double tap, lets nobody in. */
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
 * Asks about each device that wants to open the account's messages, one after the other and over whichever page is open.
 * Behind the app lock the question waits.
 */
export function LinkApprovalWatcher() {
  const t = useT();
  const { linking } = useChat();
  const isAnchor = useChat((chat) => chat.isAnchorDevice);
  const [requests, setRequests] = useState<readonly PendingLink[]>([]);
  /** Requests whose answer is being sent. The server still lists their requests. */
  const [answered, setAnswered] = useState<readonly string[]>([]);
  const [polls, setPolls] = useState(0);

  useEffect(() => {
    if (!isAnchor) return;
    let isCurrent = true;
    const poll = () =>
      linking.pendingLinks().then((list) => isCurrent && setRequests((known) => keepOrder(known, list)), ignoreFailure);
    void poll();
    const timer = setInterval(poll, POLL_MS);
    return () => {
      isCurrent = false;
      clearInterval(timer);
    };
  }, [isAnchor, polls, linking]);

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

  const request = requests.find((one) => !answered.includes(idOf(one)));
  return (
    <SecureModal visible={request !== undefined} isAlert>
      {request && (
        <Question key={idOf(request)} t={t} request={request} onReject={answer(reject)} onApprove={answer(approve)} />
      )}
    </SecureModal>
  );
}

interface QuestionProps {
  /** Given, since the question is drawn outside the messenger. */
  t: Translate;
  request: PendingLink;
  onReject: (request: PendingLink) => void;
  onApprove: (request: PendingLink) => void;
}

function Question({ t, request, onReject, onApprove }: QuestionProps) {
  const [isSettled, setSettled] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setSettled(true), SETTLE_MS);
    return () => clearTimeout(timer);
  }, []);
  const label = readable(request.label) || 'A new device';
  return (
    <ModalCard
      title={t('messages.link.approve_title')}
      message={t('messages.link.approve_body', { label })}
      buttons={[
        { text: t('messages.link.not_me'), style: 'cancel', onPress: () => onReject(request) },
        { text: t('messages.link.approve'), onPress: () => isSettled && onApprove(request) },
      ]}
      onPress={({ onPress }) => onPress?.()}
      onDismiss={() => {}}
    >
      <Text style={{ ...typography.h1, color: colors.textPrimary, textAlign: 'center' }}>
        {formatLinkCode(request.code)}
      </Text>
    </ModalCard>
  );
}

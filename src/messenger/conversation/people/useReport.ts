import { useEffect, useRef, useState } from 'react';
import { settle } from '#/api/outcome';
import { useAuth } from '../../chat/AuthProvider';
import { rest, type UserReport } from '../../core/rest';
import { useMessengerStack } from '../../navigation/routes';
import { useRemoval } from '../../ui/useRemoval';

/**
 * Sends a report, and blocks the person as well. A block deletes the conversation, which is the evidence: so it comes
 * once the report was taken, or else when the user leaves the form.
 */
export function useReport(peerId: string) {
  const { popToTop } = useMessengerStack();
  const { session } = useAuth();
  const { blockPeer } = useRemoval();
  const [blocksToo, setBlocks] = useState(true);
  const [state, setState] = useState<'open' | 'sending' | 'failed'>('open');
  /** Read after the form was left, too. */
  const form = useRef({ blocksToo, hasFailed: false, isLeft: false });

  const block = () => {
    if (form.current.blocksToo && peerId) blockPeer(peerId);
  };
  useEffect(
    () => () => {
      form.current.isLeft = true;
      if (form.current.hasFailed) block();
    },
    [],
  );

  return {
    state,
    blocksToo,
    toggleBlock() {
      form.current.blocksToo = !blocksToo;
      setBlocks(!blocksToo);
    },
    async send(report: UserReport) {
      if (state === 'sending') return;
      form.current.hasFailed = false;
      setState('sending');
      const isSent = session !== null && (await settle(rest.submitReport(session.session, report))).end === 'done';
      const { isLeft } = form.current;
      if (isSent || isLeft) block();
      if (isLeft) return;
      if (isSent) return popToTop();
      form.current.hasFailed = true;
      setState('failed');
    },
  };
}

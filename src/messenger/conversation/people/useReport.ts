import { useEffect, useRef, useState } from 'react';
import { settle } from '#/api/outcome';
import { prolongTap } from '#/platform/touch';
import { showSecureAlert } from '#/ui/modal';
import { useAuth } from '../../chat/AuthProvider';
import { rest, type UserReport } from '../../core/rest';
import { useMessengerStack } from '../../navigation/routes';
import { useT } from '../../ui/text';
import { useRemoval } from '../../ui/useRemoval';

/**
 * Sends a report, and blocks the person once it was taken: a block deletes the conversation, which is the evidence.
 * Who leaves the form while it is being sent hears of a failure all the same.
 */
export function useReport() {
  const t = useT();
  const { popToTop } = useMessengerStack();
  const { session } = useAuth();
  const { blockPeer } = useRemoval();
  const [state, setState] = useState<'open' | 'sending' | 'failed'>('open');
  const [failure, setFailure] = useState('');
  const isLeft = useRef(false);
  useEffect(
    () => () => {
      isLeft.current = true;
    },
    [],
  );

  return {
    state,
    failure,
    async send(report: UserReport, blocksToo: boolean) {
      if (state === 'sending') return;
      setState('sending');
      const isSent = session !== null && (await settle(rest.submitReport(session.session, report))).end === 'done';
      prolongTap();
      const { reportedUserId: peer, reportedHandle: handle } = report;
      if (isSent) {
        if (blocksToo && peer) blockPeer(peer);
        if (!isLeft.current) popToTop();
        return;
      }
      const words = [
        t('messages.shareCode.couldnt_reach_the_server_check'),
        blocksToo && t('messages.settingsDetail.no_one_blocked'),
      ];
      const text = words.filter(Boolean).join('\n');
      if (isLeft.current) return showSecureAlert(t('messages.conversationDetail.report_handle', { handle }), text);
      setFailure(text);
      setState('failed');
    },
  };
}

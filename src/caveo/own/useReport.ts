import { useCallback, useState } from 'react';
import { ApiError } from '#/api/http';
import { useT } from '#/i18n';
import { showSecureAlert } from '#/ui/modal';
import { addReportUpdate, getReportById, requestWithdrawal } from '../client';
import { messageOf } from '../messages';
import { useLoaded } from '../useLoaded';

/** One of the member's reports, and what can still be done with it: add to it, or ask for its withdrawal. */
export function useReport(reportId: string) {
  const t = useT();
  const {
    token,
    value: report,
    setValue,
    error,
    isLoading,
    reload,
  } = useLoaded(useCallback((current: string) => getReportById(current, reportId), [reportId]));
  const [note, setNote] = useState('');
  const [isAdding, setAdding] = useState(false);
  const [noteError, setNoteError] = useState<string | null>(null);
  const [isAsking, setAsking] = useState(false);
  const [reason, setReason] = useState('');
  const [isSending, setSending] = useState(false);
  const [hasRequested, setRequested] = useState(false);

  const showUpdate = (update: Awaited<ReturnType<typeof addReportUpdate>>) => {
    if (update?.id) setValue((current) => current && { ...current, updates: [...(current.updates ?? []), update] });
    else void reload();
  };

  async function addUpdate() {
    if (!note.trim()) return setNoteError(t('reportDetail.enter_a_note_before_adding'));
    if (!token) return;
    setNoteError(null);
    setAdding(true);
    try {
      showUpdate(await addReportUpdate(token, reportId, note.trim()));
      setNote('');
    } catch (failure) {
      setNoteError(messageOf(failure));
    }
    setAdding(false);
  }

  async function sendRequest() {
    if (!token || !reason.trim()) return;
    setSending(true);
    try {
      await requestWithdrawal(token, reportId, reason.trim());
      settle(t('reportDetail.withdrawal_requested_a_moderator_will'));
    } catch (failure) {
      if (failure instanceof ApiError && failure.status === 409) {
        settle(t('reportDetail.youve_already_requested_withdrawal_of'));
      } else {
        showSecureAlert(t('reportDetail.something_went_wrong'), messageOf(failure));
      }
    }
    setSending(false);
  }

  function settle(title: string) {
    setAsking(false);
    setRequested(true);
    showSecureAlert(title);
  }

  return {
    report,
    error,
    isLoading,
    reload,
    update: { note, setNote, error: noteError, isAdding, add: addUpdate },
    withdrawal: { isAsking, setAsking, reason, setReason, isSending, send: sendRequest, hasRequested },
  };
}

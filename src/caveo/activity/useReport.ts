import { useState } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { ApiError, messageOf } from '#/api/http';
import { useT } from '#/i18n';
import { useDraft } from '#/ui/drafts';
import { useLoaded } from '#/ui/loading';
import { showSecureAlert } from '#/ui/modal';
import { addReportUpdate, getReportById, type ReportUpdate, requestWithdrawal } from '../client';

/** One of the member's reports, and what can still be done with it: add to it, or ask for its withdrawal. */
export function useReport(reportId: string) {
  const t = useT();
  const { token } = useAuth();
  const { value: report, error, isLoading, reload, put } = useLoaded((current) => getReportById(current, reportId));
  const { value: note, set: setNote, clearSent: clearNote } = useDraft(`caveo.update.${reportId}`, '');
  const [isAdding, setAdding] = useState(false);
  const [noteError, setNoteError] = useState<string | null>(null);
  const [isAsking, setAsking] = useState(false);
  const { value: reason, set: setReason } = useDraft(`caveo.withdrawal.${reportId}`, '');
  const [isSending, setSending] = useState(false);
  const [hasRequested, setRequested] = useState(false);

  function show(update: ReportUpdate | null) {
    if (update?.id && report) put({ ...report, updates: [...report.updates, update] });
    else void reload();
  }

  async function addUpdate() {
    if (!note.trim()) return setNoteError(t('reportDetail.enter_a_note_before_adding'));
    if (!token) return;
    setNoteError(null);
    setAdding(true);
    try {
      const update = await addReportUpdate(token, reportId, note.trim());
      show(update);
      clearNote(note);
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

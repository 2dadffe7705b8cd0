/*
 * Holds the state behind one report's page: the loaded report, a note to add and a request for
 * withdrawal. Both texts are drafts kept under keys that contain the report's id, so those of two
 * reports don't mix. A note that was added is put into the loaded report, while a withdrawal
 * request leaves the report as it is and sets a flag.
 */
import { useState } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { useT } from '#/i18n';
import { useDraft } from '#/ui/drafts';
import { useChange, useLoaded, useReturnToApp, useSending } from '#/ui/loading';
import { showSecureAlert } from '#/ui/modal';
import { addReportUpdate, getReportById, type ReportUpdate, requestWithdrawal } from '../client';

/** One of the member's reports, and what can still be done with it: add to it, or ask for its withdrawal. */
export function useReport(reportId: string) {
  const t = useT();
  const { token } = useAuth();
  const { value: report, error, isLoading, reload, put } = useLoaded(getReportById, reportId);
  useReturnToApp(reload);
  const { value: note, set: setNote, clearSent: clearNote } = useDraft(`caveo.update.${reportId}`, '');
  const adding = useSending<ReportUpdate>(`caveo.update.${reportId}`);
  const [isNoteMissing, setNoteMissing] = useState(false);
  const [isAsking, setAsking] = useState(false);
  const { value: reason, set: setReason, clearSent: clearReason } = useDraft(`caveo.withdrawal.${reportId}`, '');
  const asking = useChange();
  // Turns true for a repeated request as well as a new one.
  const [hasRequested, setRequested] = useState(false);

  async function addUpdate() {
    const text = note.trim();
    // Set on every attempt, so a note that is filled in clears the earlier complaint. In the
    // returned `error` this complaint goes before a failed sending.
    setNoteMissing(!text);
    if (!text || !token || !report) return;
    const outcome = await adding.send(text, addReportUpdate(token, report, text));
    if (outcome?.end !== 'done') return;
    // Appends the back end's answer to the loaded report, which shows the new note without another
    // load.
    put({ ...report, updates: [...report.updates, outcome.answer] });
    clearNote(note);
  }

  async function sendRequest() {
    if (!token || !reason.trim()) return;
    const outcome = await asking.make(requestWithdrawal(token, reportId, reason.trim()), reason.trim());
    if (!outcome) return;
    // A failure leaves the sheet open and the reason in place, ready for another try.
    if (outcome.end !== 'done') {
      return showSecureAlert(t('reportDetail.something_went_wrong'), outcome.error.message);
    }
    clearReason(reason);
    setAsking(false);
    setRequested(true);
    // `isNew` is false when the back end answered 409, meaning that the member had asked before.
    // That too counts as done, with other words.
    showSecureAlert(
      t(
        outcome.answer.isNew
          ? 'reportDetail.withdrawal_requested_a_moderator_will'
          : 'reportDetail.youve_already_requested_withdrawal_of',
      ),
    );
  }

  return {
    report,
    error,
    isLoading,
    reload,
    update: {
      note,
      setNote,
      error: isNoteMissing ? t('reportDetail.enter_a_note_before_adding') : (adding.failure?.error.message ?? null),
      isAdding: adding.isBusy,
      add: addUpdate,
    },
    withdrawal: { isAsking, setAsking, reason, setReason, isSending: asking.isBusy, send: sendRequest, hasRequested },
  };
}

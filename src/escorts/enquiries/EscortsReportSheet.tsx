import { useAuth } from '#/api/AuthProvider';
import { REPORT_REASONS } from '#/boards/shared';
import { useT } from '#/i18n';
import { ReportSheet } from '#/ui/parts/ReportSheet';
import { showToast } from '#/ui/toast';
import { type SafetyReport, submitSafetyReport } from './client';

/** What a report is about. */
export interface ReportTarget extends Pick<SafetyReport, 'targetType' | 'targetRef'> {
  title: string;
  /** The member who wrote it. */
  name: string;
}

interface Props {
  target: ReportTarget;
  onClose(): void;
}

/** Reports a message, or a member's whole enquiry, to the safety team of the listings. */
export function EscortsReportSheet({ target: { title, name, targetType, targetRef }, onClose }: Props) {
  const t = useT();
  const { token } = useAuth();
  return (
    <ReportSheet
      title={title}
      subtitle={t('escortsReport.subtitle', { name })}
      reasons={REPORT_REASONS}
      longestNote={2000}
      report={(reason, details) => submitSafetyReport(token, { targetType, targetRef, reason, details })}
      onSent={() => showToast(t('oveloReport.sent'))}
      onClose={onClose}
    />
  );
}

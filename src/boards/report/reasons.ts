import type { ReportReason } from '#/ui/parts/ReportSheet';

export type { ReportReason };

/** In the order in which they are offered. */
export const REPORT_REASONS: readonly ReportReason[] = [
  { code: 'controlled_or_forced', key: 'oveloReport.reason_controlled', urgent: true },
  { code: 'under_18', key: 'oveloReport.reason_under18', urgent: true },
  { code: 'image_without_consent', key: 'oveloReport.reason_image', urgent: true },
  { code: 'threats_harassment_stalking', key: 'oveloReport.reason_threats', urgent: false },
  { code: 'scam_or_fake', key: 'oveloReport.reason_scam', urgent: false },
  { code: 'drugs', key: 'oveloReport.reason_drugs', urgent: false },
  { code: 'other_illegal', key: 'oveloReport.reason_illegal', urgent: false },
  { code: 'something_else', key: 'oveloReport.reason_else', urgent: false },
];

/** What a back end is sent: a note only where something was written. */
export function reportBody(reason: string, note = '') {
  const written = note.trim();
  return written ? { reason, note: written } : { reason };
}

/** What other features need of the boards without their screens. */
export { REPORT_REASONS, type ReportReason } from '../report/reasons';
export { getShoutCard, type ShoutCardInfo } from '../shout/client';

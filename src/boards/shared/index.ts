/** What other features need of the boards without their screens. */
export { REPORT_REASONS } from '../report/reasons';
export { getShoutCard, type ShoutCardInfo } from '../shout/client';

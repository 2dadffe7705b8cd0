import { REPORT_REASONS } from '#/boards/shared';
import { shownTime } from '../../chat/conversations';
import type { ChatMessage } from '../../chat/records';
import type { ReportAttachment } from '../../navigation/routes';
import type { MessagesKey } from '../../ui/text';

export const MAX_REPORT_MESSAGES = 50;
export const MAX_REPORT_TEXT = 2000;

const LABELS: Record<string, MessagesKey | undefined> = {
  controlled_or_forced: 'messages.conversationDetail.reason_controlled',
  under_18: 'messages.conversationDetail.reason_under18',
  image_without_consent: 'messages.conversationDetail.reason_image',
  threats_harassment_stalking: 'messages.conversationDetail.reason_threats',
  scam_or_fake: 'messages.conversationDetail.reason_scam',
  drugs: 'messages.conversationDetail.reason_drugs',
  other_illegal: 'messages.conversationDetail.reason_illegal',
  something_else: 'messages.conversationDetail.reason_else',
};

/** The app's one table of reasons, in the messenger's own words. */
export const REASONS = REPORT_REASONS.map(({ code, urgent }) => ({
  code,
  urgent,
  label: LABELS[code] ?? 'messages.conversationDetail.reason_else',
}));

/** Only plain texts can go with a report. */
export const reportable = (messages: readonly ChatMessage[]): ChatMessage[] =>
  messages.filter(({ text, media, system, spent, call }) => text !== '' && !media && !system && !spent && !call);

export const attachmentsOf = (messages: readonly ChatMessage[], chosen: ReadonlySet<string>): ReportAttachment[] =>
  messages
    .filter(({ id }) => chosen.has(id))
    .map((message) => ({
      id: message.id,
      from: message.out ? 'me' : 'reported',
      body: message.text,
      ts: shownTime(message),
    }));

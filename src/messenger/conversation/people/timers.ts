import type { MessagesKey, Translate } from '../../ui/text';

export const TIMER_OPTIONS: { seconds: number; label: MessagesKey }[] = [
  { seconds: 0, label: 'messages.conversationDetail.timer_off' },
  { seconds: 3600, label: 'messages.conversationDetail.timer_1_hour' },
  { seconds: 86_400, label: 'messages.conversationDetail.timer_24_hours' },
  { seconds: 604_800, label: 'messages.conversationDetail.timer_7_days' },
  { seconds: 2_592_000, label: 'messages.conversationDetail.timer_30_days' },
];

/** The choice that a timer stands for; any other value in hours. */
export function timerName(seconds: number, t: Translate): string {
  const option = TIMER_OPTIONS.find((each) => each.seconds === seconds);
  return option ? t(option.label) : `${Math.round(seconds / 3600)}h`;
}

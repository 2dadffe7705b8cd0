import { clockTime } from '../chat/conversations';
import type { ChatMessage } from '../chat/records';
import { grouping } from '../ui/tokens';

/** A message as the thread draws it: where it stands in its stack of bubbles. */
export interface ThreadRow {
  message: ChatMessage;
  time: string;
  place: 'single' | 'first' | 'mid' | 'last';
  /** It ends its stack, and so shows the time or how far it has come. */
  showsMeta: boolean;
  /** In points. */
  gapAbove: number;
}

const isPlain = ({ text, media, system, spent, call, oneTime, out, status, ts }: ChatMessage) =>
  text !== '' && !media && !system && !spent && !call && !(oneTime && !out) && !(out && status === 'failed') && ts > 0;

/** Texts of one side that follow one another within the window stand in one stack. */
const belongTogether = (one: ChatMessage | undefined, other: ChatMessage | undefined) =>
  one !== undefined &&
  other !== undefined &&
  isPlain(one) &&
  isPlain(other) &&
  one.out === other.out &&
  Math.abs(other.ts - one.ts) <= grouping.windowMs;

export const rowsOf = (messages: readonly ChatMessage[]): ThreadRow[] =>
  messages.map((message, index) => {
    const before = messages[index - 1];
    const isStart = !belongTogether(before, message);
    const isEnd = !belongTogether(message, messages[index + 1]);
    const isUnspaced = !before || before.system === 'phoneChanged';
    return {
      message,
      time: clockTime(message.ts),
      place: isStart ? (isEnd ? 'single' : 'first') : isEnd ? 'last' : 'mid',
      showsMeta: isEnd,
      gapAbove: isUnspaced ? 0 : isStart ? grouping.gapBetween : grouping.gapIn,
    };
  });

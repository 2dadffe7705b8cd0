import { clockTime, shownTime } from '../chat/conversations';
import type { ChatMessage } from '../chat/records';
import { grouping } from '../ui/tokens';

/** A message and its neighbours, which decide how it is grouped. */
export interface ThreadRow {
  id: string;
  message: ChatMessage;
  before?: ChatMessage;
  after?: ChatMessage;
}

export interface RowLayout {
  time: string;
  place: 'single' | 'first' | 'mid' | 'last';
  /** It is the last of its group, and shows the time or the delivery state. */
  showsMeta: boolean;
  /** In points. */
  gapAbove: number;
  /** It is the first of its day, and not the first of the thread. */
  beginsDay: boolean;
}

const known = new WeakMap<ChatMessage, ThreadRow>();

/** Rows whose message and neighbours have not changed stay the same objects, so that only the others are drawn again. */
export const rowsOf = (messages: readonly ChatMessage[]): ThreadRow[] =>
  messages.map((message, index) => {
    const [before, after] = [messages[index - 1], messages[index + 1]];
    const held = known.get(message);
    if (held && held.before === before && held.after === after) return held;
    const row = { id: message.id, message, before, after };
    known.set(message, row);
    return row;
  });

const isPlain = ({ text, media, system, spent, call, oneTime, out, status, ts }: ChatMessage) =>
  text !== '' && !media && !system && !spent && !call && !(oneTime && !out) && !(out && status === 'failed') && ts > 0;

const isSameDay = (one: number, other: number): boolean =>
  new Date(one).toDateString() === new Date(other).toDateString();

/** Texts of one side that follow one another within the window, on the same day, make one group. */
const belongTogether = (one: ChatMessage | undefined, other: ChatMessage | undefined) =>
  one !== undefined &&
  other !== undefined &&
  isPlain(one) &&
  isPlain(other) &&
  one.out === other.out &&
  Math.abs(shownTime(other) - shownTime(one)) <= grouping.windowMs &&
  isSameDay(shownTime(one), shownTime(other));

export function layoutOf({ message, before, after }: ThreadRow): RowLayout {
  const isStart = !belongTogether(before, message);
  const isEnd = !belongTogether(message, after);
  const isUnspaced = !before || before.system === 'phoneChanged';
  return {
    time: clockTime(shownTime(message)),
    place: isStart ? (isEnd ? 'single' : 'first') : isEnd ? 'last' : 'mid',
    showsMeta: isEnd,
    beginsDay: before !== undefined && !isSameDay(shownTime(before), shownTime(message)),
    gapAbove: isUnspaced ? 0 : isStart ? grouping.gapBetween : grouping.gapIn,
  };
}

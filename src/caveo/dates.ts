import { writeDate } from '#/base/days';

const DAY = { day: '2-digit', month: 'short', year: 'numeric' } as const;

/** "05 Mar 2027"; what is no date is shown as it came. */
export const formatDay = (text: string): string => writeDate(text, DAY) ?? text;

/** "05 Mar 2027, 14:07" */
export const formatDayAndTime = (text: string): string =>
  writeDate(text, { ...DAY, hour: '2-digit', minute: '2-digit' }) ?? text;

/** "March 2027" */
export const monthLabel = (date: Date): string => date.toLocaleString('en-GB', { month: 'long', year: 'numeric' });

const DAY = { day: '2-digit', month: 'short', year: 'numeric' } as const;
const dayFormat = new Intl.DateTimeFormat('en-GB', DAY);
const timeFormat = new Intl.DateTimeFormat('en-GB', { ...DAY, hour: '2-digit', minute: '2-digit' });
const monthFormat = new Intl.DateTimeFormat('en-GB', { month: 'long', year: 'numeric' });

/** A day without an hour is that day wherever the phone is. */
const read = (text: string) => new Date(/^\d{4}-\d{2}-\d{2}$/.test(text) ? `${text}T00:00` : text);

const formatWith = (format: Intl.DateTimeFormat) => (text: string) => {
  const date = read(text);
  return Number.isNaN(date.getTime()) ? text : format.format(date);
};

/** "05 Mar 2027"; what is no date is shown as it came. */
export const formatDay = formatWith(dayFormat);

/** "05 Mar 2027, 14:07" */
export const formatDayAndTime = formatWith(timeFormat);

/** "March 2027" */
export const monthLabel = (date: Date): string => monthFormat.format(date);

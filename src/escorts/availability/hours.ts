import type { WorkingHoursWindow } from '../client';

/** One day as the form shows it. Its times stay while it is off. */
export interface DayHours {
  on: boolean;
  start: string;
  end: string;
}

/** By day of the week; 0 is Sunday. */
export type WeekHours = Record<number, DayHours>;

/** In the order in which they are shown. */
export const DAYS: readonly { day: number; label: string }[] = [
  { day: 1, label: 'Mon' },
  { day: 2, label: 'Tue' },
  { day: 3, label: 'Wed' },
  { day: 4, label: 'Thu' },
  { day: 5, label: 'Fri' },
  { day: 6, label: 'Sat' },
  { day: 0, label: 'Sun' },
];

export const OFF: DayHours = { on: false, start: '10:00', end: '22:00' };

export const weekOf = (windows: readonly WorkingHoursWindow[]): WeekHours =>
  Object.fromEntries(
    DAYS.map(({ day }) => {
      const window = windows.findLast(({ dayOfWeek }) => dayOfWeek === day);
      return [day, window ? { on: true, start: window.startTime.slice(0, 5), end: window.endTime.slice(0, 5) } : OFF];
    }),
  );

/** The keypad for figures has no colon, so it is put in behind the hour. No hour of two figures begins with 3 to 9. */
export const typedTime = (text: string): string =>
  text
    .replace('.', ':')
    .replace(/^[3-9]\d*$/, '0$&')
    .replace(/^(\d\d)(\d\d?)$/, '$1:$2');

export const isTime = (text: string): boolean => /^([01]\d|2[0-3]):[0-5]\d$/.test(text);

export const isWellFormed = (week: WeekHours): boolean =>
  Object.values(week).every(({ on, start, end }) => !on || (isTime(start) && isTime(end)));

export const windowsOf = (week: WeekHours): WorkingHoursWindow[] =>
  Object.entries(week).flatMap(([day, { on, start, end }]) =>
    on ? [{ dayOfWeek: Number(day), startTime: start, endTime: end }] : [],
  );

import { type Clock, DAY, SECOND } from '../clock.ts';
import { refuse } from '../http.ts';
import { drawCard } from './card/card.ts';
import type { IdentifierType } from './records.ts';
import type { Reports } from './reports.ts';
import { RED_CATEGORIES } from './stories.ts';

const LEAST_REPORTS = 3;
const A_DAY = 5;
/** More than this in ten seconds counts as automated. */
const AT_ONCE = 3;

/** Draws warning cards, for those and about those who may have one. */
export function createCards(clock: Clock, reports: Reports) {
  let isOpen = true;
  /** Drawing takes a second. The same card is drawn once. */
  const drawn = new Map<string, Buffer>();
  const made = new Map<string, number[]>();

  function checkLimits(userId: string) {
    const since = (time: number) => (made.get(userId) ?? []).filter((at) => at > clock.now() - time).length;
    if (since(DAY) >= A_DAY) refuse(429, 'DAILY_LIMIT', `You can create up to ${A_DAY} cards per day.`);
    if (since(10 * SECOND) >= AT_ONCE) refuse(429, 'RATE_LIMIT', 'Too many requests, please try again later.');
    made.set(userId, [...(made.get(userId) ?? []), clock.now()]);
  }

  return {
    make(userId: string, type: IdentifierType, value: string): Buffer {
      const warnings = reports.about(type, value).filter(({ flagType }) => flagType === 'red');
      const slugs = warnings.map(({ category }) => category);
      if (!isOpen) refuse(403, 'CARDS_OFF', 'Card sharing is not available yet.');
      if (slugs.length < LEAST_REPORTS) {
        refuse(422, 'TOO_FEW_REPORTS', `A card needs at least ${LEAST_REPORTS} reports.`);
      }
      if (slugs.every((slug) => slug === 'time_waster')) {
        refuse(422, 'TIME_WASTER_ONLY', 'Cards are not made for time-waster-only numbers.');
      }
      checkLimits(userId);

      const often = (slug: string) => slugs.filter((other) => other === slug).length;
      const categories = RED_CATEGORIES.filter(({ slug }) => slugs.includes(slug)).sort(
        (a, b) => often(b.slug) - often(a.slug),
      );
      const content = {
        value: type === 'phone' ? asWritten(value) : value,
        reports: slugs.length,
        categories: categories.map(({ shortLabel }) => shortLabel),
        date: new Date(clock.now()).toLocaleDateString('en-GB', { day: 'numeric', month: 'short', year: 'numeric' }),
      };
      const name = JSON.stringify(content);
      const card = drawn.get(name) ?? drawCard(content);
      drawn.set(name, card);
      return card;
    },
    switch(open: boolean) {
      isOpen = open;
    },
    reset() {
      isOpen = true;
      made.clear();
    },
  };
}

/** "447700900123" as people in the United Kingdom write it; other countries' numbers with their code. */
const asWritten = (digits: string) =>
  /^44\d{9,10}$/.test(digits) ? `0${digits.slice(2, 6)} ${digits.slice(6)}` : `+${digits}`;

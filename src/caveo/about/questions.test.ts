import { QUESTIONS } from './questions';

const answerTo = (start: string) => QUESTIONS.find(({ question }) => question.startsWith(start))?.answer;

test('the answers promise what the app does', () => {
  // A report can be withdrawn by a moderator, not deleted.
  expect(answerTo('Can I edit or remove')).toMatch(/ask for a report to be withdrawn.*Nothing is deleted\.$/);
  expect(answerTo('How do I report')).toContain('pick two categories');
  // There is no way in by an advert.
  expect(answerTo('How does verification')).toMatch(/passport or photo ID.*face check/);
  expect(answerTo('How does verification')).not.toMatch(/advert|link/i);
  expect(new Set(QUESTIONS.map(({ question }) => question)).size).toBe(9);
});

/*
 * Hands the shared change tests two changes of this client: filing a green flag and adding a note
 * to a report. Both entries read what is already there and return the change unsent, so an entry
 * made by the sending can be told from older ones.
 */
import { testChanges } from '#/api/testing/changes';

const FLAG = {
  identifierType: 'phone',
  identifierValue: '07700 900999',
  categories: ['punctual'],
  location: 'Leeds',
  incidentDate: '2026-03-07',
  incidentTime: '21:30',
  details: 'Kind.',
} as const;

// A red flag goes as a form with photos, which leaves in another way.
testChanges(
  () => require('./client') as typeof import('./client'),
  {
    async 'file a green flag'({ app, token }) {
      const { reports } = await app.getMyReports(token, 'green', 1);
      // Copied because `as const` makes the list readonly, while the input type asks for a mutable
      // one.
      return app.createGreenFlag(token, { ...FLAG, categories: [...FLAG.categories] }, reports);
    },
    async 'add to a report'({ app, token }) {
      const { reports } = await app.getMyReports(token, 'red', 1);
      return app.addReportUpdate(token, await app.getReportById(token, reports[0]?.id ?? ''), 'It happened again.');
    },
  },
  { enter: (app, token) => app.getMyFlagCounts(token) },
);

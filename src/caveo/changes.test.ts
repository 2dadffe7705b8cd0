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
    'file a green flag': ({ app, token }) => app.createGreenFlag(token, { ...FLAG, categories: [...FLAG.categories] }),
    'add to a report': async ({ app, token }) =>
      app.addReportUpdate(token, (await app.getMyReports(token)).reports[0]?.id ?? '', 'It happened again.'),
  },
  { enter: (app, token) => app.getMyFlagCounts(token) },
);

import { cleanDetail, createDiagnostics } from './diagnostics';

test('only details on the list get through', () => {
  expect(cleanDetail({ err: 'x', peerId: 'u', count: Number.POSITIVE_INFINITY, total: 3, stage: {}, kind: 5 })).toEqual(
    {
      err: 'x',
      total: 3,
      kind: 'unknown',
    },
  );
});

test('warns once a minute for each name and scope, and of every error', () => {
  const sent: string[] = [];
  const report = createDiagnostics({
    exception: (error, about) => void sent.push(`error ${(error as Error).message} ${about?.tags?.scope}`),
    message: (text, { tags }) => void sent.push(`warning ${text} ${tags?.scope}`),
    breadcrumb: () => {
      throw new Error('no room');
    },
  });
  report('opk_mint_failed', { scope: 'peer' }, false, 0);
  report('opk_mint_failed', { scope: 'self' }, false, 30000);
  report('opk_mint_failed', { scope: 'peer' }, false, 59999);
  report('opk_mint_failed', { scope: 'peer' }, false, 60000);
  report('Bad_name', undefined, true, 60000);
  report('Bad_name', undefined, true, 60000);
  expect(sent).toEqual([
    'warning Messages: opk_mint_failed peer',
    'warning Messages: opk_mint_failed self',
    'warning Messages: opk_mint_failed peer',
    'error Messages: unknown undefined',
    'error Messages: unknown undefined',
  ]);
});

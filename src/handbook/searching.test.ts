/*
 * Builds small documents, indexes them and searches them with typed text, by the same path of
 * three calls each time. The cases fix where a snippet comes from, how it is cut, the limits on
 * queries and results, and that markup does not get in the way of a phrase.
 */
import { readDocument } from './documents';
import { findSections, queryOf, searchIndexOf } from './searching';

const document = (id: string, ...sections: object[]) => {
  const doc = readDocument({ id, title: id.toUpperCase(), sections });
  if (!doc) throw new Error('There is no document');
  return doc;
};
const search = (typed: string, ...documents: ReturnType<typeof document>[]) =>
  findSections(searchIndexOf(documents), queryOf(typed));

/**
 * "Door" begins at 65, after 60 letters, a space and "The ". That leaves more than 48 characters
 * before it and more than 90 after it, so the snippet is cut on both sides.
 */
const long = `${'a'.repeat(60)} The Door opens ${'z'.repeat(200)}`;
const guide = document(
  'guide',
  { label: 'Start', heading: 'Doors', summary: 'A door in short', body: 'Nothing about it.' },
  { label: 'Way out', heading: 'Leave', body: long },
  { label: 'Door', heading: 'Frames', body: 'Wood.' },
);

it('shows what was found with the text around it, from the body, the summary or the label', () => {
  expect(search(' dOOr ', guide)).toEqual([
    expect.objectContaining({ docTitle: 'GUIDE', index: 0, snippet: { pre: 'A ', match: 'door', post: ' in short' } }),
    expect.objectContaining({
      index: 1,
      snippet: { pre: `…${long.slice(65 - 48, 65)}`, match: 'Door', post: `${long.slice(69, 69 + 90)}…` },
    }),
    expect.objectContaining({ index: 2, snippet: { pre: '', match: 'Door', post: '' } }),
  ]);
});

// Runs of spaces are reduced to one in the texts but not in the query, so two typed spaces find
// nothing.
it('needs two letters, and gives at most 40 sections', () => {
  const many = document('many', ...Array.from({ length: 50 }, () => ({ body: 'the same' })));
  expect(search(' s ', many)).toEqual([]);
  expect(search('same', many)).toHaveLength(40);
  expect(search('the  same', many)).toEqual([]);
});

// The first phrase crosses a line break and the end of a bold phrase; the second is typed with a
// straight apostrophe where the text has a curved one.
it.each(['the room number, first', "don't"])('finds "%s" as it is read on the page', (words) => {
  const body = '### Hotels\n- Ask for the name and the\n  **room number**, first. Don’t go up without it.';
  expect(search(words, document('guide', { body }))).toHaveLength(1);
});

import type { CodeDocument } from './documents';

export interface CodeSearchResult {
  docId: string;
  docTitle: string;
  /** Of the section in its document. */
  index: number;
  label: string;
  snippet: { pre: string; match: string; post: string };
}

interface Entry extends Omit<CodeSearchResult, 'snippet'> {
  /** Everything that is searched, in lower case. */
  haystack: string;
  /** Where a snippet is cut from, the first that holds the query. */
  texts: { written: string; lower: string }[];
}

type SearchIndex = readonly Entry[];

const SHORTEST_QUERY = 2;
const MOST_RESULTS = 40;
const BEFORE = 48;
const AFTER = 90;

/** A text as it is read: its markers, and the line breaks within a paragraph, would part words that stand together. */
const asRead = (text: string): string =>
  text.replace(/^[ \t]*(#{3,4}|>( \[!\w+\])?|[-*]|\d+\.)[ \t]+|\*+/gm, '').replace(/\s+/g, ' ');

/** Texts are set with another apostrophe than most keyboards type. */
const fold = (text: string): string => text.toLowerCase().replaceAll('’', "'");

/** Prepared once for a set of documents, so that a typed letter only compares. */
export const searchIndexOf = (documents: readonly CodeDocument[]): SearchIndex =>
  documents.flatMap(({ id, title, sections }) =>
    sections.map(({ label, heading, summary, body }, index) => {
      const texts = [body, summary].map(asRead);
      return {
        docId: id,
        docTitle: title,
        index,
        label,
        haystack: fold([label, heading, ...texts].join('\n')),
        texts: texts.map((written) => ({ written, lower: fold(written) })),
      };
    }),
  );

export const queryOf = (typed: string): string => fold(typed.trim());
export const isSearching = (query: string): boolean => query.length >= SHORTEST_QUERY;

export function findSections(index: SearchIndex, query: string): CodeSearchResult[] {
  if (!isSearching(query)) return [];
  const results: CodeSearchResult[] = [];
  for (const { haystack, texts, ...entry } of index) {
    if (!haystack.includes(query)) continue;
    results.push({ ...entry, snippet: snippetOf(texts, query) ?? { pre: '', match: entry.label, post: '' } });
    if (results.length === MOST_RESULTS) break;
  }
  return results;
}

function snippetOf(texts: Entry['texts'], query: string) {
  for (const { written, lower } of texts) {
    const at = lower.indexOf(query);
    if (at === -1) continue;
    const end = at + query.length;
    const [from, to] = [Math.max(0, at - BEFORE), Math.min(written.length, end + AFTER)];
    return {
      pre: (from > 0 ? '…' : '') + written.slice(from, at),
      match: written.slice(at, end),
      post: written.slice(end, to) + (to < written.length ? '…' : ''),
    };
  }
  return null;
}

/** One section of a document. Sections are addressed by their place in the document, counted from 0. */
export interface CodeSection {
  label: string;
  heading: string;
  summary: string;
  /** In the handbook's own markdown dialect; missing in the list of documents. */
  body: string;
  isCrisisCard: boolean;
  /** The text is still to be written. */
  placeholder: boolean;
}

export interface CodeDocument {
  id: string;
  title: string;
  /** "foundation" is read first, "chapter" are the others; documents of any other role are not shown. */
  role: string;
  chapter: string | number;
  tagline: string;
  summary: string;
  accent: string;
  version?: number;
  contentVersion?: unknown;
  sections: CodeSection[];
}

export interface CodeManifest {
  documents: CodeDocument[];
}

/** The section that was shown last. */
export interface ReadingPosition {
  docId: string;
  index: number;
}

export const GOLD = '#c9a24b';
export const GOLD_BRIGHT = '#e8c987';
export const CRISIS_RED = '#e4566e';
export const READ_GREEN = '#5fc9a6';

const text = (value: unknown) => (typeof value === 'string' ? value : '');
const record = (value: unknown) =>
  (typeof value === 'object' && value !== null ? value : {}) as Record<string, unknown>;

function readSection(value: unknown): CodeSection {
  const { label, heading, summary, body, isCrisisCard, placeholder } = record(value);
  return {
    label: text(label),
    heading: text(heading),
    summary: text(summary),
    body: text(body),
    isCrisisCard: isCrisisCard === true,
    placeholder: placeholder === true,
  };
}

/** Replaces missing and mistyped fields, so that every screen can draw the document; null without an id. */
export function readDocument(value: unknown): CodeDocument | null {
  const document = record(value);
  if (!text(document.id)) return null;
  return {
    ...document,
    id: text(document.id),
    title: text(document.title),
    role: text(document.role),
    chapter: typeof document.chapter === 'number' ? document.chapter : text(document.chapter),
    tagline: text(document.tagline),
    summary: text(document.summary),
    accent: text(document.accent),
    // An odd entry keeps its place: the sections after it would change their numbers.
    sections: Array.isArray(document.sections) ? document.sections.map(readSection) : [],
  };
}

export const readDocuments = (values: readonly unknown[]): CodeDocument[] =>
  values.flatMap((value) => readDocument(value) ?? []);

export const accentOf = ({ accent }: Pick<CodeDocument, 'accent'>): string =>
  /^#[0-9a-f]{6}$/i.test(accent) ? accent : GOLD;

/** "00", "01" … "12": how a section is named everywhere. */
export const sectionNumber = (index: number): string => String(index).padStart(2, '0');

export const foundationOf = (documents: readonly CodeDocument[]) => documents.find(({ role }) => role === 'foundation');
export const chaptersOf = (documents: readonly CodeDocument[]) => documents.filter(({ role }) => role === 'chapter');

/** How much of a document has been read, from 0 to 1. */
export const progressOf = ({ sections }: Pick<CodeDocument, 'sections'>, sectionsRead: number): number =>
  Math.min(1, sectionsRead / (sections.length || 1));

export const percentOf = (progress = 0): number => Math.round(progress * 100);

/** Whether the stored copy of a listed document is as new as the list says. */
export const isCurrent = (listed: CodeDocument, copy: CodeDocument | null): boolean =>
  copy !== null &&
  copy.contentVersion === listed.contentVersion &&
  Number(copy.version ?? Number.NaN) >= Number(listed.version ?? Number.NaN);

/** The foundation, then the chapters by their marks: the order while the list itself has not come. */
export function inChapterOrder(documents: readonly CodeDocument[]): CodeDocument[] {
  const place = ({ role }: CodeDocument) => (role === 'foundation' ? 0 : 1);
  return [...documents].sort(
    (a, b) =>
      place(a) - place(b) ||
      String(a.chapter).localeCompare(String(b.chapter), 'en', { numeric: true }) ||
      a.title.localeCompare(b.title, 'en'),
  );
}

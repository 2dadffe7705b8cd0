import type { ChatMessage } from '../records';
import type { Backing } from './collection';
import type { MediaFiles } from './mediaFiles';
import { noteRead } from './watch';

/** Rows per page. A change of a row writes its page only. */
const PAGE_SIZE = 100;
/** In characters. Another program than this app may send far longer texts. */
const FULL_PAGE = 200_000;
const noRows: readonly ChatMessage[] = [];

interface Page {
  number: number;
  rows: readonly ChatMessage[];
}

interface Thread {
  pages: Page[];
  /** The rows of all pages. */
  rows: readonly ChatMessage[];
}

/** Conversations by id, each in pages of its own. A row is replaced, never changed. */
export class Threads {
  private threads = new Map<string, Thread>();
  private version = 0;
  /** Hears of the rows that were removed, so that nothing of them goes out any more. */
  onRemoved: ((rows: readonly ChatMessage[]) => void) | undefined;

  constructor(
    private readonly name: string,
    private readonly backing: Backing,
    private readonly files: MediaFiles,
  ) {}

  async load() {
    const { records } = this.backing;
    const names = await records.secureNames(`${this.name}/`);
    const stored = await Promise.all(names.map((name) => records.loadSecure<ChatMessage[]>(name)));
    const pages = names.flatMap((name, index) => {
      const [, id = '', number = ''] = name.split('/');
      const rows = stored[index];
      // Skips a damaged page. Its number is used again.
      return Array.isArray(rows) ? [{ id: decodeURIComponent(id), number: Number(number), rows }] : [];
    });
    for (const { id, number, rows } of pages.sort((a, b) => a.number - b.number)) {
      const thread = this.threads.get(id) ?? { pages: [], rows: noRows };
      thread.pages.push({ number, rows });
      this.threads.set(id, thread);
    }
    for (const thread of this.threads.values()) thread.rows = joined(thread.pages);
  }

  rows(id: string): readonly ChatMessage[] {
    const read = this.threads.get(id)?.rows ?? noRows;
    noteRead(() => (this.threads.get(id)?.rows ?? noRows) === read);
    return read;
  }

  row = (id: string, rowId: string) => this.rows(id).findLast((row) => row.id === rowId);
  has = (id: string, rowId: string) => this.row(id, rowId) !== undefined;

  /** The ids of all threads that have rows. */
  ids(): string[] {
    const read = this.version;
    noteRead(() => this.version === read);
    return [...this.threads.keys()];
  }

  /** Inserts the row before `beforeRow`, or at the end when there is no such row. */
  append(id: string, row: ChatMessage, beforeRow?: string) {
    if (id === '') return;
    const before = beforeRow === undefined ? undefined : this.row(id, beforeRow);
    if (before) return this.changeRows(id, (rows) => rows.flatMap((held) => (held === before ? [row, held] : [held])));

    const { pages, rows } = this.threads.get(id) ?? { pages: [], rows: noRows };
    const last = pages.at(-1);
    const hasRoom = last && last.rows.length < PAGE_SIZE && lengthOf(last.rows) < FULL_PAGE;
    const page = { number: last ? last.number + (hasRoom ? 0 : 1) : 0, rows: (hasRoom ? last.rows : []).concat(row) };
    this.replace(id, { pages: [...(hasRoom ? pages.slice(0, -1) : pages), page], rows: rows.concat(row) }, [
      page.number,
    ]);
  }

  /** Does nothing when there is no such row. */
  change(id: string, rowId: string, change: (row: ChatMessage) => ChatMessage) {
    const held = this.row(id, rowId);
    const next = held && change(held);
    if (!next || next === held) return;
    this.changeRows(id, (rows) => rows.map((row) => (row === held ? next : row)));
    if (held.media && next.media?.file !== held.media.file) this.files.remove(held.media.file);
  }

  /** Changes many rows in one pass. Their files must stay the same. */
  markRows(id: string, rowIds: ReadonlySet<string>, mark: (row: ChatMessage) => ChatMessage) {
    this.changeRows(id, (rows) => rows.map((row) => (rowIds.has(row.id) ? mark(row) : row)));
  }

  patch = (id: string, rowId: string, fields: Partial<ChatMessage>) =>
    this.change(id, rowId, (row) => ({ ...row, ...fields }));

  /**
   * Removes rows together with their files, in one thread or in all. With `mayLeave`, texts that are on their way still
   * go out.
   */
  removeRows(isUnwanted: (row: ChatMessage) => boolean, inThread?: string, mayLeave = false) {
    for (const id of inThread === undefined ? [...this.threads.keys()] : [inThread]) {
      const gone = this.threads.get(id)?.rows.filter(isUnwanted) ?? [];
      if (gone.length === 0) continue;
      const all = new Set(gone);
      this.changeRows(id, (rows) => rows.filter((row) => !all.has(row)));
      for (const { media } of gone) if (media) this.files.remove(media.file);
      if (!mayLeave) this.onRemoved?.(gone);
    }
  }

  remove = (id: string, mayLeave?: boolean) => this.removeRows(() => true, id, mayLeave);
  clear = () => this.removeRows(() => true);

  private changeRows(id: string, change: (rows: readonly ChatMessage[]) => readonly ChatMessage[]) {
    const changed: number[] = [];
    const pages = (this.threads.get(id)?.pages ?? []).map((page) => {
      const rows = change(page.rows);
      if (rows.length === page.rows.length && rows.every((row, index) => row === page.rows[index])) return page;
      changed.push(page.number);
      return { ...page, rows };
    });
    if (changed.length === 0) return;
    const left = pages.filter(({ rows }) => rows.length > 0);
    this.replace(id, { pages: left, rows: joined(left) }, changed);
  }

  private replace(id: string, thread: Thread, changed: number[]) {
    const isEmpty = thread.pages.length === 0;
    if (isEmpty || !this.threads.has(id)) this.version += 1;
    if (isEmpty) this.threads.delete(id);
    else this.threads.set(id, thread);
    for (const number of changed) this.write(id, number);
    this.backing.changes.tell();
  }

  private write(id: string, number: number) {
    const { records, writer } = this.backing;
    const name = pageName(this.name, id, number);
    const rowsNow = () => this.threads.get(id)?.pages.find((page) => page.number === number)?.rows;
    writer.add(name, rowsNow() ? 'record' : 'removal', () => {
      const rows = rowsNow();
      return rows ? records.saveSecure(name, rows) : records.removeSecure(name);
    });
  }
}

const lengthOf = (rows: readonly ChatMessage[]) => rows.reduce((sum, { text }) => sum + text.length, 0);

export const pageName = (name: string, thread: string, number: number) =>
  `${name}/${encodeURIComponent(thread)}/${number}`;

export const inPages = <Row>(rows: Row[]) =>
  Array.from({ length: Math.ceil(rows.length / PAGE_SIZE) }, (_, number) =>
    rows.slice(number * PAGE_SIZE, (number + 1) * PAGE_SIZE),
  );

const joined = (pages: Page[]) => (pages.length === 1 && pages[0] ? pages[0].rows : pages.flatMap(({ rows }) => rows));

import { ignoreFailure } from '#/base/inBackground';
import { createStore } from '#/base/store';
import { within } from '#/base/wait';
import { fetchDocument, fetchManifest } from './client';
import {
  type CodeDocument,
  foundationOf,
  inChapterOrder,
  isCurrent,
  progressOf,
  type ReadingPosition,
  readDocument,
  readDocuments,
} from './documents';
import { cacheDoc, cachedDocIds, clearingsOf, getCachedDoc, getLast, getPosition, getReadSet } from './readingStore';

/** How long an opening waits for the back end where the phone has a copy. */
export const FRESH_COPY_MS = 2000;

type HandbookView = 'library' | 'const' | 'search';

interface OpenDocument {
  /** Counts the openings: each one begins a reader of its own. */
  opening: number;
  doc: CodeDocument;
  startIndex: number;
  read: ReadonlySet<number>;
}

export interface HandbookState {
  /** What the back end has listed; null until it has answered once. */
  listed: readonly CodeDocument[] | null;
  /** The documents on this phone, in the order of their chapter marks. */
  stored: readonly CodeDocument[];
  /** The list has been asked for and has not come yet. */
  isLoading: boolean;
  /** Why the list did not come. */
  error: string | null;
  last: ReadingPosition | null;
  /** By document, from 0 to 1. */
  progress: ReadonlyMap<string, number>;
  view: HandbookView;
  overview: { doc: CodeDocument; lastIndex: number } | null;
  reader: OpenDocument | null;
  /** A document is on its way into the reader. */
  isOpening: boolean;
}

interface Options {
  userId: string;
  token: string | null;
  /** A document could neither be fetched nor found on this phone. */
  onMissing(): void;
  /** The crisis card shall show. */
  onCrisis(): void;
}

/** The stored documents take the list's place until that has come. */
export const documentsOf = ({ listed, stored }: HandbookState) => listed ?? stored;

/** The handbook of one reader, from the list of documents to the open page. */
export function createHandbook({ userId, token: firstToken, onMissing, onCrisis }: Options) {
  const { get, patch, subscribe } = createStore<HandbookState>({
    listed: null,
    stored: [],
    isLoading: true,
    error: null,
    last: null,
    progress: new Map(),
    view: 'library',
    overview: null,
    reader: null,
    isOpening: false,
  });
  let token = firstToken;
  let isStopped = false;
  let downloads = 0;
  let openings = 0;

  const find = (docId: string) => documentsOf(get()).find(({ id }) => id === docId);

  async function refreshProgress() {
    const read = await Promise.all(
      documentsOf(get()).map(async (doc) => {
        const { size } = await getReadSet(userId, doc.id).catch(() => new Set());
        return [doc.id, progressOf(doc, size)] as const;
      }),
    );
    patch({ progress: new Map(read) });
  }

  const refreshLast = async () => patch({ last: await getLast(userId).catch(() => null) });

  async function refreshStored() {
    const ids = await cachedDocIds(userId).catch(() => []);
    const copies = await Promise.all(ids.map((id) => getCachedDoc(userId, id).catch(() => null)));
    patch({ stored: inChapterOrder(copies.filter((copy) => copy !== null)) });
  }

  /** The document from the back end. It is kept on the phone, unless its reader has signed out meanwhile. */
  async function download(docId: string): Promise<{ doc: CodeDocument; kept: Promise<void> }> {
    const begunAt = clearingsOf(userId);
    const document = (await fetchDocument(token, docId))?.document;
    const doc = readDocument(document);
    if (!doc) throw new Error('There is no document in the answer.');
    return { doc, kept: cacheDoc(userId, document, begunAt).catch(ignoreFailure) };
  }

  async function load() {
    patch({ isLoading: true, error: null });
    try {
      const documents = (await fetchManifest(token))?.documents;
      // Anything else than a list says nothing about the handbook: it may be complete.
      if (!Array.isArray(documents)) throw new Error();
      const listed = readDocuments(documents);
      patch({ listed, isLoading: false });
      await refreshProgress();
      await keepCopies(listed);
    } catch (error) {
      // A list that was loaded before stays.
      const message = (error as Error).message || 'Could not load Dar Ozor.';
      patch({ isLoading: false, error: get().listed ? null : message });
    }
  }

  /** Brings the copies on the phone up to date, one document after the other; a newer list ends the pass. */
  async function keepCopies(listed: readonly CodeDocument[]) {
    downloads += 1;
    const mine = downloads;
    const isOver = () => isStopped || mine !== downloads;
    for (const doc of listed) {
      if (isOver()) return;
      const copy = await getCachedDoc(userId, doc.id).catch(() => null);
      if (isOver()) return;
      if (!isCurrent(doc, copy)) {
        await download(doc.id).then(({ kept }) => kept, ignoreFailure);
      }
    }
    if (!isOver()) await refreshStored();
  }

  async function open(docId: string, index: number) {
    openings += 1;
    const opening = openings;
    patch({ isOpening: true });

    const fresh = download(docId).then(
      ({ doc }) => doc,
      () => null,
    );
    const copy = await getCachedDoc(userId, docId).catch(() => null);
    const doc = (await (copy ? within(FRESH_COPY_MS, fresh) : fresh)) ?? copy;
    const read = await getReadSet(userId, docId).catch(() => new Set<number>());

    if (isStopped || opening !== openings) return;
    const startIndex = Math.max(0, Math.min(index, (doc?.sections.length ?? 0) - 1));
    patch({ isOpening: false, ...(doc && { reader: { opening, doc, startIndex, read } }) });
    if (!doc) onMissing();
  }

  /** Cancels the opening that is under way: the user has gone elsewhere. */
  function giveUpOpening() {
    openings += 1;
    patch({ isOpening: false });
  }

  async function showOverview(docId: string) {
    const doc = find(docId);
    if (!doc) return;
    giveUpOpening();
    const lastIndex = await getPosition(userId, docId).catch(() => 0);
    patch({ overview: { doc, lastIndex } });
  }

  return {
    get,
    subscribe,
    /** Returns what stops it: a document that is on its way is then only stored. */
    start() {
      isStopped = false;
      void Promise.all([refreshStored(), refreshLast()]).then(refreshProgress);
      void load();
      return () => {
        isStopped = true;
      };
    },
    actions: {
      load,
      /** A renewed token brings the newest list, unless one is already on its way. */
      renewToken(next: string | null) {
        if (next === token) return;
        token = next;
        if (!get().isLoading) void load();
      },
      open,
      showOverview,
      closeOverview() {
        giveUpOpening();
        patch({ overview: null });
      },
      closeReader() {
        patch({ reader: null });
        void refreshLast();
        void refreshProgress();
      },
      show(view: HandbookView) {
        giveUpOpening();
        patch({ view });
        if (view === 'search') void refreshStored();
      },
      showCentre() {
        const foundation = foundationOf(documentsOf(get()));
        if (foundation) void showOverview(foundation.id);
        else patch({ view: 'library' });
      },
      /** Cancels an opening first: a reader would hide the tab bar, and with it the alarm. */
      showCrisis() {
        giveUpOpening();
        onCrisis();
      },
    },
  };
}

export type Handbook = ReturnType<typeof createHandbook>;

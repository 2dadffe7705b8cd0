import { randomUUID } from 'node:crypto';
import { type Clock, MINUTE } from '../clock.ts';
import { drawScreenshot } from './card/screenshot.ts';
import type { IdentifierType, Report, SearchLogEntry } from './records.ts';
import { seedReports, seedSearches } from './seed.ts';

/** The app repeats a report whose answer got lost. */
const REPEAT_WITHIN = 10 * MINUTE;

export interface Photo {
  type: string;
  data: Buffer;
}

type NewReport = Omit<Report, 'id' | 'createdAt' | 'updates' | 'photoIds'> & { photos: Photo[] };

/** What members have told about clients, and who searched for whom. */
export class Reports {
  private all: Report[] = [];
  private photos = new Map<string, Photo>();
  private searches = new Map<string, SearchLogEntry[]>();

  constructor(private readonly clock: Clock) {}

  reset() {
    const now = this.clock.now();
    this.all = seedReports(now);
    this.searches = new Map([['u-marisol', seedSearches(now)]]);
    this.photos.clear();
    this.all.forEach((report, index) => {
      if (report.flagType === 'red' && index % 9 === 0) report.photoIds = index % 2 ? ['0'] : ['0', '1'];
    });
  }

  about(type: IdentifierType, value: string) {
    return this.newestFirst((report) => report.identifierType === type && report.valueNormalized === value);
  }

  by(userId: string, flagType?: string | null) {
    return this.newestFirst((report) => report.reporterId === userId && (!flagType || report.flagType === flagType));
  }

  find(userId: string, id: string | undefined) {
    return this.all.find((report) => report.id === id && report.reporterId === userId);
  }

  file({ photos, ...report }: NewReport): Report {
    const told = JSON.stringify([report, photos.map(({ data }) => data.length)]);
    const since = this.clock.now() - REPEAT_WITHIN;
    const before = this.all.find((other) => other.createdAt > since && this.told.get(other) === told);
    if (before) return before;

    const photoIds = photos.map((photo) => {
      const id = randomUUID();
      this.photos.set(id, photo);
      return id;
    });
    const filed: Report = { ...report, id: randomUUID(), photoIds, updates: [], createdAt: this.clock.now() };
    this.told.set(filed, told);
    this.all.push(filed);
    return filed;
  }

  photo(id = ''): Photo | undefined {
    // Photos of seeded reports are drawn when they are first loaded.
    return id.length === 1 ? { type: 'image/png', data: drawScreenshot(Number(id)) } : this.photos.get(id);
  }

  searchesBy(userId: string): SearchLogEntry[] {
    return this.searches.get(userId) ?? [];
  }

  logSearch(userId: string, entry: SearchLogEntry) {
    this.searches.set(userId, [entry, ...this.searchesBy(userId)]);
  }

  /** What a report said when it arrived. */
  private told = new WeakMap<Report, string>();

  private newestFirst(isWanted: (report: Report) => boolean) {
    return this.all.filter(isWanted).sort((a, b) => b.createdAt - a.createdAt);
  }
}

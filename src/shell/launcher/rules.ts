import type { AccessibleApp } from '#/api/launcher';
import { appState, isClosedForMaintenance } from '#/gates';
import type { TextKey } from '#/i18n';

/** The sub-apps that have a tile, in their order on the launcher. */
export const LAUNCHER_ORDER = ['caveo', 'escorts', 'arrangements', 'creator', 'ovelo', 'shop'] as const;
export type LauncherKey = (typeof LAUNCHER_ORDER)[number];

export const BYLINE = ' by Kestrava';

interface TileState {
  /** What a tap does; "nothing" takes no touches at all. */
  tap: 'open' | 'maintenance' | 'comingSoon' | 'nothing';
  caption?: TextKey;
}

export function tileState(app: AccessibleApp): TileState {
  switch (appState(app)) {
    case 'live':
      return { tap: 'open' };
    case 'maintenance':
      return isClosedForMaintenance(app)
        ? { tap: 'maintenance', caption: 'launcher.under_maintenance' }
        : { tap: 'open', caption: 'launcher.in_maintenance' };
    case 'hidden':
      return { tap: 'nothing', caption: 'launcher.in_dev' };
    default:
      return { tap: 'comingSoon' };
  }
}

/** The name without the byline, which the tile shows on a line of its own. */
export const tileName = ({ label }: AccessibleApp): string =>
  label.endsWith(BYLINE) ? label.slice(0, -BYLINE.length) : label;

/** The entries that have a tile, in the launcher's own order. */
export const tilesOf = (apps: readonly AccessibleApp[]) =>
  LAUNCHER_ORDER.flatMap((key) => {
    const app = apps.find(({ app_key }) => app_key === key);
    return app ? [{ key, app }] : [];
  });

/** The width of the longest name at the usual text size, in points. */
const LONGEST_NAME = 99;

/**
 * There are always three tiles in a row. This is how much their names can grow with the phone's text size without being
 * cut.
 */
export const largestName = (windowWidth: number): number => Math.max(1, (windowWidth / 3 - 10) / LONGEST_NAME);

const GRID = {
  rows: Math.ceil(LAUNCHER_ORDER.length / 3),
  /** A tile's picture and the space around it. */
  tile: 88,
  /** A tile's name and byline, at the usual text size. */
  words: 35,
  caption: 16,
};
/** The card's space, and its two lines of text at the usual size. */
const TOUR_CARD = { frame: 28, words: 38 };
const LOCKUP = { least: 48, largest: 160, clear: 24 };

/**
 * How the launcher shares out its height, in points. Grid and tour card have their room before they are known, so nothing
 * moves when they come. On a low phone the logo shrinks.
 */
export function shareRoom(height: number, fontScale: number, nameScale: number) {
  const grid = GRID.rows * (GRID.tile + GRID.words * nameScale) + GRID.caption * nameScale;
  const tour = TOUR_CARD.frame + TOUR_CARD.words * fontScale;
  const lockup = Math.min(LOCKUP.largest, Math.max(LOCKUP.least, height - grid - tour - LOCKUP.clear));
  return { grid, lockup, tour };
}

/** Where a tile that lives on the web leads; without a hand-off token the page asks the user to sign in itself. */
export const handoffAddress = (url: string, token?: string): string =>
  token ? `${url.replace(/\/+$/, '')}/handoff?t=${encodeURIComponent(token)}` : url;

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
const LONGEST_NAME = 92;

/**
 * There are always three tiles in a row. This is how much their names can grow with the phone's text size without being
 * cut.
 */
export const largestName = (windowWidth: number): number => Math.max(1, (windowWidth / 3 - 10) / LONGEST_NAME);

/** Where a tile that lives on the web leads; without a hand-off token the page asks the user to sign in itself. */
export const handoffAddress = (url: string, token?: string): string =>
  token ? `${url.replace(/\/+$/, '')}/handoff?t=${encodeURIComponent(token)}` : url;

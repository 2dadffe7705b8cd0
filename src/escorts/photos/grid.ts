const COLUMNS = 3;
const GAP = 7;

export interface Grid {
  /** The width of one tile. */
  width: number;
  height: number;
}

export interface Spot {
  x: number;
  y: number;
}

/** Three upright tiles side by side. */
export function gridOf(available: number): Grid {
  const width = (available - (COLUMNS - 1) * GAP) / COLUMNS;
  return { width, height: (width * 4) / 3 };
}

export const spotOf = (index: number, { width, height }: Grid): Spot => ({
  x: (index % COLUMNS) * (width + GAP),
  y: Math.floor(index / COLUMNS) * (height + GAP),
});

export const gridHeight = (tiles: number, { height }: Grid): number =>
  Math.ceil(tiles / COLUMNS) * (height + GAP) - GAP;

const within = (value: number, low: number, high: number) => Math.min(high, Math.max(low, value));

/** The index of the place under the middle of a tile whose corner is at `x` and `y`. */
export function placeAt({ x, y }: Spot, { width, height }: Grid, photos: number): number {
  const column = within(Math.floor((x + width / 2) / (width + GAP)), 0, COLUMNS - 1);
  const row = Math.max(0, Math.floor((y + height / 2) / (height + GAP)));
  return within(row * COLUMNS + column, 0, photos - 1);
}

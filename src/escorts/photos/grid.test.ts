import { gridHeight, gridOf, placeAt, spotOf } from './grid';

const grid = gridOf(314);

test.each([
  ['where it stands', spotOf(4, grid), 4],
  ['left of and above everything', { x: -500, y: -500 }, 0],
  ['right of everything', { x: 900, y: 0 }, 2],
  ['below the last photo', { x: 0, y: 5000 }, 6],
  ['half a tile to the right', { x: grid.width / 2 + 8, y: 0 }, 1],
])('a photo held %s falls into place', (_, spot, place) => {
  expect(placeAt(spot, grid, 7)).toBe(place);
});

test('ten tiles take four rows', () => {
  expect(gridHeight(10, grid)).toBeCloseTo(4 * grid.height + 3 * 7);
});

import { constellationFor } from './constellationGeometry';

const rounded = ({ x, y }: { x: number; y: number }) => [Math.round(x * 10) / 10, Math.round(y * 10) / 10];

it('puts five chapters around the cover, with every label inside the window', () => {
  const { height, cover, chapter } = constellationFor(390);
  expect([height, cover]).toEqual([462, { width: 120, height: 162 }]);
  const places = [0, 1, 2, 3, 4].map((index) => chapter(index, 5));
  expect(places.map(({ node }) => rounded(node))).toEqual([
    [195, 75],
    [343.4, 182.8],
    [286.7, 357.2],
    [103.3, 357.2],
    [46.6, 182.8],
  ]);
  expect(places.map(({ label }) => rounded(label))).toEqual([
    [195, 35],
    [326, 230.8],
    [286.7, 405.2],
    [103.3, 405.2],
    [64, 230.8],
  ]);
});

it.each([320, 360, 412])('keeps a label of 100 points clear of the cover and of the edge at a width of %d', (width) => {
  const { centre, cover, chapter } = constellationFor(width);
  const { x } = chapter(1, 5).label;
  expect(x - 50).toBeGreaterThan(centre.x + cover.width / 2);
  expect(x + 50).toBeLessThan(width);
});

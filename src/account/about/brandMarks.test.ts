import { brandMark, SOCIAL_PLATFORMS } from './brandMarks';

test('every platform has a mark of its own', () => {
  const marks = SOCIAL_PLATFORMS.map(({ slug }) => brandMark(slug));
  for (const mark of marks) expect(mark).toMatch(/^M[\d\s.,a-z-]+$/i);
  expect(new Set(marks).size).toBe(SOCIAL_PLATFORMS.length);
  expect(brandMark('constructor')).toBeUndefined();
});

import { backBy } from './maintenance';

const now = Date.parse('2030-05-01T12:00:00Z');

test.each([undefined, 'soon', '2030-05-01T11:59:59Z', '2030-05-01T12:00:00Z'])('%s promises no return', (until) => {
  expect(backBy({ appLabel: 'Ovelo', until }, now)).toBeNull();
});

test('a moment ahead is written with its day and its time', () => {
  expect(backBy({ appLabel: 'Ovelo', until: '2030-05-03T12:05:00Z' }, now)).toMatch(/3.*:05|:05.*3/);
});

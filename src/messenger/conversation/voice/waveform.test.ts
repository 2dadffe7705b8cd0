import { elapsedTime, noteLength, waveformOf } from './waveform';

test.each([
  ['', [87, 79, 83, 69]],
  ['AAAA', [54, 85, 85, 26]],
])('the picture of %j begins %j', (b64, bars) => {
  expect(waveformOf(b64).slice(0, 4)).toEqual(bars);
});

test('a note is measured to the nearest second, a recording in full ones', () => {
  expect([noteLength(1500), noteLength(59_500), noteLength(59_499), noteLength()]).toEqual([
    '0:02',
    '1:00',
    '0:59',
    '0:00',
  ]);
  expect([elapsedTime(59_999), elapsedTime(60_000)]).toEqual(['0:59', '1:00']);
});

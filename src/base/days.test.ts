import { spawnSync } from 'node:child_process';

test('a day stays that day where the phone has gone to another time zone', () => {
  const script = `
    const { writeDate } = require('./src/base/days.ts');
    const write = (text) => writeDate(text, { day: 'numeric', month: 'long' });
    const before = write('1965-07-12');
    process.env.TZ = 'Asia/Bangkok';
    console.log(before, write('1965-07-12'), write('2027-03-05T20:00:00Z'), write('soon'));`;
  const { stdout } = spawnSync(process.execPath, ['--import', 'tsx', '-e', script], {
    env: { ...process.env, TZ: 'America/New_York' },
    encoding: 'utf8',
  });
  expect(stdout).toBe('12 July 12 July 6 March null\n');
});

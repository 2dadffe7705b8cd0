import { ApiError } from '#/api/http';
import { createServerSwitch } from './serverSwitch';

test('quick flips are sent in their order, and the switch ends on what the server holds', async () => {
  const sent: boolean[] = [];
  const shown: boolean[] = [];
  const refused = new Set([2]);
  let current = false;
  const flip = createServerSwitch({
    known: () => current,
    show(on) {
      current = on;
      shown.push(on);
    },
    change: (on) => ({
      async send() {
        sent.push(on);
        if (refused.has(sent.length)) throw new ApiError(409, 'refused', undefined, undefined, true);
      },
    }),
  });
  flip(true);
  flip(false);
  await flip(true);
  expect(sent).toEqual([true, false, true]);
  expect(shown).toEqual([true, false, true, true]);
  refused.add(4);
  await flip(false);
  expect(shown.slice(-2)).toEqual([false, true]);
  // Another page has changed it meanwhile.
  current = false;
  refused.add(5);
  await flip(true);
  expect(shown.slice(-2)).toEqual([true, false]);
});

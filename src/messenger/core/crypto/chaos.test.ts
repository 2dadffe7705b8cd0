import { createListedInstall, createTestBackEnd, createTestClock, randomFrom, type TestInstall } from '../testing';

interface Frame {
  to: TestInstall;
  from: TestInstall;
  ciphertext: string;
}

test.each([1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12])(
  'every text arrives once at every device while frames are late, doubled and out of order, and apps end anywhere (%i)',
  async (seed) => {
    const random = randomFrom(seed);
    const backEnd = createTestBackEnd();
    const clock = createTestClock();
    const installs: TestInstall[] = [];
    for (const user of ['ann', 'bob']) {
      const anchor = await createListedInstall(backEnd, user, { clock });
      installs.push(anchor, await createListedInstall(backEnd, user, { clock, anchor }));
    }
    const any = <Item>(items: Item[]) => items[random(items.length)] as Item;

    const expected: string[] = [];
    const arrived: string[] = [];
    const unreadable: unknown[] = [];
    const travelling: Frame[] = [];
    const ended = new Set<TestInstall>();

    async function send(from: TestInstall) {
      const text = `text ${expected.length} of ${from.id}`;
      for (const frame of await from.manager.encryptToAll(from.user === 'ann' ? 'bob' : 'ann', text)) {
        const to = installs.find(({ id }) => id === frame.toDevice) as TestInstall;
        travelling.push({ to, from, ciphertext: frame.ciphertext });
        expected.push(`${to.id}: ${text}`);
      }
    }

    async function deliver() {
      const [frame] = travelling.splice(random(travelling.length), 1) as [Frame];
      if (random(3) === 0) travelling.push(frame);
      const result = await frame.to.manager.onCiphertext(frame.ciphertext, frame.from.user);
      if (!result) return travelling.push(frame);
      if ('undecryptable' in result) return unreadable.push(result);
      if (!('text' in result)) return;
      if (random(8) === 0) {
        // The app ends with the text in its hands; the relay still has the frame.
        travelling.push(frame);
        ended.add(frame.to);
      } else {
        arrived.push(`${frame.to.id}: ${result.text}`);
        await result.filed();
      }
    }

    async function restartEnded() {
      for (const install of ended) await install.restart();
      ended.clear();
    }

    for (let step = 0; step < 150; step += 1) {
      clock.time += random(3000);
      if (random(2) === 0) await send(any(installs));
      else if (travelling.length > 1) await Promise.all([deliver(), deliver()]);
      if (random(30) === 0) ended.add(any(installs));
      await restartEnded();
    }
    while (travelling.length > 0) {
      await deliver();
      await restartEnded();
    }

    expect(unreadable).toEqual([]);
    expect(arrived.sort()).toEqual(expected.sort());
  },
);

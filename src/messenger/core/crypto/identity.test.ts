import { createIdentityEngine } from './identity';
import { memoryRecords } from './memoryRecords';

const notLoaded = '[crypto] identity not loaded';
const ids = (engine: ReturnType<typeof createIdentityEngine>) =>
  engine.packBundle().oneTimePreKeys.map((text) => JSON.parse(text).id);

async function loaded() {
  const records = memoryRecords();
  const engine = createIdentityEngine('ann', records);
  await engine.load();
  return { records, engine };
}

test('an identity is made once, kept, and found again by the next start', async () => {
  const { records, engine } = await loaded();
  expect(ids(engine)).toEqual(Array.from({ length: 20 }, (_, id) => id));
  records.broken.reading = true;
  expect(await engine.load()).toEqual({ freshIdentity: false });
  records.broken.reading = false;
  const next = createIdentityEngine('ann', records);
  expect(await next.load()).toEqual({ freshIdentity: false });
  expect(next.idSignPub()).toBe(engine.idSignPub());
  expect(next.deviceSuffix()).toBe(engine.idSignPub().slice(0, 16));
});

test('a damaged record makes way for a new identity; one that cannot be read now does not', async () => {
  const records = memoryRecords();
  await records.saveSecure('crypto.identity.ann', { idSign: {} });
  records.broken.reading = true;
  const engine = createIdentityEngine('ann', records);
  await expect(engine.load()).rejects.toThrow('locked');
  expect(records.stored.get('crypto.identity.ann')).toBe('{"idSign":{}}');
  records.broken.reading = false;
  expect(await engine.load()).toEqual({ freshIdentity: true });
});

test('one-time keys keep to the parity they were asked for', async () => {
  const { engine } = await loaded();
  const made = async (count: number, parity?: 'odd' | 'even') =>
    (await engine.generateOneTimePreKeys(count, parity)).map((text) => JSON.parse(text).id);
  expect(await made(0, 'odd')).toEqual([]);
  expect(await made(3, 'odd')).toEqual([21, 23, 25]);
  expect(await made(2, 'even')).toEqual([26, 28]);
  expect(await made(2)).toEqual([29, 30]);
});

test('a one-time key goes when it is used, and another takes its place', async () => {
  const { records, engine } = await loaded();
  await engine.generateOneTimePreKeys(10);
  expect(await engine.consumeOpk(5)).toBe(true);
  expect(ids(engine)).not.toContain(5);
  expect(ids(engine)).toContain(30);
  const before = records.stored.get(engine.idKey);
  expect(await engine.consumeOpk(5)).toBe(false);
  expect(await engine.consumeOpk(null)).toBe(false);
  expect(records.stored.get(engine.idKey)).toBe(before);
});

test('keys that could not be stored are taken back, and a used one stays used', async () => {
  const { records, engine } = await loaded();
  records.broken.writing = true;
  await expect(engine.generateOneTimePreKeys(3, 'odd')).rejects.toThrow(
    '[crypto] minted one-time prekeys could not be saved',
  );
  expect(await engine.consumeOpk(5)).toBe(true);
  expect(ids(engine)).toEqual(Array.from({ length: 20 }, (_, id) => id).filter((id) => id !== 5));
  records.broken.writing = false;
  expect(JSON.parse((await engine.generateOneTimePreKeys(1))[0] as string).id).toBe(20);
});

test('after a wipe there is nothing until the next load makes a new identity, even if the phone kept the record', async () => {
  const { records, engine } = await loaded();
  const before = engine.idSignPub();
  records.broken.writing = true;
  await engine.wipe();
  records.broken.writing = false;
  expect(() => engine.idSignPub()).toThrow(notLoaded);
  await expect(engine.generateOneTimePreKeys(1)).rejects.toThrow(notLoaded);
  expect(await engine.consumeOpk(1)).toBe(false);
  expect(await engine.load()).toEqual({ freshIdentity: true });
  expect(engine.idSignPub()).not.toBe(before);
});

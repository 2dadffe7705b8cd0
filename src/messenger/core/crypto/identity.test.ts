import { createTestPhone } from '../testing';
import { createIdentityEngine } from './identity';

const notLoaded = '[crypto] identity not loaded';
const ids = (engine: ReturnType<typeof createIdentityEngine>) =>
  engine.packBundle().oneTimePreKeys.map((text) => JSON.parse(text).id);
const upTo = (count: number) => Array.from({ length: count }, (_, id) => id);

async function loaded() {
  const { records } = createTestPhone();
  const engine = createIdentityEngine('ann', records);
  await engine.load();
  const full = () => jest.spyOn(records, 'saveSecure').mockRejectedValue(new Error('disk full'));
  return { records, engine, full };
}

test('an identity is made once, kept, and found again by the next start', async () => {
  const { records, engine } = await loaded();
  expect(ids(engine)).toEqual(upTo(20));
  const reading = jest.spyOn(records, 'loadSecure');
  expect(await engine.load()).toEqual({ freshIdentity: false });
  expect(reading).not.toHaveBeenCalled();
  const next = createIdentityEngine('ann', records);
  expect(await next.load()).toEqual({ freshIdentity: false });
  expect(next.idSignPub()).toBe(engine.idSignPub());
  expect(next.deviceSuffix()).toBe(engine.idSignPub().slice(0, 16));
});

test('a damaged record makes way for a new identity; one that cannot be read now does not', async () => {
  const phone = createTestPhone();
  await phone.records.saveSecure('crypto.identity.ann', { idSign: {} });
  const stored = new Map(phone.values);
  const engine = createIdentityEngine('ann', phone.restart());
  phone.locked = true;
  await expect(engine.load()).rejects.toThrow('locked');
  expect(phone.values).toEqual(stored);
  phone.locked = false;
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
  const saving = jest.spyOn(records, 'saveSecure');
  expect(await engine.consumeOpk(5)).toBe(false);
  expect(await engine.consumeOpk(null)).toBe(false);
  expect(saving).not.toHaveBeenCalled();
});

test('keys that could not be stored are taken back, and a used one stays used', async () => {
  const { engine, full } = await loaded();
  const saving = full();
  await expect(engine.generateOneTimePreKeys(3, 'odd')).rejects.toThrow(
    '[crypto] minted one-time prekeys could not be saved',
  );
  expect(await engine.consumeOpk(5)).toBe(true);
  expect(ids(engine)).toEqual(upTo(20).filter((id) => id !== 5));
  saving.mockRestore();
  expect(JSON.parse((await engine.generateOneTimePreKeys(1))[0] ?? '').id).toBe(20);
});

test('after a wipe the next load makes a new identity, even if the phone kept the old record', async () => {
  const { engine, full } = await loaded();
  const before = engine.idSignPub();
  const saving = full();
  await engine.wipe();
  saving.mockRestore();
  expect(() => engine.idSignPub()).toThrow(notLoaded);
  await expect(engine.generateOneTimePreKeys(1)).rejects.toThrow(notLoaded);
  expect(await engine.consumeOpk(1)).toBe(false);
  expect(await engine.load()).toEqual({ freshIdentity: true });
  expect(engine.idSignPub()).not.toBe(before);
});

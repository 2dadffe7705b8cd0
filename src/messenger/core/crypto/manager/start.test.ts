/*
 * Runs the start, registration, key supply, wipe, closing and record upgrade of the crypto manager
 * against an in-memory back end and phone. Each test sets up installs, disturbs the phone's
 * records or the back end, and then reads both directly. A restart puts a new manager on the same
 * phone, so what is still there afterwards came from storage. The checks on one-time keys go by
 * the parity of their ids: even ones belong to the account and odd ones to the device.
 */
import { createListedInstall, createTestBackEnd, createTestInstall, createTestPhone } from '../../testing';

const idsOf = (keys: string[]) => keys.map((key) => JSON.parse(key).id);
/**
 * With the usual step of 2 the parity of the first number is kept: numbers(21, 10) gives 21, 23
 * and so on up to 39.
 */
const numbers = (from: number, count: number, step = 2) => Array.from({ length: count }, (_, at) => from + at * step);

test('a first start offers even one-time keys with the account and odd ones with the device', async () => {
  const backEnd = createTestBackEnd();
  const ann = await createListedInstall(backEnd, 'ann');
  expect(ann.id).toBe(`ann.${(await ann.manager.myIdSignPub()).slice(0, 16)}`);
  expect(idsOf(backEnd.account('ann')?.oneTimePreKeys ?? [])).toEqual(numbers(0, 10));
  expect(backEnd.registry('ann').get(ann.id)).toMatchObject({ cert: '' });
  expect(idsOf(backEnd.registry('ann').get(ann.id)?.oneTimePreKeys ?? [])).toEqual(numbers(1, 10));
});

test('a device registers once, and again when the back end has lost it', async () => {
  const backEnd = createTestBackEnd();
  const ann = createTestInstall(backEnd, 'ann');
  const registered = () => backEnd.calls.filter((call) => call === 'publishDeviceKeys').length;
  // The restart between the two calls means that the second manager cannot know of the
  // registration from memory.
  await ann.manager.registerAtFirstStart();
  await ann.restart();
  await ann.manager.registerAtFirstStart();
  expect(registered()).toBe(1);
  // Empties the live map of the back end, as if it had lost the row; the note on the phone still
  // says that there is one.
  backEnd.registry('ann').clear();
  await ann.manager.registerAtFirstStart();
  expect(registered()).toBe(2);
});

test('an identity without a note of its pools offers new keys only, and makes them once', async () => {
  const backEnd = createTestBackEnd();
  const ann = createTestInstall(backEnd, 'ann');
  await ann.manager.ensureInit();
  // Takes away the note while the identity stays, so the next start cannot tell which ids were
  // offered before.
  await ann.phone.records.savePlain('crypto.pools.ann', null);
  await ann.restart();
  // Both calls run at once on a manager that has just started. They have to share one making of
  // keys; a second round would move the ids further on than expected below.
  await Promise.all([ann.manager.publish(), ann.manager.registerThisDevice()]);
  expect(await ann.phone.records.loadPlain('crypto.pools.ann')).toEqual({ floor: 21, deviceRow: true });
  // The ids run from 40 to 58 here and from 21 to 39 for the device, so nothing from the first
  // range of 0 to 19 is offered again and the two pools do not overlap.
  expect(idsOf(backEnd.account('ann')?.oneTimePreKeys ?? [])).toEqual(numbers(40, 10));
  expect(idsOf(backEnd.registry('ann').get(ann.id)?.oneTimePreKeys ?? [])).toEqual(numbers(21, 10));
});

test('records of another schema are forgotten, all but the device id', async () => {
  const backEnd = createTestBackEnd();
  const ann = await createListedInstall(backEnd, 'ann');
  await createListedInstall(backEnd, 'bob');
  // Gives ann a session and a pin, without which the zeros expected below would prove nothing.
  await ann.manager.encryptToAll('bob', 'hello');
  const before = { id: ann.id, key: await ann.manager.myIdSignPub() };
  await ann.phone.records.savePlain('crypto.schema.ann', 'e2e-v0');
  await ann.restart();
  expect(ann.id).toBe(before.id);
  expect(await ann.manager.myIdSignPub()).not.toBe(before.key);
  expect([ann.manager.sessions.all().length, ann.manager.pins.size]).toEqual([0, 0]);
  expect(await ann.phone.records.loadPlain('crypto.schema.ann')).toBe('e2e-v1');
});

test('while the phone keeps its keys locked nothing starts and nothing is written over', async () => {
  const backEnd = createTestBackEnd();
  const ann = await createListedInstall(backEnd, 'ann');
  const [key, id] = [await ann.manager.myIdSignPub(), ann.id];
  // A copy, because the phone goes on changing its own map and a comparison with that would always
  // hold.
  const stored = new Map(ann.phone.values);
  ann.phone.locked = true;
  // The new manager is in place before its start fails, so the calls below reach that one and not
  // the manager from before the lock.
  await expect(ann.restart()).rejects.toThrow('locked');
  expect(await ann.receive({ ciphertext: '{"from":"bob"}' }, { user: 'bob' })).toBeNull();
  expect(ann.heard.diagnostics).toContainEqual(['crypto_init_failed_receive', { err: expect.any(String) }]);
  expect(ann.phone.values).toEqual(stored);
  ann.phone.locked = false;
  // No restart comes before this: the same manager must try its start again once the phone is
  // unlocked, and find the old identity instead of making one.
  expect(await ann.manager.myIdSignPub()).toBe(key);
  expect(ann.id).toBe(id);
});

test('an identity that the phone could not store is used by nobody', async () => {
  const ann = await createListedInstall(createTestBackEnd(), 'ann');
  const saving = jest.spyOn(ann.phone.records, 'saveSecure').mockRejectedValue(new Error('disk full'));
  await ann.manager.wipe();
  // Asks twice, because a first failure could leave the unsaved identity in memory and the second
  // call would then hand it out.
  for (const _ of [1, 2]) await expect(ann.manager.myIdSignPub()).rejects.toThrow('disk full');
  saving.mockRestore();
  const key = await ann.manager.myIdSignPub();
  // The key must come back from storage, which shows that it was saved before it was given to a
  // caller.
  await ann.restart();
  expect(await ann.manager.myIdSignPub()).toBe(key);
});

// With 3 left the stock is filled up to 10, so 7 are brought; 5 are still enough and nothing is
// sent.
test.each([
  [3, 7],
  [5, 0],
])('with %i one-time keys left on the back end %i more are brought there', async (left, brought) => {
  const backEnd = createTestBackEnd();
  const ann = await createListedInstall(backEnd, 'ann');
  const shelf = backEnd.registry('ann').get(ann.id);
  // Cuts the live list of the back end down to its first keys. The same object is read again
  // below, after uploads have been pushed onto it.
  shelf?.oneTimePreKeys.splice(left);
  // Two calls at once must bring one batch: if both uploaded, 3 would become 17 and not 10.
  await Promise.all([ann.manager.replenishDeviceKeys(), ann.manager.replenishDeviceKeys()]);
  expect(shelf?.oneTimePreKeys).toHaveLength(left + brought);
  expect(idsOf(shelf?.oneTimePreKeys ?? []).every((id) => id % 2 === 1)).toBe(true);
  // A further count would now fail with a 404, and would also be recorded as a call. The single
  // entry expected below shows that the third call did not ask again.
  backEnd.registry('ann').clear();
  await ann.manager.replenishDeviceKeys();
  expect(backEnd.calls.filter((call) => call === 'countDevicePreKeys')).toHaveLength(1);
});

test('a wipe makes a new identity under the old device id and tells everybody in the background', async () => {
  const backEnd = createTestBackEnd();
  const phone = createTestPhone();
  const [ann, bob] = [await createListedInstall(backEnd, 'ann', { phone }), await createListedInstall(backEnd, 'bob')];
  await ann.manager.encryptToAll('bob', 'before');
  const before = { id: ann.id, key: await ann.manager.myIdSignPub() };

  // The first two account uploads and the first device upload fail, so the new identity gets there
  // only if the manager repeats them after the wipe has returned.
  backEnd.failing.set('publishKeys', 2);
  backEnd.failing.set('publishDeviceKeys', 1);
  await ann.manager.wipe();
  const key = await ann.manager.myIdSignPub();
  expect(key).not.toBe(before.key);
  expect(ann.id).toBe(before.id);
  expect(ann.manager.sessions.all()).toEqual([]);

  const published = () => JSON.parse(backEnd.registry('ann').get(ann.id)?.identityKey ?? '{}').idSign;
  // Lets the background work run until the device row has the new key. The account is not waited
  // for, so its bundle has to be there by then as well.
  while (published() !== key) await new Promise((resolve) => setTimeout(resolve, 1));
  expect(JSON.parse(backEnd.account('ann')?.identityKey ?? '{}').idSign).toBe(key);
  // Bob still has a session with the old identity; his next text must nevertheless reach the new
  // one.
  const [frame] = await bob.manager.encryptToAll('ann', 'after');
  expect(frame && (await ann.receive(frame, bob))).toEqual({ peerId: 'bob', text: 'after' });
});

test('a closed manager writes nothing more, and what it had under way fails', async () => {
  const backEnd = createTestBackEnd();
  const [ann, bob] = [await createListedInstall(backEnd, 'ann'), await createListedInstall(backEnd, 'bob')];
  const { manager: old } = ann;
  const [early] = await bob.manager.encryptToAll('ann', 'early');
  const claim = backEnd.rest.claimDevicePreKey;
  // Closes the manager in the middle of an encryption. The original call is put back first and the
  // claim itself succeeds, so the failure can only come from the closing.
  backEnd.rest.claimDevicePreKey = async (...asked) => {
    backEnd.rest.claimDevicePreKey = claim;
    old.close();
    return claim(...asked);
  };
  await expect(old.encryptToAll('bob', 'under way')).rejects.toThrow('closed');
  // The frame is turned down without being used up, which is why the restarted manager can still
  // read it below.
  expect(await old.onCiphertext(early?.ciphertext ?? '', 'bob')).toBeNull();
  const stored = new Map(ann.phone.values);
  const posted = backEnd.calls.length;
  await expect(old.publish()).rejects.toThrow('this manager is closed');
  // Whether this fails is left open; what counts is that neither the phone nor the list of calls
  // changes.
  await old.deleteSession('bob').catch(() => {});
  expect([ann.phone.values, backEnd.calls.length]).toEqual([stored, posted]);

  await ann.restart();
  expect(early && (await ann.receive(early, bob))).toMatchObject({ text: 'early' });
  const [answer] = await ann.manager.encryptToAll('bob', 'later');
  expect(answer && (await bob.receive(answer, ann))).toMatchObject({ text: 'later' });
});

test('the one record of all sessions that older installs have is split once', async () => {
  const backEnd = createTestBackEnd();
  const [ann, bob] = [await createListedInstall(backEnd, 'ann'), await createListedInstall(backEnd, 'bob')];
  const [frame] = await ann.manager.encryptToAll('bob', 'hello');
  await bob.receive(frame ?? { ciphertext: '' }, ann);
  const { records } = ann.phone;
  const [name = ''] = await records.secureNames('crypto.sessions.ann/');
  // Rebuilds the older form: all sessions in one record under the bare name, while the record of
  // the single session is removed.
  await records.saveSecure('crypto.sessions.ann', Object.fromEntries(ann.manager.sessions.all()));
  await records.removeSecure(name);

  await ann.restart();
  // Asked without the slash, so the undivided record would be listed too if it were still there.
  expect(await ann.phone.records.secureNames('crypto.sessions.ann')).toEqual([name]);
  // Bob reads on in the session he already had, so the split kept its state intact.
  const [next] = await ann.manager.encryptToAll('bob', 'again');
  expect(next && (await bob.receive(next, ann))).toMatchObject({ text: 'again' });
});

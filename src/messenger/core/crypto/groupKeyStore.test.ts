import { GroupKeyStore } from './groupKeyStore';

const group = 'grp-1';

/** Ann's keys, and Bob's after he was given hers. */
function members() {
  const [ann, bob] = [new GroupKeyStore(), new GroupKeyStore()];
  bob.accept(group, 'ann', ann.distribution(group));
  return { ann, bob };
}

test('messages open in any order, once each', () => {
  const { ann, bob } = members();
  const [zero, one, two] = ['zero', 'one', 'two'].map((text) => ann.encrypt(group, 'ann', text));
  expect([two, zero, one].map((message) => message && bob.decrypt(message))).toEqual(['two', 'zero', 'one']);
  expect(() => zero && bob.decrypt(zero)).toThrow('[group] message key already used or too old');
  expect(Object.values(bob.snapshot().recv[group]?.ann ?? {})[0]).toMatchObject({ recvN: 3, skipped: {} });
});

test('only what the sender signed is taken, and nothing else moves the chain', () => {
  const { ann, bob } = members();
  const message = ann.encrypt(group, 'ann', 'meet at nine');
  const before = JSON.stringify(bob.snapshot());
  const otherText = (message.ct.startsWith('00') ? 'ff' : '00') + message.ct.slice(2);
  for (const change of [{ n: 1 }, { ct: otherText }, { nonce: '00'.repeat(24) }]) {
    expect(() => bob.decrypt({ ...message, ...change })).toThrow('[group] bad signature');
  }
  expect(() => bob.decrypt({ ...message, from: 'eve' })).toThrow('[group] no sender key for this message');
  expect(JSON.stringify(bob.snapshot())).toBe(before);
  expect(bob.decrypt(message)).toBe('meet at nine');
});

test('a key that is handed over twice closes nothing, whichever of the two comes first', () => {
  const ann = new GroupKeyStore();
  const early = ann.distribution(group);
  const [zero, one] = ['zero', 'one'].map((text) => ann.encrypt(group, 'ann', text));
  const late = ann.distribution(group);
  const two = ann.encrypt(group, 'ann', 'two');
  for (const keys of [
    [early, late],
    [late, early],
  ]) {
    const bob = new GroupKeyStore();
    bob.accept(group, 'ann', keys[0] as typeof early);
    expect(bob.decrypt(two)).toBe('two');
    expect(zero && bob.canDecrypt(zero)).toBe(keys[0] === early);
    bob.accept(group, 'ann', keys[1] as typeof early);
    expect(zero && bob.canDecrypt(zero)).toBe(true);
    expect([one, zero].map((message) => message && bob.decrypt(message))).toEqual(['one', 'zero']);
    for (const key of keys) bob.accept(group, 'ann', key);
    expect([zero, one, two].map((message) => message && bob.wasOpened(message))).toEqual([true, true, true]);
    expect(() => bob.decrypt(two)).toThrow('already used');
  }
});

test('a newcomer reads what comes after, a removed member nothing under the new key', () => {
  const { ann, bob } = members();
  const early = ann.encrypt(group, 'ann', 'early');
  const cleo = new GroupKeyStore();
  cleo.accept(group, 'ann', ann.distribution(group));
  expect(() => cleo.decrypt(early)).toThrow('[group] message key already used or too old');

  const late = ann.encrypt(group, 'ann', 'late');
  cleo.accept(group, 'ann', ann.rotate(group));
  const fresh = ann.encrypt(group, 'ann', 'fresh');
  expect([late, fresh].map((message) => cleo.decrypt(message))).toEqual(['late', 'fresh']);
  expect(bob.canDecrypt(fresh)).toBe(false);
  expect(bob.decrypt(early)).toBe('early');
});

test('somebody who hands over ever new keys fills no phone, and can be forgotten where there is no group', () => {
  const bob = new GroupKeyStore();
  const [ann, eve] = [new GroupKeyStore(), new GroupKeyStore()];
  bob.accept(group, 'ann', ann.distribution(group));
  for (let count = 0; count < 400; count += 1) bob.accept(`grp-${count}`, 'eve', eve.rotate(group));
  expect(Object.keys(bob.snapshot().recv)).toHaveLength(301);
  bob.accept(group, 'eve', eve.rotate(group));
  bob.dropMember('eve', (id) => id !== group);
  expect(Object.keys(bob.snapshot().recv)).toEqual([group]);
  expect(bob.decrypt(eve.encrypt(group, 'eve', 'hello'))).toBe('hello');
});

test('after more lost texts than a chain can skip, a new copy of the key opens what follows', () => {
  const { ann, bob } = members();
  for (let lost = 0; lost < 500; lost += 1) ann.encrypt(group, 'ann', 'lost');
  const key = ann.distribution(group);
  const message = ann.encrypt(group, 'ann', 'hello');
  expect(bob.canDecrypt(message)).toBe(false);
  bob.accept(group, 'ann', key);
  expect(bob.decrypt(message)).toBe('hello');
});

test('stored keys work on after a restart, whatever the ids are called', () => {
  const { ann, bob } = members();
  const strange = '__proto__';
  bob.accept(strange, strange, ann.distribution(strange));
  const restarted = new GroupKeyStore();
  restarted.load(JSON.parse(JSON.stringify(bob.snapshot())));
  expect(restarted.decrypt(ann.encrypt(strange, strange, 'hello'))).toBe('hello');
  expect(restarted.decrypt(ann.encrypt(group, 'ann', 'hello'))).toBe('hello');
  restarted.drop(strange);
  expect(restarted.canDecrypt(ann.encrypt(strange, strange, 'hello'))).toBe(false);
});

test('a text that was not filed before the app ended can be read again', () => {
  const { ann, bob } = members();
  const message = ann.encrypt(group, 'ann', 'hello');
  expect(bob.decrypt(message, true)).toBe('hello');
  const restarted = new GroupKeyStore();
  restarted.load(JSON.parse(JSON.stringify(bob.snapshot())));
  expect(restarted.decrypt(message, true)).toBe('hello');
  restarted.filed(message);
  expect(() => restarted.decrypt(message)).toThrow('already used');
});

test('chains from the history fill gaps and never set a chain back', () => {
  const { ann, bob } = members();
  const cleo = new GroupKeyStore();
  const carried = () => JSON.parse(JSON.stringify(bob.snapshot().recv[group]?.ann));
  const old = carried();
  cleo.acceptCarried(group, 'ann', 'nothing');
  cleo.acceptCarried(group, 'ann', { broken: { keyId: 'broken' }, ...old });
  const message = ann.encrypt(group, 'ann', 'hello');
  expect(cleo.decrypt(message)).toBe('hello');
  cleo.acceptCarried(group, 'ann', old);
  expect(() => cleo.decrypt(message)).toThrow('already used');
  expect(Object.keys(cleo.snapshot().recv[group]?.ann ?? {})).toHaveLength(1);
});

test('the store knows who still lacks the own key; a key from an older record counts as given to all', () => {
  const store = new GroupKeyStore();
  expect(store.withoutKey(group, ['bob', 'cleo'])).toEqual(['bob', 'cleo']);
  const { keyId } = store.distribution(group);
  store.noteHanded(group, keyId, ['bob']);
  expect(store.withoutKey(group, ['bob', 'cleo'])).toEqual(['cleo']);
  store.rotate(group);
  store.noteHanded(group, keyId, ['cleo']);
  expect(store.withoutKey(group, ['bob', 'cleo'])).toEqual(['bob', 'cleo']);

  const snapshot = store.snapshot();
  delete snapshot.own[group]?.handed;
  store.load(snapshot);
  expect(store.withoutKey(group, ['bob', 'cleo'])).toEqual([]);
  store.noteHanded(group, store.distribution(group).keyId, ['dana']);
  expect(store.withoutKey(group, ['bob', 'cleo'])).toEqual([]);
});

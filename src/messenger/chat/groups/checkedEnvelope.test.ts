/*
 * Runs one table of group envelopes through `checkGroupEnvelope`, each padded with unknown fields
 * on two levels. A sound envelope has to come back equal to its unpadded self, an unsound one as
 * undefined.
 */
import { checkGroupEnvelope, type GroupEnvelope } from './checkedEnvelope';

/**
 * 200,000 characters, a thousand times the 200 that a name may have. A text's `ct` has no such
 * limit, so it carries this length even in the sound row.
 */
const long = 'ab'.repeat(100_000);
const key = 'ab'.repeat(32);
const d = { keyId: 'k', chainKey: key, n: 0, signPub: key };
const e = { g: 'g', from: 'eve', kid: 'k', n: 0, nonce: 'ab', ct: long, sig: 'ab' };
const u = { id: 'g', owner: 'eve', members: ['eve', 'noor'], epoch: 0, kind: 'create', createdAt: 5 };

test.each<[string, object, boolean]>([
  ['a key', { k: 'gsk', g: 'g', from: 'eve', d }, true],
  ['a key with an endless id', { k: 'gsk', g: 'g', from: 'eve', d: { ...d, keyId: long } }, false],
  ['an endless key', { k: 'gsk', g: 'g', from: 'eve', d: { ...d, chainKey: long } }, false],
  ['a key of an endless group', { k: 'gsk', g: long, from: 'eve', d }, false],
  ['a key without a number', { k: 'gsk', g: 'g', from: 'eve', d: { ...d, n: '0' } }, false],
  ['a text', { k: 'g', e }, true],
  ['a text under an endless key id', { k: 'g', e: { ...e, kid: long } }, false],
  ['a text with an endless signature', { k: 'g', e: { ...e, sig: long } }, false],
  ['an invitation', { k: 'gm', u: { ...u, subject: 'noor' } }, true],
  ['an invitation of an endless member', { k: 'gm', u: { ...u, members: ['noor', long] } }, false],
  ['an invitation with an endless subject', { k: 'gm', u: { ...u, subject: long } }, false],
])('%s is taken without what is unknown, or not at all', (_, envelope, isTaken) => {
  const [name = ''] = Object.keys(envelope).filter((field) => ['d', 'e', 'u'].includes(field));
  const inner = (envelope as Record<string, object>)[name];
  // The padding stands beside the inner record and within it, so that copying either level whole
  // would fail the comparison.
  const padded = { ...envelope, [name]: { ...inner, padding: long }, padding: long };
  expect(checkGroupEnvelope(padded as unknown as GroupEnvelope)).toEqual(isTaken ? envelope : undefined);
});

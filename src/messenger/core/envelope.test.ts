import type { MediaChunk } from './envelope';
import * as write from './envelope';
import { parseCallSignal, parseEnvelope } from './envelopeParser';
import { decodeGroupBody, encodeGroupBody } from './groupBody';
import { chunkBase64, MEDIA_CHUNK_CHARS, MediaAssembler } from './media';
import { advances, type Status } from './messages';

const parse = (value: unknown) => parseEnvelope(JSON.stringify(value));
const ignored = { k: 'ignore' };

const group = { id: 'g', owner: 'o', members: ['o'], epoch: 0, createdAt: 5 };
const chain = { keyId: 'k', chainKey: 'c', recvN: 0, signPub: 's', skipped: {} };
const ciphertext = { g: 'g', from: 'a', kid: 'k', n: 0, nonce: 'n', ct: 'c', sig: 's' };

test.each([
  [write.messageEnvelope('i', 'hi', '', false, false, 0, false), '{"k":"m","id":"i","body":"hi"}'],
  [
    write.messageEnvelope('i', 'hi', 'post', true, true, 30, true),
    '{"k":"m","id":"i","body":"hi","sc":"post","ot":1,"rs":1,"dm":30,"fw":1}',
  ],
  [write.receiptEnvelope('d', ['i']), '{"k":"r","kind":"d","ids":["i"]}'],
  [write.typingEnvelope(), '{"k":"t"}'],
  [
    write.mediaChunkEnvelope({ id: 'i', seq: 0, total: 1, mime: 'a/b', data: 'd', name: undefined, dur: 4, g: 'g' }),
    '{"k":"x","id":"i","seq":0,"total":1,"mime":"a/b","data":"d","dur":4,"g":"g"}',
  ],
  [
    write.subjectEnvelope('shout', null, 5, 'ref'),
    '{"k":"subj","v":1,"origin":"shout","subject":null,"ref":"ref","ts":5}',
  ],
  [write.groupMessageEnvelope(ciphertext), `{"k":"g","e":${JSON.stringify(ciphertext)}}`],
  [
    write.senderKeyEnvelope('g', 'a', { keyId: 'k', chainKey: 'c', n: 0, signPub: 's' }),
    '{"k":"gsk","g":"g","from":"a","d":{"keyId":"k","chainKey":"c","n":0,"signPub":"s"}}',
  ],
  [write.selfSyncEnvelope('a', 'm', 5), '{"k":"sync","to":"a","m":"m","ts":5}'],
  [write.acctBeginEnvelope(3), '{"k":"acct","t":"begin","total":3}'],
  [write.acctDoneEnvelope(), '{"k":"acct","t":"done"}'],
  [write.acctTextEnvelope('a', 0, 'm', 5), '{"k":"acct","t":"m","to":"a","out":0,"m":"m","ts":5}'],
  [
    write.acctMediaChunkEnvelope('a', 1, 'c', 5, 'read'),
    '{"k":"acct","t":"x","to":"a","out":1,"c":"c","ts":5,"st":"read"}',
  ],
  [write.acctGroupMetaEnvelope(group), `{"k":"acct","t":"gmeta","g":${JSON.stringify(group)}}`],
  [
    write.acctGroupTextEnvelope('g', 0, 'm', 5, 'b', 'sent'),
    '{"k":"acct","t":"gm","gid":"g","out":0,"m":"m","ts":5,"sender":"b","st":"sent"}',
  ],
  [
    write.acctGroupMediaChunkEnvelope('g', 0, 'c', 5, 'b'),
    '{"k":"acct","t":"gx","gid":"g","out":0,"c":"c","ts":5,"sender":"b"}',
  ],
  [
    write.acctGroupRecvEnvelope('g', 'b', { k: chain }),
    `{"k":"acct","t":"grecv","gid":"g","member":"b","chains":{"k":${JSON.stringify(chain)}}}`,
  ],
])('%s is what travels, and is understood', (written, travels) => {
  expect(written).toBe(travels);
  expect(parseEnvelope(written)).toEqual(JSON.parse(travels));
});

test.each([
  ['not JSON', 'hello'],
  ['a bare number', '5'],
  ['a list', '[1]'],
  ['a message without a body', '{"k":"m","id":"1"}'],
  ['a receipt of no kind', '{"k":"r","kind":"x","ids":[]}'],
  ['a chunk without data', '{"k":"x","id":"1","seq":0,"total":1,"mime":"a"}'],
])('%s shows as the text that came', (_, text) => {
  expect(parseEnvelope(text)).toEqual({ k: 'm', id: expect.stringMatching(/^r.{10,}/), body: text });
});

test.each([
  ['an unknown kind', { k: 'new' }],
  ['a group text without its content', { k: 'g' }],
  ['a key that is no key', { k: 'gsk', g: 'g', from: 'f', d: {} }],
  ['a call signal of no kind', { k: 'call', s: { t: 'ring', cid: 'c' } }],
  ['a group call without an id', { k: 'gcall', s: { t: 'join', gcid: '' } }],
  ['history that went neither way', { k: 'acct', t: 'm', to: 'a', out: 2, m: 'm', ts: 1 }],
  ['a subject that is a number', { k: 'subj', v: 1, origin: 'hand', subject: 5, ts: 1 }],
])('%s is ignored', (_, value) => {
  expect(parse(value)).toEqual(ignored);
});

test('fields are taken only in their own form', () => {
  const message = { k: 'm', id: 'i', body: 'b' };
  expect(parse({ ...message, ot: true, dm: 0, sc: 5, rs: 1, extra: 'x' })).toEqual({ ...message, rs: 1 });
  const chunk = { k: 'x', id: 'i', seq: 0, total: 1, mime: 'a/b', data: 'd', name: 'n', dur: 4 };
  expect(parse({ ...chunk, g: '', ot: 2, dm: 9 })).toEqual({ ...chunk, dm: 9 });
  expect(parse({ k: 'gm', u: { id: 'g', owner: 'o', members: [], kind: 'merge' } })).toMatchObject({
    u: { kind: 'unknown' },
  });
  expect(parse({ k: 'acct', t: 'gm', gid: 'g', out: 1, m: 'm', ts: 1, sender: 5, st: 'sending' })).toEqual({
    ...{ k: 'acct', t: 'gm', gid: 'g', out: 1, m: 'm', ts: 1 },
  });
  expect(parse({ k: 'sync', to: 'a', m: 'm' })).toMatchObject({ ts: expect.any(Number) });
  expect(parseCallSignal({ t: 'ice', cid: 'c', cand: '', mid: 0, idx: '0' })).toEqual({
    t: 'ice',
    cid: 'c',
    cand: '',
    mid: null,
    idx: null,
  });
});

test.each<[Status | undefined, Status, boolean]>([
  ['delivered', 'read', true],
  ['read', 'delivered', false],
  [undefined, 'sent', false],
  ['failed', 'sent', true],
  ['constructor' as Status, 'read', false],
])('from %s to %s', (current, next, expected) => {
  expect(advances(current, next)).toBe(expected);
});

test.each([
  ['hi', 0, false, 'hi'],
  ['hi', 30, true, '{"b":"hi","dm":30,"fw":1}'],
  ['{"b":"typed so"}', 0, false, '{"b":"{\\"b\\":\\"typed so\\"}"}'],
])('the group text %s travels and arrives as it was typed', (text, dm, forwarded, sent) => {
  expect(encodeGroupBody(text, dm, forwarded)).toBe(sent);
  expect(decodeGroupBody(sent).text).toBe(text);
});

describe('media', () => {
  const chunk = { id: 'i', total: 3, mime: 'image/png' };
  const parts = chunkBase64('x'.repeat(300000));

  test('come together in any order, whatever else arrives', () => {
    expect(parts.map((part) => part.length)).toEqual([131072, 131072, 37856]);
    expect(chunkBase64('')).toEqual(['']);
    const assembler = new MediaAssembler();
    expect(assembler.add({ ...chunk, seq: 2, data: parts[2] ?? '' }, 'noor')).toBeUndefined();
    expect(assembler.add({ ...chunk, seq: 0, data: parts[0] ?? '', dur: 7 }, 'noor')).toBeUndefined();
    expect(assembler.add({ ...chunk, seq: 1, data: 'of somebody else' }, 'theo')).toBeUndefined();
    expect(assembler.add({ ...chunk, seq: 0, data: parts[0] ?? '' }, 'noor')).toBeUndefined();
    const media = assembler.add({ ...chunk, seq: 1, data: parts[1] ?? '' }, 'noor');
    expect(media).toMatchObject({ id: 'i', mime: 'image/png', dur: 7 });
    expect(media?.b64).toBe('x'.repeat(300000));
  });

  test.each([
    ['too many chunks', { total: 44, seq: 0, data: '' }],
    ['too much in a chunk', { total: 1, seq: 0, data: 'x'.repeat(MEDIA_CHUNK_CHARS + 1) }],
    ['a place outside the file', { total: 1, seq: 1, data: '' }],
    ['half a place', { total: 1, seq: 0.5, data: '' }],
    ['a type as long as a book', { total: 1, seq: 0, data: '', mime: 'x'.repeat(100000) }],
  ])('%s is not taken', (_, more) => {
    const assembler = new MediaAssembler();
    expect(assembler.add({ ...chunk, ...more }, 'noor')).toBeUndefined();
    // Nothing of it was kept, either.
    expect(assembler.add({ ...chunk, total: 1, seq: 0, data: 'good' }, 'noor')?.b64).toBe('good');
  });

  test('one sender’s unfinished files fill neither the memory nor the place of another’s', () => {
    const assembler = new MediaAssembler();
    const begin = (id: string, sender: string) => assembler.add({ ...chunk, id, total: 2, seq: 0, data: 'a' }, sender);
    const finish = (id: string, sender: string) => assembler.add({ ...chunk, id, total: 2, seq: 1, data: 'b' }, sender);
    begin('photo', 'noor');
    for (let file = 0; file < 1000; file += 1) begin(String(file), 'eve');
    expect(finish('0', 'eve')).toBeUndefined();
    expect(finish('999', 'eve')?.b64).toBe('ab');
    expect(finish('photo', 'noor')?.b64).toBe('ab');
  });

  test('a name that is no text is not handed on', () => {
    const strange = { ...chunk, total: 1, seq: 0, data: 'd', name: {}, dur: 'long' } as unknown as MediaChunk;
    expect(new MediaAssembler().add(strange, 'eve')).toEqual({ id: 'i', mime: 'image/png', b64: 'd' });
  });
});

import { createTestPhone } from '#/messenger/core/testing/phone';
import {
  bytesToHex,
  bytesToUtf8,
  hexToBytes,
  randomBytes,
  utf8ToBytes,
  xchacha20poly1305Open,
  xchacha20poly1305Seal,
} from '#/platform/crypto';
import { compare, line, longestPiece, time, title } from './measure.ts';

/** A secure record the size of a well-used chat, against the same cryptographic steps called directly. */
export async function benchRecords() {
  const chat = Array.from({ length: 20000 }, (_, id) => ({ id, text: 'x'.repeat(235) }));
  const megabytes = (JSON.stringify(chat).length / 1e6).toFixed(1);
  const key = randomBytes(32);
  const nonce = randomBytes(24);
  const seal = () => bytesToHex(xchacha20poly1305Seal(key, nonce, utf8ToBytes(JSON.stringify(chat))));
  const sealed = seal();
  const open = () => JSON.parse(bytesToUtf8(xchacha20poly1305Open(key, nonce, hexToBytes(sealed))));

  const { records } = createTestPhone();
  const write = () => records.saveSecure('chat', chat);
  const read = () => records.loadSecure('chat');
  await write();
  title("The messenger's secure records");
  for (const [name, work, bare] of [
    ['writing', write, seal],
    ['reading', read, open],
  ] as const) {
    line(`${name} a record of ${megabytes} MB`, await compare(work, bare, 1, 9));
    time('  the longest time in which nothing else moves', await longestPiece(work), 50);
  }
}

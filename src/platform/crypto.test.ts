import * as phone from './crypto';
import * as browser from './crypto.web';
test.each([['phone', phone], ['browser', browser]])('%s', (_, c) => {
  expect(c.bytesToHex(c.sha256(c.utf8ToBytes('abc')))).toBe('ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad');
  expect(c.randomBytes(32)).toHaveLength(32);
});

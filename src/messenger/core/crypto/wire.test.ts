/*
 * Checks the formats shared with other clients and with stored records against fixed vectors:
 * bundles, first messages, device certificates, group texts and records at rest. Keys and inputs
 * come from the vectors, so a change of format shows even where writing and reading would still
 * agree with each other.
 */
import { createTestPhone } from '../testing';
import { signDeviceCert, verifyDeviceCert } from './certificates';
import { type CipherMessage, decrypt } from './chains';
import { GroupKeyStore } from './groupKeyStore';
import { packBundle, respond, unpackBundle } from './handshake';
import vectors from './wire.vectors.json';

// The values were worked out by another program. Peers and stored records rely on them: none may ever change.

test('a published bundle has its form and opens', () => {
  expect(packBundle(vectors.identity)).toEqual(vectors.published);
  const { idSign, idDh, spk, spkSig } = vectors.identity;
  // A published bundle has a list of keys as JSON text, while a fetched one has a single key, so
  // the first is put in by hand.
  const [oneTimePreKey] = vectors.published.oneTimePreKeys;
  expect(unpackBundle({ ...vectors.published, oneTimePreKey })).toEqual({
    ...{ idSignPub: idSign.pub, idDhPub: idDh.pub, spkPub: spk.pub, spkSig },
    opk: JSON.parse(oneTimePreKey ?? ''),
  });
});

test("another client's first messages are read, under either cipher", () => {
  const { own, peer, header, recvCk, sendCk, messages } = vectors.conversation;
  const session = respond(vectors.identity, own, peer, header);
  // Compared before any message is read, while the chains stand where the handshake left them.
  expect(session).toMatchObject({ peerIdSignPub: header.idSign, recvCk, sendCk });
  for (const { text, message } of messages) expect(decrypt(session, message as CipherMessage)).toBe(text);
});

test('a device certificate is the one that every client makes', () => {
  const { anchor, device, cert } = vectors.certificate;
  // Comparing the text works only because signing the same input gives the same signature each
  // time.
  expect(signDeviceCert(anchor.priv, anchor.pub, device)).toBe(cert);
  expect(verifyDeviceCert(anchor.pub, device, cert)).toBe(true);
});

test("another client's group text is read", () => {
  const { distribution, message, text } = vectors.group;
  const keys = new GroupKeyStore();
  // The store starts empty, so the distribution has to be accepted before the text can be opened.
  keys.accept(message.g, message.from, distribution);
  expect(keys.decrypt(message)).toBe(text);
});

test('a record that an older install stored is read', async () => {
  const { atRestBaseKey, account, key, stored, value } = vectors.record;
  const { store, values } = createTestPhone({ atRestBaseKey });
  // Puts the stored text straight into the phone, past the saving code, so that only reading is
  // tested.
  values.set(key, stored);
  expect(await store.of(account).loadSecure('subjects')).toEqual(value);
});

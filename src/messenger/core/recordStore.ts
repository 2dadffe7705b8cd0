import { config } from '#/config';
import { credentials } from '#/platform/credentials';
import type { CredentialStore } from '#/platform/credentials.types';
import {
  bytesToHex,
  bytesToUtf8,
  hexToBytes,
  hkdfSha256,
  randomBytes,
  utf8ToBytes,
  xchacha20poly1305Open,
  xchacha20poly1305Seal,
} from '#/platform/crypto';
import { storage } from '#/platform/storage';
import type { KeyValueStore } from '#/platform/storage.types';
import { waitInFront } from './wait';

export interface RecordStore {
  savePlain(name: string, value: unknown): Promise<void>;
  /** Null when there is no such record; fails when what is stored is not JSON. */
  loadPlain<Value>(name: string): Promise<Value | null>;
  saveSecure(name: string, value: unknown): Promise<void>;
  /**
   * Null when there is no such record or when it is damaged. While the phone does not give out the key, reading
   * fails instead: an owner who took null for an answer would write over records that are still good.
   */
  loadSecure<Value>(name: string): Promise<Value | null>;
  /** Whose secure records are read and written from now on. */
  setStorageAccount(account: string | null): void;
  purgeLegacySecure(): Promise<void>;
  initReadReceiptDefault(): Promise<void>;
}

interface RecordStoreOptions {
  storage: KeyValueStore;
  credentials: CredentialStore;
  /** 64 hexadecimal digits, where records of older installs were written under such a key; else this install's own. */
  atRestBaseKey: string | null;
}

const keyService = 'messages.datakey.v1';
const legacyRecords = [
  'messages',
  'timers',
  'peers',
  'lastRead',
  'safety',
  'accepted',
  'blocked',
  'shoutCards',
  'shoutRefByPeer',
  'subjects',
];

/** The messenger's memory on this phone: plain records, and secure ones that only their account's key opens. */
export function createRecordStore({ storage, credentials, atRestBaseKey }: RecordStoreOptions): RecordStore {
  let account: string | null = null;
  let installKey: Promise<Uint8Array> | null = null;
  let dataKey: { account: string | null; key: Uint8Array } | null = null;
  const writes = new Map<string, Promise<void>>();

  async function readInstallKey() {
    const entry = await credentials.get(keyService);
    if (entry?.password) return readKey(entry.password);
    const key = randomBytes(32);
    await credentials.set(keyService, { username: 'messages', password: bytesToHex(key) });
    return key;
  }

  /** Made once for everybody who asks; after a failure the next one who asks tries again. */
  function ownInstallKey() {
    installKey ??= readInstallKey().catch((error) => {
      installKey = null;
      throw error;
    });
    return installKey;
  }

  async function dataKeyOf(owner: string | null) {
    if (dataKey?.account === owner) return dataKey.key;
    const base = owner !== null && atRestBaseKey ? readKey(atRestBaseKey) : await ownInstallKey();
    const key = owner === null ? base : hkdfSha256(base, utf8ToBytes(owner), utf8ToBytes('messages-at-rest-v2'), 32);
    dataKey = { account: owner, key };
    return key;
  }

  const secureName = (name: string) => (account === null ? `sec:${name}` : `sec:${account}:${name}`);

  /** Writes of one record land in the order in which they were asked for. */
  function inOrder(key: string, write: () => Promise<void>) {
    const before = writes.get(key) ?? Promise.resolve();
    const written = before.then(write, write);
    writes.set(key, written);
    const done = () => {
      if (writes.get(key) === written) writes.delete(key);
    };
    written.then(done, done);
    return written;
  }

  const store: RecordStore = {
    async savePlain(name, value) {
      await storage.set(name, JSON.stringify(value));
    },

    async loadPlain(name) {
      const text = await storage.get(name);
      return text ? JSON.parse(text) : null;
    },

    async saveSecure(name, value) {
      const owner = account;
      // Read at once: the caller goes on changing the value that it handed over.
      const text = JSON.stringify(value);
      const key = secureName(name);
      await inOrder(key, async () => storage.set(key, await seal(await dataKeyOf(owner), text)));
    },

    async loadSecure(name) {
      const owner = account;
      const key = secureName(name);
      await writes.get(key)?.catch(() => {});
      const stored = await storage.get(key);
      // Asked for first, so that nobody begins anew on a phone that could not store it.
      const opener = await dataKeyOf(owner);
      if (!stored) return null;
      try {
        return JSON.parse(await open(opener, stored));
      } catch {
        return null;
      }
    },

    setStorageAccount(next) {
      account = next;
    },

    async purgeLegacySecure() {
      await Promise.allSettled(legacyRecords.map((name) => storage.remove(`sec:${name}`)));
    },

    async initReadReceiptDefault() {
      try {
        if (await store.loadPlain('rrDefaultInit')) return;
        if ((await store.loadPlain('readReceipts')) === null && (await storage.keys()).some(isMessengerTrace)) {
          await store.savePlain('readReceipts', false);
        }
        await store.savePlain('rrDefaultInit', true);
      } catch {
        // The next start asks again.
      }
    },
  };
  return store;
}

/** People who used the messenger before receipts could be switched off never agreed to send them. */
const isMessengerTrace = (key: string) =>
  key.startsWith('sec:') || key.startsWith('crypto.') || key === 'secPurgedV2' || key === 'shareCode';

function readKey(text: string) {
  const key = hexToBytes(text);
  if (key.length !== 32) throw new Error('[records] the key of the secure records is damaged');
  return key;
}

/** Chats grow to many megabytes. They are worked on in pieces, with room for the screen to move in between. */
const pieceLength = 512 * 1024;
const longestStretch = 8;

async function inPieces(length: number, work: (from: number, to: number) => void) {
  let since = 0;
  for (let at = 0; at < length; at += pieceLength) {
    if (length > pieceLength && Date.now() - since > longestStretch) {
      await waitInFront(0);
      since = Date.now();
    }
    work(at, at + pieceLength);
  }
}

async function seal(key: Uint8Array, text: string) {
  if (text.length > pieceLength) await waitInFront(0);
  const nonce = randomBytes(24);
  const sealed = xchacha20poly1305Seal(key, nonce, utf8ToBytes(text));
  let stored = `${bytesToHex(nonce)}:`;
  await inPieces(sealed.length, (from, to) => {
    stored += bytesToHex(sealed.subarray(from, to));
  });
  return stored;
}

async function open(key: Uint8Array, stored: string) {
  const [nonce = '', hex = ''] = stored.split(':');
  const sealed = new Uint8Array(hex.length / 2);
  await inPieces(sealed.length, (from, to) => sealed.set(hexToBytes(hex.slice(from * 2, to * 2)), from));
  if (sealed.length > pieceLength) await waitInFront(0);
  return bytesToUtf8(xchacha20poly1305Open(key, hexToBytes(nonce), sealed));
}

export const records = createRecordStore({ storage, credentials, atRestBaseKey: config.atRestBaseKey });

import { config } from '#/base/config';
import { credentials } from '#/platform/credentials';
import type { CredentialStore } from '#/platform/credentials.types';
import { bytesToHex, hexToBytes, hkdfSha256, randomBytes, utf8ToBytes } from '#/platform/crypto';
import { fileStore } from '#/platform/fileStore';
import type { FileStore } from '#/platform/fileStore.types';
import type { ValueName } from '#/platform/kept';
import { storage } from '#/platform/storage';
import type { KeyValueStore } from '#/platform/storage.types';
import { hashOfId } from '#/platform/sweep';
import { createPace } from './pace';
import { openFile, openText, sealFile, sealText } from './sealing';

interface PlainRecords {
  savePlain(name: ValueName, value: unknown): Promise<void>;
  /** Null when there is no such record; fails when what is stored is not JSON. */
  loadPlain<Value>(name: ValueName): Promise<Value | null>;
  removePlain(name: string): Promise<void>;
}

/** Plain records are shared by all accounts on this phone. Secure records belong to one: see `of`. */
export interface RecordStore extends PlainRecords {
  /** A handle on the records of one account. Every writer has its own, so that it can be closed alone. */
  of(account: string): AccountRecords;
  purgeLegacySecure(): Promise<void>;
  initReadReceiptDefault(): Promise<void>;
}

/** The key opens no record of the account: those were written under another one, which a later build may bring. */
export class WrongKey extends Error {
  override name = 'WrongKey';
}

export interface AccountRecords extends PlainRecords {
  /** Fails with `WrongKey`. To be called before anything is written or removed. */
  checkKey(): Promise<void>;
  saveSecure(name: string, value: unknown): Promise<void>;
  /**
   * Null when there is no such record or when it is damaged. While the phone does not give out the key, reading
   * fails instead: an owner who took null for an answer would write over records that are still good.
   */
  loadSecure<Value>(name: string): Promise<Value | null>;
  removeSecure(name: string): Promise<void>;
  /** The names of all secure records that begin like this. */
  secureNames(beginning: string): Promise<string[]>;

  /** Files are for what is too large for a record. Their names consist of letters, digits and hyphens. */
  saveFile(name: string, bytes: Uint8Array): Promise<void>;
  /** Null and failure as with secure records. */
  loadFile(name: string): Promise<Uint8Array | null>;
  removeFile(name: string): Promise<void>;
  fileNames(): Promise<string[]>;

  /** From now on nothing is written or removed through this handle: what is under way, or comes later, fails. */
  close(): void;
}

interface RecordStoreOptions {
  storage: KeyValueStore;
  files: FileStore;
  credentials: CredentialStore;
  /** 64 hexadecimal digits, where records of older installs were written under such a key; else this install's own. */
  atRestBaseKey: string | null;
}

const KEY_SERVICE = 'messages.datakey.v1';
/** Whether this install has had a key of its own, or has lost one. What a lost key has sealed is given up. */
const KEY_HISTORY = 'messagesKey';
const LEGACY_RECORDS = [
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

export function createRecordStore({ storage, files, credentials, atRestBaseKey }: RecordStoreOptions): RecordStore {
  let installKey: Promise<Uint8Array> | null = null;
  /** Shared by all handles: a record is read after the writes that were asked for before. */
  const writes = new Map<string, Promise<void>>();
  /** A start opens hundreds of records at once, and a burst of messages seals as many. */
  const pace = createPace();

  async function readInstallKey() {
    const [entry, history] = await Promise.all([credentials.get(KEY_SERVICE), storage.get(KEY_HISTORY)]);
    if (!entry?.password && history && (await storage.names()).some(isSealed)) await storage.set(KEY_HISTORY, 'lost');
    const key = entry?.password ? readKey(entry.password) : randomBytes(32);
    if (!entry?.password) await credentials.set(KEY_SERVICE, { username: 'messages', password: bytesToHex(key) });
    // Not before the key is stored: the next start would take it for lost, and give up what an older install has sealed.
    if (!history) await storage.set(KEY_HISTORY, 'own');
    return key;
  }

  /** Concurrent callers share one attempt. After a failure the next call tries again. */
  function ownInstallKey() {
    installKey ??= readInstallKey().catch((error) => {
      installKey = null;
      throw error;
    });
    return installKey;
  }

  async function keyOf(account: string) {
    const base = atRestBaseKey ? readKey(atRestBaseKey) : await ownInstallKey();
    return hkdfSha256(base, utf8ToBytes(account), utf8ToBytes('messages-at-rest-v2'), 32);
  }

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

  async function settled(beginning: string) {
    await Promise.allSettled([...writes].flatMap(([key, write]) => (key.startsWith(beginning) ? [write] : [])));
  }

  const plain: PlainRecords = {
    async savePlain(name, value) {
      await storage.set(name, JSON.stringify(value));
    },

    async loadPlain(name) {
      const text = await storage.get(name);
      return text ? JSON.parse(text) : null;
    },

    removePlain: (name) => storage.remove(name),
  };

  function of(account: string): AccountRecords {
    const nameOf = (record: string) => `sec:${account}:${record}` as const;
    const scope = nameOf('');
    const fileScope = `${hashOfId(account)}-`;
    let dataKey: Uint8Array | null = null;
    let closed = false;

    const key = async () => (dataKey ??= await keyOf(account));
    const checkOpen = () => {
      if (closed) throw new Error('[records] the records were closed');
    };

    return {
      async checkKey() {
        const opener = await key();
        const names = (await storage.names()).filter((name) => name.startsWith(scope));
        for (const name of names) {
          const stored = await storage.get(nameOf(name.slice(scope.length)));
          const opened = stored && (await openText(opener, stored).catch(() => null));
          if (opened !== null) return;
        }
        const isGivenUp = !atRestBaseKey && (await storage.get(KEY_HISTORY)) === 'lost';
        if (names.length > 0 && !isGivenUp) throw new WrongKey('[records] the key opens no record of this account');
      },

      loadPlain: plain.loadPlain,
      async savePlain(name, value) {
        checkOpen();
        await plain.savePlain(name, value);
      },
      async removePlain(name) {
        checkOpen();
        await plain.removePlain(name);
      },

      async saveSecure(name, value) {
        checkOpen();
        // Serialised at once, since the caller may change the value afterwards.
        const text = JSON.stringify(value);
        await inOrder(nameOf(name), async () => {
          const sealer = await key();
          await pace();
          const sealed = await sealText(sealer, text);
          checkOpen();
          await storage.set(nameOf(name), sealed);
        });
      },

      async loadSecure(name) {
        // The failure of a write is reported to the caller of that write.
        await writes.get(nameOf(name))?.catch(() => {});
        const stored = await storage.get(nameOf(name));
        // Fails here while the key is locked, also for a missing record, so that callers do not start from empty data.
        const opener = await key();
        if (!stored) return null;
        await pace();
        try {
          return JSON.parse(await openText(opener, stored));
        } catch {
          return null;
        }
      },

      removeSecure: (name) =>
        inOrder(nameOf(name), async () => {
          checkOpen();
          await storage.remove(nameOf(name));
        }),

      async secureNames(beginning) {
        await settled(scope + beginning);
        const keys = await storage.names();
        return keys.flatMap((stored) => (stored.startsWith(scope + beginning) ? [stored.slice(scope.length)] : []));
      },

      saveFile: (name, bytes) =>
        inOrder(fileScope + name, async () => {
          const sealer = await key();
          await pace();
          const sealed = sealFile(sealer, name, bytes);
          checkOpen();
          await files.write(fileScope + name, sealed);
        }),

      async loadFile(name) {
        await writes.get(fileScope + name)?.catch(() => {});
        const stored = await files.read(fileScope + name);
        const opener = await key();
        if (!stored) return null;
        await pace();
        try {
          return openFile(opener, name, stored);
        } catch {
          return null;
        }
      },

      removeFile: (name) =>
        inOrder(fileScope + name, async () => {
          checkOpen();
          await files.remove(fileScope + name);
        }),

      async fileNames() {
        await settled(fileScope);
        const names = await files.names();
        return names.flatMap((stored) => (stored.startsWith(fileScope) ? [stored.slice(fileScope.length)] : []));
      },

      close() {
        closed = true;
      },
    };
  }

  return {
    ...plain,
    of,

    async purgeLegacySecure() {
      await Promise.allSettled(LEGACY_RECORDS.map((name) => storage.remove(`sec:${name}`)));
    },

    async initReadReceiptDefault() {
      try {
        if (await plain.loadPlain('rrDefaultInit')) return;
        if ((await plain.loadPlain('readReceipts')) === null && (await storage.names()).some(isMessengerTrace)) {
          await plain.savePlain('readReceipts', false);
        }
        await plain.savePlain('rrDefaultInit', true);
      } catch {
        // The next start asks again.
      }
    },
  };
}

const isSealed = (key: string) => key.startsWith('sec:');

/**
 * Installs from before the setting existed: their users never agreed to send read receipts. An answer to a Shout post is
 * kept before the messenger has ever been open.
 */
const isMessengerTrace = (key: string) =>
  (isSealed(key) && !key.endsWith(':shoutAnswers')) ||
  key.startsWith('crypto.') ||
  key === 'secPurgedV2' ||
  key === 'shareCode';

function readKey(text: string) {
  const key = hexToBytes(text);
  if (key.length !== 32) throw new Error('[records] the key of the secure records is damaged');
  return key;
}

export const records = createRecordStore({
  storage,
  files: fileStore,
  credentials,
  atRestBaseKey: config.atRestBaseKey,
});

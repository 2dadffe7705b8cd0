import { fetchWithTimeout, isUnreadable } from '#/api/http';
import { presentToken } from '../core/rest';

/** The backup record on the server. Binary members are hex text. */
export interface ServerBackupRecord {
  ciphertext: string;
  /** The master key under the password; null when only the recovery phrase opens the backup. */
  wrapped_key: string | null;
  wrapped_key_recovery: string | null;
  salt: string;
  /** JSON text. */
  kdf_params: string;
  version: number;
}

/** "stale": the server holds a version that the writer did not know. */
export type PutBackupResult = { result: 'ok'; version: number } | { result: 'stale' };

/** Whether the answer is a whole record: a gateway may have sent something else. */
const isRecord = (answer: Partial<ServerBackupRecord> | null): boolean =>
  typeof answer?.version === 'number' &&
  [answer.ciphertext, answer.salt, answer.kdf_params].every((member) => typeof member === 'string') &&
  [answer.wrapped_key, answer.wrapped_key_recovery].every((member) => typeof (member ?? '') === 'string');

export function createBackupClient(base: string) {
  async function request(session: string, method: string, record?: object) {
    const answer = await fetchWithTimeout(`${base}/messages/backup`, {
      method,
      headers: { 'content-type': 'application/json', authorization: `Bearer ${presentToken(session)}` },
      body: record && JSON.stringify(record),
    });
    // An HTML page from a proxy is no answer: its 404 does not mean "no backup", nor its 200 "deleted".
    if (isUnreadable(answer.text)) throw new Error(`backup ${method.toLowerCase()} -> unreadable answer`);
    return answer;
  }

  return {
    async getBackup(session: string): Promise<ServerBackupRecord | null> {
      const { status, ok, text } = await request(session, 'GET');
      if (status === 404) return null;
      if (!ok) throw new Error(`backup get -> ${status}`);
      const record = JSON.parse(text);
      if (!isRecord(record)) throw new Error('backup get -> no backup record');
      return record;
    },

    async putBackup(session: string, record: ServerBackupRecord): Promise<PutBackupResult> {
      const { status, ok, text } = await request(session, 'PUT', record);
      if (status === 409) return { result: 'stale' };
      if (!ok) throw new Error(`backup put -> ${status}`);
      const { version } = JSON.parse(text);
      // Without a version no later upload would count as newer.
      if (typeof version !== 'number') throw new Error('backup put -> no version');
      return { result: 'ok', version };
    },

    async deleteBackup(session: string): Promise<void> {
      const { status, ok } = await request(session, 'DELETE');
      if (!ok && status !== 404) throw new Error(`backup delete -> ${status}`);
    },
  };
}

export type BackupClient = ReturnType<typeof createBackupClient>;

import { inBackground } from '#/base/inBackground';
import { storage } from '#/platform/storage';
import { parseJson } from './http';

/** How the messenger's backup stands, as it last reported it. One record for the phone, not for each user. */
export interface MessagesBackupSummary {
  enabled: boolean;
  savedCount: number;
  hasRecoveryPhrase: boolean;
}

const KEY = 'kestrava_messages_backup_state';

export function persistBackupState(summary: MessagesBackupSummary): void {
  inBackground(storage.set(KEY, JSON.stringify(summary)));
}

export async function readBackupState(): Promise<MessagesBackupSummary | null> {
  const record = parseJson((await storage.get(KEY).catch(() => null)) ?? '') as MessagesBackupSummary | null;
  return typeof record?.enabled === 'boolean' ? record : null;
}

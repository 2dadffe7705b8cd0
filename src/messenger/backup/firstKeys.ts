import type { AccountRecords } from '../core/recordStore';
import type { TileSeams } from '../seams/tileSeams';
import { passwordsOf } from './backup';
import { createBackupState } from './backupState';
import { createKeyring } from './keyring';

/**
 * Makes the backup's key, locked with the password, for an account that has no chats yet. By the time it has some, the
 * password may no longer be in memory.
 */
export async function makeFirstKeys(own: AccountRecords, seams: TileSeams) {
  const kept = createBackupState(own, true, () => {});
  const keyring = createKeyring(kept, () => passwordsOf(seams));
  if (!(await kept.load(() => {}))) return;
  await kept.inTurn(async () => {
    // The server has not been asked yet whether there is a copy.
    if (!keyring.held()) kept.changeInTask({ hasMetCopy: false });
    await keyring.ready();
  });
  await keyring.followPassword();
}

import { onAccountDeleted } from '#/api/signOut';
import { storage } from '#/platform/storage';
import { records } from '../core/recordStore';

/** Removes every conversation, key and file of an account from this phone. */
async function eraseAccount(userId: string) {
  const own = records.of(userId);
  const [secure, files, keys] = await Promise.all([own.secureNames(''), own.fileNames(), storage.keys()]);
  await Promise.all([
    ...secure.map(own.removeSecure),
    ...files.map(own.removeFile),
    // Plain records of an account end with its id.
    ...keys.filter((key) => key.endsWith(`.${userId}`)).map(storage.remove),
  ]);
}

onAccountDeleted(eraseAccount);

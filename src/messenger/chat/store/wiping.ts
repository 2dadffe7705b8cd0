import type { AccountRecords } from '../../core/recordStore';

/** Not erased here: the backup deletes this record together with the copy on the server. */
const KEPT = 'backupState';
const SHARE_CODE = ['shareCode', 'shareCodeUser'];

/**
 * A wipe takes a moment, and the app may end in between. Until it is complete, a mark stands: the next start then
 * erases everything before it reads anything.
 */
export function createWiping(records: AccountRecords, account: string) {
  const mark = `wipeUnfinished.${account}` as const;

  /** Turns groups and the relay-only setting off, and forgets the share code. */
  const resetSettings = () =>
    Promise.all([
      ...(['groupsEnabled', 'callForceRelay'] as const).map((name) => records.savePlain(name, false)),
      ...SHARE_CODE.map(records.removePlain),
    ]);

  return {
    begin: () => records.savePlain(mark, true),
    resetSettings,
    end: () => records.removePlain(mark),

    async finish() {
      if (!(await records.loadPlain(mark))) return;
      const [names, files] = await Promise.all([records.secureNames(''), records.fileNames()]);
      await Promise.all([
        ...names.filter((name) => name !== KEPT).map(records.removeSecure),
        ...files.map(records.removeFile),
        // Without it, the encryption starts from nothing.
        records.removePlain(`crypto.schema.${account}`),
        resetSettings(),
      ]);
      await records.removePlain(mark);
    },
  };
}

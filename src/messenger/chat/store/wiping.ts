import type { AccountRecords } from '../../core/recordStore';

/**
 * A wipe takes a moment, and the app may end in between. Until it is complete, a mark stands: the next start then
 * erases the messages before anybody reads them.
 */
export function createWiping(records: AccountRecords, account: string) {
  const mark = `wipeUnfinished.${account}` as const;
  return {
    /** Turns groups and the relay-only setting off, and forgets the share code. For a mark, only messages are erased. */
    resetSettings: () =>
      Promise.all([
        ...(['groupsEnabled', 'callForceRelay'] as const).map((name) => records.savePlain(name, false)),
        ...['shareCode', 'shareCodeUser'].map(records.removePlain),
      ]),
    begin: () => records.savePlain(mark, true),
    end: () => records.removePlain(mark),
  };
}

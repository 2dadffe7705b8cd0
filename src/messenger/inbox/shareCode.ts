import type { AccountRecords } from '../core/recordStore';
import type { Rest } from '../core/rest';

/** The code that this phone made last, and the account it belongs to. Older versions kept no owner. */
const CODE = 'shareCode';
const OWNER = 'shareCodeUser';

type Plain = Pick<AccountRecords, 'loadPlain' | 'savePlain'>;

interface Options {
  records: Plain;
  rest: Pick<Rest, 'shareCodeExists' | 'mintShareCode'>;
  session: string;
  userId: string;
}

/** The account's contact code. The back end keeps one and never returns it; a new one ends the old. */
export function createShareCode({ records, rest, session, userId }: Options) {
  async function mint(): Promise<string> {
    const { code } = await rest.mintShareCode(session);
    if (!code) throw new Error('the answer held no code');
    // The code works also when it could not be stored.
    await Promise.allSettled([records.savePlain(OWNER, userId), records.savePlain(CODE, code)]);
    return code;
  }

  return {
    mint,
    /** Null: the account has a code that this phone does not know. Only the user may replace it. */
    async find(): Promise<string | null> {
      const [code, owner] = await Promise.all([records.loadPlain<string>(CODE), records.loadPlain<string>(OWNER)]);
      if (code && (!owner || owner === userId)) return code;
      const { exists } = await rest.shareCodeExists(session);
      if (typeof exists !== 'boolean') throw new Error('the answer did not say whether there is a code');
      return exists ? null : mint();
    },
  };
}

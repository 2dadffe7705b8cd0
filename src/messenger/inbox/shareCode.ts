import { ApiError } from '#/api/http';
import { settle } from '#/api/outcome';
import type { AccountRecords } from '../core/recordStore';
import type { Rest } from '../core/rest';

/** The code that this phone made last, and the account it belongs to. Older versions kept no owner. */
const CODE = 'shareCode';
const OWNER = 'shareCodeUser';
/** Set while a new code is being made: after a lost answer the one on this phone may have ended. */
const DOUBT = 'shareCodeInDoubt';

/**
 * Whether the back end itself says that a code has no owner. A limit on calls, the end of the session or a bad line says
 * nothing of the code.
 */
export const leadsNowhere = (error: unknown): boolean =>
  error instanceof ApiError && error.isRefusal && ![401, 429].includes(error.status);

type Plain = Pick<AccountRecords, 'loadPlain' | 'savePlain'>;

interface Options {
  records: Plain;
  rest: Pick<Rest, 'shareCodeExists' | 'mintShareCode' | 'redeemShareCode'>;
  session: string;
  userId: string;
}

/** The account's contact code. The back end keeps one and never returns it; a new one ends the old. */
export function createShareCode({ records, rest, session, userId }: Options) {
  /** A code that works leads to its owner. */
  const works = (code: string) =>
    rest.redeemShareCode(session, code).then(
      (found) => found.userId === userId,
      (error) => {
        if (leadsNowhere(error)) return false;
        throw error;
      },
    );

  /** The code on this phone, if it still works as far as can be known. */
  async function known(): Promise<string | null> {
    const [code, owner, isInDoubt] = await Promise.all([
      records.loadPlain<string>(CODE),
      records.loadPlain<string>(OWNER),
      records.loadPlain<boolean>(DOUBT),
    ]);
    if (!code || (owner && owner !== userId)) return null;
    if (!isInDoubt) return code;
    if (!(await works(code))) return null;
    await records.savePlain(DOUBT, false);
    return code;
  }

  async function exists(): Promise<boolean> {
    const answer = await rest.shareCodeExists(session);
    if (typeof answer.exists !== 'boolean') throw new Error('the answer did not say whether there is a code');
    return answer.exists;
  }

  /** Null where the answer got lost: the account may have a code then that this phone does not know. */
  async function mint(): Promise<string | null> {
    await Promise.allSettled([records.savePlain(DOUBT, true)]);
    const outcome = await settle(rest.mintShareCode(session));
    if (outcome.end === 'done') {
      const { code } = outcome.answer;
      // The code works also when it could not be stored.
      await Promise.allSettled([
        records.savePlain(OWNER, userId),
        records.savePlain(CODE, code),
        records.savePlain(DOUBT, false),
      ]);
      return code;
    }
    const before = await known();
    if (before || (await exists())) return before;
    throw outcome.error;
  }

  return {
    mint,
    /** Null: the account has a code that this phone does not know. Only the user may replace it. */
    async find(): Promise<string | null> {
      return (await known()) ?? ((await exists()) ? null : mint());
    },
  };
}

import { ApiError } from '#/api/http';
import { settle } from '#/api/outcome';
import type { AccountRecords } from '../core/recordStore';
import type { Rest } from '../core/rest';

/** The code that this phone made last, and the account it belongs to. Older versions kept no owner. */
const CODE = 'shareCode';
const OWNER = 'shareCodeUser';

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
  async function keep(code: string) {
    // It works also when it cannot be stored.
    await Promise.allSettled([records.savePlain(OWNER, userId), records.savePlain(CODE, code)]);
    return code;
  }

  /** The account's code, where this phone has made it. */
  async function known(): Promise<string | null> {
    const [code, owner] = await Promise.all([records.loadPlain<string>(CODE), records.loadPlain<string>(OWNER)]);
    if (!code || owner) return owner === userId ? code : null;
    const found = await rest.redeemShareCode(session, code).catch((error) => {
      if (leadsNowhere(error)) return null;
      throw error;
    });
    if (found?.userId === userId) return keep(code);
    await (found ? records.savePlain(OWNER, found.userId) : records.savePlain(CODE, null));
    return null;
  }

  async function exists(): Promise<boolean> {
    const answer = await rest.shareCodeExists(session);
    if (typeof answer.exists !== 'boolean') throw new Error('the answer did not say whether there is a code');
    return answer.exists;
  }

  /** Without an answer the code on this phone may have ended, so it is forgotten before another one is asked for. */
  async function mint(): Promise<string> {
    const before = await known();
    await Promise.allSettled([records.savePlain(CODE, null)]);
    const outcome = await settle(rest.mintShareCode(session));
    if (outcome.end === 'done') return keep(outcome.answer.code);
    if (outcome.end === 'refused' && before) return keep(before);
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

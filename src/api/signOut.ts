/** What sub-apps and the shell clear when a session ends. They register it here; the session knows none of them. */
type ForgetUser = (userId: string) => unknown;

const userCaches = new Set<ForgetUser>();
const afterwards = new Set<() => unknown>();
const accountRecords = new Set<ForgetUser>();

const registry =
  <Clear>(all: Set<Clear>) =>
  (clear: Clear) => {
    all.add(clear);
    return () => {
      all.delete(clear);
    };
  };

/** Clears what is kept for one user, while the session still knows who that was. */
export const onForgetUser = registry(userCaches);

/** Runs last, when nothing of the session is left on the phone. */
export const onSessionLeft = registry(afterwards);

/** Clears what outlives a sign-out for one user, once her account has been deleted. */
export const onAccountDeleted = registry(accountRecords);

const settleAll = (works: unknown[]) => Promise.allSettled(works);

export const forgetUser = (userId: string) => settleAll([...userCaches].map(async (clear) => clear(userId)));
export const leaveSession = () => settleAll([...afterwards].map(async (clear) => clear()));
export const forgetAccount = (userId: string) => settleAll([...accountRecords].map(async (clear) => clear(userId)));

import type { BackupPerson } from '../chat/records';
import type { AccountCopy, Secret } from './accountCopy';
import type { BackupView, KeptState, RestorePhase } from './backupState';
import type { Keyring } from './keyring';
import { idOf } from './serverCopy';

interface Surroundings {
  kept: KeptState;
  keyring: Keyring;
  accountCopy: AccountCopy;
  savedPeople(): readonly BackupPerson[];
  deleteCopy(): Promise<void>;
}

/** Brings the saved people to a phone that is new to the account's copy, and says on a page what came of it. */
export function createRestoring({ kept, keyring, accountCopy, savedPeople, deleteCopy }: Surroundings) {
  const { view } = kept;

  const showPhase = (restorePhase: RestorePhase, more: Partial<BackupView> = {}) => {
    // Once the messenger is open, a later restore shows no page.
    if (view.get().restorePhase !== 'proceed') view.patch({ restorePhase, ...more });
  };

  return {
    showPhase,

    async restore() {
      const hadNobody = savedPeople().length === 0;
      if (view.get().restorePhase === 'checking') showPhase('restoring');
      if (kept.state.mustDeleteCopy) await deleteCopy();
      const meeting = await accountCopy.meet();
      const restoreHasRecovery = !!accountCopy.unopened?.wrapped_key_recovery;
      switch (meeting) {
        case 'opened':
          return showPhase(hadNobody ? 'restored' : 'proceed', { restoreCount: accountCopy.restoreCount });
        case 'none':
          showPhase('proceed');
          // The wrap is made now: after a restart the password is no longer in memory.
          await keyring.ready();
          return;
        case 'needsPassword':
          return showPhase('proceed');
        case 'needsPhrase':
          // Without a wrap for either, nothing can ever open it.
          return showPhase(restoreHasRecovery ? 'phrase' : 'failed', {
            restoreHasRecovery,
            isCopyDamaged: !restoreHasRecovery,
          });
        case 'otherPassword':
          return showPhase('failed', { restoreHasRecovery, isCopyDamaged: false });
        case 'lost':
          return showPhase('failed', { restoreHasRecovery: false, isCopyDamaged: true });
      }
    },

    async restoreWith(kind: Secret, typed: string): Promise<'ok' | 'wrong' | 'error'> {
      const answer = await accountCopy.openWith(kind, typed);
      if (answer === 'ok') showPhase('restored', { restoreCount: accountCopy.restoreCount });
      return answer;
    },

    finish() {
      const { unopened } = accountCopy;
      const hasGivenUp = ['phrase', 'failed'].includes(view.get().restorePhase);
      showPhase('proceed');
      if (hasGivenUp && unopened) kept.changeAtOnce({ givenUpCopy: idOf(unopened) });
    },
  };
}

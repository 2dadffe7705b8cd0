import type { BackupPerson } from '../chat/records';
import type { AccountCopy, Meeting, Secret } from './accountCopy';
import type { BackupView, KeptState, RestorePhase } from './backupState';
import type { Keyring } from './keyring';
import { idOf } from './serverCopy';

interface Surroundings {
  kept: KeptState;
  keyring: Keyring;
  accountCopy: AccountCopy;
  savedPeople(): readonly BackupPerson[];
  deleteCopy(): Promise<void>;
  isVisible(): boolean;
}

/** Brings the saved people to a phone that is new to the account's copy, and says on a page what came of it. */
export function createRestoring({ kept, keyring, accountCopy, savedPeople, deleteCopy, isVisible }: Surroundings) {
  const { view } = kept;

  const showPhase = (restorePhase: RestorePhase, more: Partial<BackupView> = {}) => {
    // No page comes over a messenger that somebody is using.
    if (view.get().restorePhase !== 'proceed' || !isVisible()) view.patch({ restorePhase, ...more });
  };

  /** Says why the copy does not open, and what may open it. */
  function showUnopened(meeting: Meeting) {
    const restoreHasRecovery = !!accountCopy.unopened?.wrapped_key_recovery;
    if (meeting === 'needsPhrase' && restoreHasRecovery) showPhase('phrase', { restoreHasRecovery });
    else if (meeting === 'otherPassword') showPhase('failed', { restoreHasRecovery, isCopyDamaged: false });
    // Without a wrap for either, nothing can ever open it.
    else if (meeting === 'lost' || meeting === 'needsPhrase')
      showPhase('failed', { restoreHasRecovery: false, isCopyDamaged: true });
    else if (view.get().restorePhase !== 'proceed') showPhase('proceed');
  }

  return {
    /** Lets the user into the messenger where there is nothing to say yet. */
    letIn() {
      if (['checking', 'restoring'].includes(view.get().restorePhase)) showPhase('proceed');
    },
    showUnopened,

    async restore() {
      const hadNobody = savedPeople().length === 0;
      if (view.get().restorePhase === 'checking') showPhase('restoring');
      const meeting = await accountCopy.meet();
      const isOver = kept.state.mustDeleteCopy && ['opened', 'none'].includes(meeting);
      if (isOver) {
        await deleteCopy();
        keyring.renew();
      }
      // The wrap is made now: after a restart the password is no longer in memory.
      if (isOver || meeting === 'none') await keyring.ready();
      if (meeting === 'opened')
        return showPhase(hadNobody ? 'restored' : 'proceed', { restoreCount: accountCopy.restoreCount });
      showUnopened(meeting);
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

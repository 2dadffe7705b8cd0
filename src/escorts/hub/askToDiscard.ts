import { messages } from '#/api/http';
import type { useChange } from '#/ui/loading';
import { showSecureAlert } from '#/ui/modal';
import { discardDraft } from '../client';
import { forgetEdits } from '../useEdits';

/** Asks before the listing is deleted for good. */
export function askToDiscard(
  token: string | null,
  make: ReturnType<typeof useChange>['make'],
  onDiscarded: () => void,
): void {
  const discard = async () => {
    const outcome = await make(discardDraft(token), 'discard');
    if (!outcome) return;
    if (outcome.end !== 'done') return showSecureAlert('Could not discard', messages.wentWrong);
    forgetEdits();
    onDiscarded();
  };
  showSecureAlert(
    'Discard this listing?',
    'This deletes your listing and its photos for good. Your account stays, and you can start a new listing whenever you like.',
    [
      { text: 'Keep it', style: 'cancel' },
      { text: 'Discard', style: 'destructive', onPress: () => void discard() },
    ],
  );
}

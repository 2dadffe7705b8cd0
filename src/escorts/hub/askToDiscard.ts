import { messages } from '#/api/http';
import { settle } from '#/api/outcome';
import { showSecureAlert } from '#/ui/modal';
import { discardDraft } from '../client';
import { forgetEdits } from '../useEdits';

/** Asks before the listing is deleted for good, then loads what is left. */
export function askToDiscard(token: string | null, reload: () => Promise<unknown>): void {
  const discard = async () => {
    const { end } = await settle(discardDraft(token));
    if (end === 'done') forgetEdits();
    else showSecureAlert('Could not discard', messages.wentWrong);
    await reload();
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

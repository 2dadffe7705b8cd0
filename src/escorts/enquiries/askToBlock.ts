import { messageOf } from '#/api/http';
import type { Translate } from '#/i18n';
import { showSecureAlert } from '#/ui/modal';

/** Asks for a confirmation, then blocks the member. */
export const askToBlock = (name: string, t: Translate, block: () => Promise<unknown>) =>
  ask(t('escortsBlock.confirm_title', { name }), t('escortsBlock.confirm_body'), t, {
    text: t('escortsBlock.block'),
    style: 'destructive',
    run: block,
  });

export const askToUnblock = (name: string, t: Translate, unblock: () => Promise<unknown>) =>
  ask(t('escortsBlock.unblock_title', { name }), t('escortsBlock.unblock_body'), t, {
    text: t('escortsBlock.unblock'),
    style: 'default',
    run: unblock,
  });

interface Answer {
  text: string;
  style: 'default' | 'destructive';
  run(): Promise<unknown>;
}

function ask(title: string, body: string, t: Translate, { run, ...yes }: Answer) {
  const sayWhatFailed = (error: unknown) => showSecureAlert(t('account.something_went_wrong'), messageOf(error));
  showSecureAlert(title, body, [
    { text: t('common.cancel'), style: 'cancel' },
    { ...yes, onPress: () => void run().catch(sayWhatFailed) },
  ]);
}

import type { Outcome } from '#/api/outcome';
import type { Translate } from '#/i18n';
import { showSecureAlert } from '#/ui/modal';

/** Asks for a confirmation, then blocks the member. */
export const askToBlock = (name: string, t: Translate, block: () => Promise<Outcome>) =>
  ask(t('escortsBlock.confirm_title', { name }), t('escortsBlock.confirm_body'), t, {
    text: t('escortsBlock.block'),
    style: 'destructive',
    run: block,
  });

export const askToUnblock = (name: string, t: Translate, unblock: () => Promise<Outcome>) =>
  ask(t('escortsBlock.unblock_title', { name }), t('escortsBlock.unblock_body'), t, {
    text: t('escortsBlock.unblock'),
    style: 'default',
    run: unblock,
  });

interface Answer {
  text: string;
  style: 'default' | 'destructive';
  run(): Promise<Outcome>;
}

function ask(title: string, body: string, t: Translate, { run, ...yes }: Answer) {
  async function press() {
    const outcome = await run();
    if (outcome.end !== 'done') showSecureAlert(t('account.something_went_wrong'), outcome.error.message);
  }
  showSecureAlert(title, body, [
    { text: t('common.cancel'), style: 'cancel' },
    { ...yes, onPress: () => void press() },
  ]);
}

/*
 * Offers a warning card for a search, from the button to the share dialog. `make` fetches the
 * picture into `card`, which opens the sheet; sharing or cancelling sets it back to null, which
 * closes it. Failures of either step end in an alert.
 */
import { useState } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { useT } from '#/i18n';
import { shareCardAvailable, shareCardPng } from '#/platform/native/shareCard';
import { showSecureAlert } from '#/ui/modal';
import { ActionButton } from '#/ui/parts/ActionButton';
import { createShareCard } from '../client';
import type { SearchAnswer } from '../search/useSearch';
import { shareCardRefusalKey } from './refusals';
import { ShareCardSheet } from './ShareCardSheet';

/**
 * Compared with the listed red flags and not with `redFlagCount`: two in the list show no button,
 * three do.
 */
const LEAST_REPORTS = 3;

/** Creates a warning card about the searched client, shows it and shares it. */
export function ShareCardButton({ answer }: { answer: SearchAnswer }) {
  const { token } = useAuth();
  const t = useT();
  const [isMaking, setMaking] = useState(false);
  const [card, setCard] = useState<string | null>(null);

  // Stands after the hooks, which React needs to run in the same order on each render.
  if (answer.redFlags.length < LEAST_REPORTS || !shareCardAvailable()) return null;

  const tell = (title: string, message?: string) => showSecureAlert(title, message, [{ text: t('common.ok') }]);

  async function make() {
    setMaking(true);
    try {
      setCard((await createShareCard(token, answer.type, answer.searched)).base64);
    } catch (error) {
      // Null for a failure without a text of its own, which then gets the general message.
      const reason = shareCardRefusalKey(error);
      if (reason) tell(t('shareCard.cant_title'), t(reason));
      else tell(t('account.something_went_wrong'));
    }
    setMaking(false);
  }

  async function share() {
    if (!card) return;
    // Closes the sheet before sharing starts. `card` in this call still holds the picture, as
    // setting state doesn't change the constant.
    setCard(null);
    await shareCardPng(card).catch((error) => tell(t('account.something_went_wrong'), error?.message));
  }

  return (
    <>
      <ActionButton label={t('shareCard.title')} icon="share-social-outline" busy={isMaking} onPress={make} />
      <ShareCardSheet card={card} onShare={share} onCancel={() => setCard(null)} />
    </>
  );
}

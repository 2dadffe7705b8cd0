/*
 * Keeps the edits of the account details page and sends them to the back end in three separate
 * ways: name and phone under one save, a new email address by a confirmation link, and the
 * marketing consent as soon as it is chosen. Typed names and phones live in a draft laid over the
 * stored values. What the back end answers goes into the shared profile through patch, and the
 * draft lets go of that field. The three ways share one message, which each clears before it sends
 * anything.
 */
import { useState } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { requestEmailChange, type UserProfile, updateMarketingConsent, updateName, updatePhone } from '#/api/account';
import type { Change } from '#/api/outcome';
import { inBackground } from '#/base/inBackground';
import { type TextKey, useT } from '#/i18n';
import { isEmail } from '#/ui/emailAddress';
import { useChange } from '#/ui/loading';
import { changedDetails, type DetailsDraft, shownDetails } from './rules';
import type { Profile } from './useProfile';

/**
 * The key may be undefined so that an error without a code can be looked up as it is; it finds
 * nothing, and the error's own message is shown.
 */
const EMAIL_REFUSALS = new Map<string | undefined, TextKey>([
  ['EMAIL_UNCHANGED', 'account.that_is_already_your_email'],
  ['EMAIL_IN_USE', 'account.that_email_address_is_already'],
]);

/** What can be changed on the page of account details, each part on its own. */
export function useDetails({ profile, account, patch }: Profile) {
  const t = useT();
  const { token, updateCachedUser } = useAuth();
  const [draft, setDraft] = useState<DetailsDraft>({});
  const [email, setEmail] = useState('');
  /** Where the last confirmation link went. */
  const [linkedTo, setLinkedTo] = useState<string | null>(null);
  /** The choice that the back end has not answered yet. */
  const [consent, setConsent] = useState<boolean | null>(null);
  const [message, setMessage] = useState<string | null>(null);
  // None of these waits for the others.
  const details = useChange();
  const link = useChange();
  const choice = useChange();

  // The phone comes from the loaded profile alone, so it is undefined until that has arrived.
  const stored = { workingName: account.workingName, phone: profile?.phone };
  const changes = changedDetails(draft, stored);
  const address = email.trim().toLowerCase();

  /** Makes one change; false, with the reason on the page, unless it is certain that it was made. */
  async function save<Part extends Partial<UserProfile>>(
    change: Change<Part>,
    about: string,
    take: (part: Part) => void,
  ) {
    const outcome = await details.make(change, about);
    if (outcome?.end === 'done') take(outcome.answer);
    else if (outcome) setMessage(outcome.error.message);
    return outcome?.end === 'done';
  }

  /** The field shows what is stored from now on, unless something else has been typed meanwhile. */
  const settle = (field: keyof DetailsDraft) =>
    setDraft((now) => (now[field] === draft[field] ? { ...now, [field]: undefined } : now));

  return {
    shown: shownDetails(draft, stored),
    type: (typed: DetailsDraft) => setDraft((before) => ({ ...before, ...typed })),
    hasChanges: Object.keys(changes).length > 0,
    async save() {
      if (!token) return;
      setMessage(null);
      // An empty name is skipped here, whereas the phone below is compared with undefined, so an
      // empty phone would be sent as a change.
      if (changes.workingName) {
        const isSaved = await save(updateName(token, changes.workingName), changes.workingName, ({ workingName }) => {
          patch({ workingName });
          // If "Ann" was sent and "Anna" has been typed meanwhile, the draft no longer matches and
          // "Anna" stays in the field.
          settle('workingName');
          inBackground(updateCachedUser(token, { workingName }));
        });
        // After a failed name the phone is not tried; it stays in the draft for the next save.
        if (!isSaved) return;
      }
      if (changes.phone !== undefined) {
        await save(updatePhone(token, changes.phone), `phone ${changes.phone}`, ({ phone }) => {
          patch({ phone });
          settle('phone');
        });
      }
    },
    isSaving: details.isBusy,

    email,
    isLinkSent: address === linkedTo,
    typeEmail: setEmail,
    async sendLink() {
      if (!isEmail(address)) return setMessage(t('account.please_enter_a_valid_email'));
      if (!token) return;
      setMessage(null);
      const outcome = await link.make(requestEmailChange(token, address));
      if (!outcome) return;
      if (outcome.end === 'done') return setLinkedTo(address);
      const refusal = EMAIL_REFUSALS.get(outcome.error.code);
      setMessage(refusal ? t(refusal) : outcome.error.message);
    },
    isSendingLink: link.isBusy,

    consent: consent ?? profile?.marketingConsent === true,
    async chooseConsent(wanted: boolean) {
      if (!token || choice.isBusy) return;
      setMessage(null);
      // The choice shows at once, ahead of the answer.
      setConsent(wanted);
      const outcome = await choice.make(updateMarketingConsent(token, wanted), String(wanted));
      if (outcome?.end === 'done') patch({ marketingConsent: outcome.answer.marketingConsent });
      else if (outcome) setMessage(outcome.error.message);
      // Runs after patch, so a success falls through to the new stored value and a failure returns
      // to the old one.
      setConsent(null);
    },
    isChoosing: choice.isBusy,

    message,
  };
}

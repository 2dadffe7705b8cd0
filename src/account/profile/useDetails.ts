import { useState } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { requestEmailChange, updateMarketingConsent, updateName, updatePhone } from '#/api/account';
import { ApiError, messageOf } from '#/api/http';
import { type TextKey, useT } from '#/i18n';
import { isEmail } from '#/ui/emailAddress';
import { changedDetails, type DetailsDraft, shownDetails } from './rules';
import type { Profile } from './useProfile';

type Work = 'details' | 'email' | 'consent';

const EMAIL_REFUSALS = new Map<string | undefined, TextKey>([
  ['EMAIL_UNCHANGED', 'account.that_is_already_your_email'],
  ['EMAIL_IN_USE', 'account.that_email_address_is_already'],
]);

/** What can be changed on the page of account details, each part on its own. */
export function useDetails({ profile, account, patch, reload }: Profile) {
  const t = useT();
  const { token, updateCachedUser } = useAuth();
  const [draft, setDraft] = useState<DetailsDraft>({});
  const [email, setEmail] = useState('');
  /** Where the last confirmation link went. */
  const [linkedTo, setLinkedTo] = useState<string | null>(null);
  /** The choice that the back end has not answered yet. */
  const [consent, setConsent] = useState<boolean | null>(null);
  const [message, setMessage] = useState<string | null>(null);
  const [running, setRunning] = useState<readonly Work[]>([]);

  const stored = { workingName: account.workingName, phone: profile?.phone };
  const changes = changedDetails(draft, stored);
  const address = email.trim().toLowerCase();

  async function run(work: Work, act: (session: string) => Promise<void>, explain = messageOf) {
    if (!token || running.includes(work)) return;
    setMessage(null);
    setRunning((all) => [...all, work]);
    await act(token).catch((error) => {
      setMessage(explain(error));
      // The change may have been made, and only its answer lost.
      if (error instanceof ApiError && error.status === 0) void reload();
    });
    setRunning((all) => all.filter((other) => other !== work));
  }

  /** The field shows what is stored from now on, unless something else has been typed meanwhile. */
  const settle = (field: keyof DetailsDraft) =>
    setDraft((now) => (now[field] === draft[field] ? { ...now, [field]: undefined } : now));

  return {
    shown: shownDetails(draft, stored),
    type: (typed: DetailsDraft) => setDraft((before) => ({ ...before, ...typed })),
    hasChanges: Object.keys(changes).length > 0,
    save: () =>
      run('details', async (session) => {
        if (changes.workingName) {
          const { workingName } = await updateName(session, changes.workingName);
          patch({ workingName });
          settle('workingName');
          await updateCachedUser(session, { workingName });
        }
        if (changes.phone !== undefined) {
          const { phone } = await updatePhone(session, changes.phone);
          patch({ phone });
          settle('phone');
        }
      }),

    email,
    isLinkSent: address === linkedTo,
    typeEmail: setEmail,
    sendLink() {
      if (!isEmail(address)) return setMessage(t('account.please_enter_a_valid_email'));
      return run(
        'email',
        async (session) => {
          await requestEmailChange(session, address);
          setLinkedTo(address);
        },
        (error) => {
          const refusal = error instanceof ApiError && EMAIL_REFUSALS.get(error.code);
          return refusal ? t(refusal) : messageOf(error);
        },
      );
    },

    consent: consent ?? profile?.marketingConsent === true,
    async chooseConsent(wanted: boolean) {
      setConsent(wanted);
      await run('consent', async (session) => patch(await updateMarketingConsent(session, wanted)));
      setConsent(null);
    },

    message,
    isRunning: (work: Work) => running.includes(work),
  };
}

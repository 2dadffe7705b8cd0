import { useState } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { ensureFullScreenIntentPermission } from '#/api/checkinNotification';
import { type Change, createAttempts, type Outcome, settle } from '#/api/outcome';
import type { SentId } from '#/api/records';
import { useT } from '#/i18n';
import { useChange, useLoaded } from '#/ui/loading';
import { useLiveUpdates, useRepeatedLoad } from '../useLiveUpdates';
import * as client from './client';
import { hasAccepted, inviteErrorText } from './rules';

const LOOK_AGAIN_MS = 15_000;
/** Whoever was invited just now may be missing in the back end's list for some seconds. */
const LOOK_FOR_NEW_MS = 3000;

/** The user's own three, those who have asked her into theirs, the number they call, and every change to these. */
export function useCircle() {
  const { token } = useAuth();
  const t = useT();
  const members = useLoaded(client.getCircle);
  const asked = useLoaded(client.getAskedYou);
  const number = useLoaded(client.getCallNumber);
  const { isBusy, make } = useChange();
  const [removeOnce] = useState(createAttempts);
  const [hasInvited, setInvited] = useState(false);
  const [inviteError, setInviteError] = useState<string | null>(null);
  const [complaint, setComplaint] = useState<{ id: string; text: string } | null>(null);

  // A number that is being typed stays.
  useLiveUpdates(
    () => Promise.all([members.reload(), asked.reload()]),
    ({ type }) => type === 'circle_invite',
  );
  // No push tells that a member has said yes.
  const isWaiting = hasInvited || !!members.value?.some((member) => !hasAccepted(member));
  useRepeatedLoad(
    () => !isBusy && !members.isLoading && members.reload(),
    hasInvited ? LOOK_FOR_NEW_MS : LOOK_AGAIN_MS,
    isWaiting,
  );
  const reload = async () => void (await Promise.all([members.reload(), asked.reload(), number.reload()]));

  /** True once the invitation has arrived. */
  const send = async (invitation: Change, whom: string) => {
    setInviteError(null);
    const outcome = await make(invitation, `invite ${whom}`);
    if (!outcome) return false;
    if (outcome.end === 'done') setInvited(true);
    else setInviteError(inviteErrorText(outcome.error, t));
    await reload();
    return outcome.end === 'done';
  };

  /** Says beside the entry that it did not go through. */
  const explain = (id: string, outcome: Outcome) =>
    setComplaint(outcome.end === 'done' ? null : { id, text: t('account.something_went_wrong') });

  return {
    members,
    asked,
    number,
    isBusy,
    inviteError,
    complaint,
    reload,
    invite: async (username: string) => token !== null && send(client.invite(token, username, members.value), username),
    addBack: async (ownerId: SentId) =>
      token !== null && send(client.inviteByMemberId(token, ownerId, members.value), `${ownerId}`),

    async sayYes(id: string) {
      const outcome = token && (await make(client.acceptInvite(token, id), `accept ${id}`));
      if (!outcome) return;
      explain(id, outcome);
      if (outcome.end !== 'done') return reload();
      void ensureFullScreenIntentPermission();
      asked.change((entries) => entries.map((entry) => (entry.id === id ? { ...entry, state: 'accepted' } : entry)));
      await members.reload();
    },

    /** Puts an invitation off, or leaves another person's three. */
    async notNow(id: string) {
      const before = asked.value;
      if (!token || isBusy || !before) return;
      asked.put(before.filter((entry) => entry.id !== id));
      const outcome = await settle(client.dismissInvite(token, id));
      explain(id, outcome);
      // The back end's own list may name the entry for some more seconds.
      if (outcome.end === 'done') return members.reload();
      asked.put(before);
      await reload();
    },

    async remove(id: string) {
      const before = members.value;
      if (!token || !before) return;
      members.put(before.filter((member) => member.id !== id));
      const outcome = await removeOnce(client.removeMember(token, id), id);
      explain(id, outcome);
      if (outcome.end === 'done') return;
      // Who could not be removed still gets every alarm, and must not seem gone.
      members.put(before);
      await reload();
    },

    /** True once the back end has the number; an empty one clears it. */
    async saveNumber(text: string) {
      if (!token) return false;
      const next = text.trim() || null;
      const outcome = await make(client.setCallNumber(token, next), `number ${next}`);
      if (outcome?.end !== 'done') return false;
      number.put(next);
      return true;
    },
  };
}

export type CircleState = ReturnType<typeof useCircle>;

import { useState } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { ensureFullScreenIntentPermission } from '#/api/checkinNotification';
import { ApiError } from '#/api/http';
import { useT } from '#/i18n';
import { ignoreFailure } from '#/inBackground';
import { useLoaded } from '#/ui/loading';
import { useLiveUpdates, useRepeatedLoad } from '../useLiveUpdates';
import * as client from './client';
import { hasAccepted, hasNewEntry, inviteErrorText } from './rules';

const LOOK_AGAIN_MS = 15_000;

/** The user's own three, those who have asked her into theirs, the number they call, and every change to these. */
export function useCircle() {
  const { token } = useAuth();
  const t = useT();
  const members = useLoaded(client.getCircle);
  const asked = useLoaded(client.getAskedYou);
  const number = useLoaded(client.getCallNumber);
  const [isBusy, setBusy] = useState(false);
  const [inviteError, setInviteError] = useState<string | null>(null);

  // A number that is being typed stays.
  useLiveUpdates(
    () => Promise.all([members.reload(), asked.reload()]),
    ({ type }) => type === 'circle_invite',
  );
  // No push tells that a member has said yes.
  const isWaiting = !!members.value?.some((member) => !hasAccepted(member));
  useRepeatedLoad(() => !isBusy && !members.isLoading && members.reload(), LOOK_AGAIN_MS, isWaiting);
  const reload = async () => void (await Promise.all([members.reload(), asked.reload(), number.reload()]));

  /** Runs one change at a time. */
  const change = async (run: (session: string) => Promise<unknown>) => {
    if (!token || isBusy) return;
    setBusy(true);
    await run(token);
    setBusy(false);
  };

  /** True once the invitation has arrived, even if its answer got lost. */
  const send = async (invite: (session: string) => Promise<unknown>) => {
    let isSent = false;
    await change(async (session) => {
      setInviteError(null);
      try {
        await invite(session).catch(async (error) => {
          const isRefused = error instanceof ApiError && error.status >= 400 && error.status < 500;
          if (isRefused || !hasNewEntry(members.value, await client.getCircle(session))) throw error;
        });
        isSent = true;
        await reload();
      } catch (error) {
        setInviteError(inviteErrorText(error, t));
        void reload();
      }
    });
    return isSent;
  };

  return {
    members,
    asked,
    number,
    isBusy,
    inviteError,
    reload,
    invite: (username: string) => send((session) => client.invite(session, username)),
    addBack: (ownerId: string) => send((session) => client.inviteByMemberId(session, ownerId)),

    sayYes: (id: string) =>
      change(async (session) => {
        await client.acceptInvite(session, id).then(() => void ensureFullScreenIntentPermission(), ignoreFailure);
        await reload();
      }),

    /** Puts an invitation off, or leaves another person's three. */
    async notNow(id: string) {
      const before = asked.value;
      if (!token || isBusy || !before) return;
      asked.put(before.filter((entry) => entry.id !== id));
      await client.dismissInvite(token, id).catch(() => asked.put(before));
      await reload();
    },

    async remove(id: string) {
      const before = members.value;
      if (!token || !before) return;
      members.put(before.filter((member) => member.id !== id));
      // Who could not be removed still gets every alarm, and must not seem gone.
      await client.removeMember(token, id).catch(() => members.put(before));
      await reload();
    },

    /** True once the back end has the number; an empty one clears it. */
    async saveNumber(text: string) {
      let isSaved = false;
      await change(async (session) => {
        const next = text.trim() || null;
        isSaved = await client.setCallNumber(session, next).then(
          () => true,
          () => false,
        );
        if (isSaved) number.put(next);
      });
      return isSaved;
    },
  };
}

export type CircleState = ReturnType<typeof useCircle>;

/*
 * Sends texts and files to groups and keeps this account's rows in step with the outcome. The
 * orchestrator does the sending and reports through the callbacks in `rows`: a text is held as
 * 'sending', then replaced by a row with its final id, envelope, key and recipients, and later
 * given a status. That `unconfirmed` record is what `resendUnconfirmed` and `retryGroupMessage`
 * work from, so both can repeat the same ciphertext instead of encrypting anew.
 */
import { ignoreFailure } from '#/base/inBackground';
import { senderKeyEnvelope } from '../../core/envelope';
import { createSendOrchestrator, fanoutDelays, type GroupMessage, type GroupRows } from '../../core/groupSend';
import type { ChatMedia } from '../../core/media';
import { MEDIA_MAX_BYTES } from '../../core/media';
import { newMsgId, partsOf, type Status } from '../../core/messages';
import { type EngineContext, sendQuietly } from '../engineContext';
import type { ChatMessage } from '../records';
import { byteLength, type Sending } from '../sending';

/** The most messages repeated for a new session. A member who has blocked this account never confirms any. */
const MOST_RESENT = 200;

export type GroupSending = ReturnType<typeof createGroupSending>;

/** Sends texts and files to a group and updates their rows. */
export function createGroupSending(context: EngineContext, sending: Sending) {
  const { me, store, now } = context;
  const { byGroup, groups, groupTimers, files } = store;

  // Marks that are not set stay out of the row instead of being stored as undefined.
  const ownRow = ({ id, text, media, oneTime, forwarded }: GroupMessage, status: Status): ChatMessage => ({
    id,
    text,
    out: true,
    ts: now(),
    sender: me,
    status,
    ...(media && { media: files.keep(media) }),
    ...(oneTime && { oneTime }),
    ...(forwarded && { forwarded }),
  });
  // An unknown group gives an empty list, so nobody is found to send to.
  const others = (group: string) => groups.get(group)?.members.filter((member) => member !== me) ?? [];
  // The timer counts seconds, the row milliseconds: 60 ends a row 60,000 ms from now. With 0 the
  // row gets no end at all.
  const expiry = (timer: number) => (timer > 0 ? { expiresAt: now() + timer * 1000 } : {});
  const setStatus = (group: string, id: string, status: Status) => byGroup.patch(group, id, { status });

  const rows: GroupRows = {
    hold(message) {
      const { groupId, id } = message;
      if (!byGroup.has(groupId, id)) byGroup.append(groupId, ownRow(message, 'sending'));
    },
    clearHold: ({ groupId, id }) => byGroup.removeRows((row) => row.id === id, groupId),
    // Also serves a message that never had a row, such as a file over the size limit.
    markUnsent(message) {
      const { groupId, id } = message;
      if (byGroup.has(groupId, id)) setStatus(groupId, id, 'failed');
      else byGroup.append(groupId, ownRow(message, 'failed'));
    },
    // Swaps the held row for one under the id that the message is sent with. The old `ts` is kept,
    // so the time of writing does not change.
    async replaceHeldText(message, { id, timer, envelope, key, recipients }) {
      const { groupId, id: held } = message;
      const unconfirmed = { by: recipients, envelope, key };
      const row = { ...ownRow({ ...message, id }, 'sending'), unconfirmed, ...expiry(timer) };
      byGroup.change(groupId, held, ({ ts }) => ({ ...row, ts }));
      // Whoever awaits this goes on only after the store has settled, so the envelope and key can
      // be found again if the app ends during the sending.
      await store.stored().catch(ignoreFailure);
    },
    // `unconfirmed` has no envelope or key for a file, which is how `resendUnconfirmed` knows that
    // it must read the file and send it again.
    appendOwnMedia(message, timer) {
      const { groupId, id } = message;
      rows.hold(message);
      byGroup.patch(groupId, id, { status: 'sending', unconfirmed: { by: others(groupId) }, ...expiry(timer) });
    },
    setStatus,
  };

  const orchestrator = createSendOrchestrator({
    me: () => me,
    isClosed: context.isClosed,
    manager: context.manager,
    groupKeys: () => store.groupKeys,
    persistGroupKeys: store.keepGroupKeys,
    fanoutSend: context.send,
    sendLater: context.sendLater,
    async dispatchMedia(to, { media, text, ...marks }, { findings, ...delivery }) {
      const isWanted = () => byGroup.has(marks.groupId, marks.id);
      return media !== undefined && sending.sendFile(to, media, { ...marks, ...delivery, isWanted }, findings);
    },
    group: (group) => groups.get(group),
    groupTimer: (group) => groupTimers.get(group) ?? 0,
    diag: (name, detail) => context.seams().onDiagnostic?.(name, detail),
    newId: newMsgId,
    fanoutDelays: context.fanoutDelays ?? fanoutDelays,
    ui: rows,
  });

  /** Sends a file to one member again, if its row still exists. */
  async function resendFile(to: string, groupId: string, id: string) {
    const row = byGroup.row(groupId, id);
    const media = row?.media && (await files.read(row.media));
    if (!row || !media) return;
    const { oneTime, forwarded } = row;
    const timer = groupTimers.get(groupId) ?? 0;
    const isWanted = () => byGroup.has(groupId, id);
    const options = { id, oneTime, forwarded, groupId, timer, ownCopy: false, isWanted };
    // A missing row or file ends quietly above. This rejects, because there was something to send
    // and it reached nobody.
    if (!(await sending.sendFile(to, media, options))) throw new Error('nobody was reached');
  }

  return {
    fanOut: orchestrator.fanOut,
    runRekeyPlan: orchestrator.runRekeyPlan,
    resendFile,

    /**
     * Repeats messages without a receipt, which may have been lost with the previous session, and the keys that open
     * them: those may have been lost, too, and the present ones open only what comes next. With `ids`, only those.
     */
    resendUnconfirmed(member: string, ids?: ReadonlySet<string>) {
      // Keys already queued in this call: ten texts under one key bring that key once, ahead of
      // the first of them.
      const handed = new Set<string>();
      for (const group of groups.ids()) {
        if (!others(group).includes(member)) continue;
        // Failed rows are left to `retryGroupMessage`. When a receipt proves that a failed text
        // did go out, `onReceipt` turns it to 'sent' first and then passes its id in `ids`.
        const isMissing = ({ id, unconfirmed, status }: ChatMessage) =>
          status !== 'failed' && unconfirmed?.by.includes(member) === true && (ids?.has(id) ?? true);
        // The limit is applied after the filter, so rows that the member has, or that others
        // wrote, use up none of it. Of 250 missing ones, the oldest 50 are left out.
        for (const { id, unconfirmed } of byGroup.rows(group).filter(isMissing).slice(-MOST_RESENT)) {
          const { envelope, key } = unconfirmed ?? {};
          if (key && !handed.has(key.keyId)) {
            handed.add(key.keyId);
            context.sendLater(member, senderKeyEnvelope(group, me, key), {});
          }
          // In order, and before what is written now.
          if (envelope) context.sendLater(member, envelope, { id, gid: group, notify: true });
          else sendQuietly(resendFile(member, group, id), 'group');
        }
      }
    },

    actions: {
      sendGroup(group: string, text: string, forwarded?: boolean) {
        if (!groups.has(group)) return;
        for (const part of partsOf(text)) orchestrator.sendGroup({ groupId: group, text: part, forwarded });
      },

      sendGroupMedia(group: string, media: ChatMedia, oneTime?: boolean, forwarded?: boolean) {
        if (!media.b64 || !groups.has(group)) return;
        const file = { groupId: group, media, oneTime, forwarded };
        // A file that is too large gets a failed row at once and is not handed to the orchestrator
        // here.
        if (byteLength(media.b64) > MEDIA_MAX_BYTES) rows.markUnsent({ ...file, id: newMsgId(), text: '' });
        else orchestrator.sendGroupMedia(file);
      },

      async retryGroupMessage(group: string, id: string) {
        const row = byGroup.row(group, id);
        // The status changes to 'sending' before the first `await`, so a second tap finds no
        // failed row and sends nothing.
        if (row?.status !== 'failed' || !groups.has(group)) return;
        if (row.media) {
          setStatus(group, id, 'sending');
        } else {
          // At the end, where the others get to see it.
          byGroup.removeRows((held) => held === row, group, true);
          byGroup.append(group, { ...row, status: 'sending', ts: now() });
        }
        const { by = [], envelope } = row.unconfirmed ?? {};
        if (envelope) {
          // Some members may have received it, so the same ciphertext is sent again.
          const members = by.filter((member) => others(group).includes(member));
          // One member reached is enough for 'sent'. The others still stand in `unconfirmed.by`,
          // where `resendUnconfirmed` finds them.
          const reached = await orchestrator.fanOut(members, { envelope, notify: true, id, groupId: group });
          return setStatus(group, id, reached.length > 0 ? 'sent' : 'failed');
        }
        const media = row.media && (await files.read(row.media));
        // A row without a file gives undefined and goes on as a text. Only null, from a file that
        // was not found, ends here.
        if (media === null) return setStatus(group, id, 'failed');
        const { text, oneTime, forwarded } = row;
        await orchestrator.retryGroup({ groupId: group, id, text, media, oneTime, forwarded });
      },
    },
  };
}

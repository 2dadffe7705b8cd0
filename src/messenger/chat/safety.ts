/*
 * Notes for each peer when its key changed and when its safety words were last compared, and shows
 * each change as a row in the chat. A change is either gathered in the findings of a running
 * check, until `showChanges` places it, or recorded at once. A change makes the peer unchecked;
 * `markChecked` only works after `safetyNumber` has given the words, whose key it compares with
 * the stored one.
 */
import type { DeviceFindings } from '../core/crypto/manager/deviceFindings';
import { newMsgId } from '../core/messages';
import type { EngineContext } from './engineContext';
import type { ChatMessage, SafetyState } from './records';
import { addLegacyPhoneRow, LEGACY_PHONE_ROW_ID } from './store/olderRecords';

export type Safety = ReturnType<typeof createSafety>;

/** Changes of peers' keys, and whether their safety words were compared. */
export function createSafety(context: EngineContext) {
  const { store, now } = context;
  const { safety, messages } = store;
  const shownKeys = new Map<string, string>();

  /** Marks the peer as unchecked and adds a notice before the given row, or at the end. */
  function recordChange(peer: string, beforeRow?: string) {
    const at = now();
    // Leaving out `checkedAt` is what unchecks the peer: { checkedAt: 9, changes: [5] } at time 12
    // becomes { changes: [5, 12] }.
    safety.set(peer, { changes: [...(safety.get(peer)?.changes ?? []), at] });
    // If the row is gone by now, the notice goes to the end with the present time. Otherwise it
    // shares that row's time, so that its time fits its place.
    const before = beforeRow === undefined ? undefined : messages.row(peer, beforeRow);
    const row: ChatMessage = {
      id: `p${newMsgId()}`,
      text: '',
      out: false,
      ts: before?.ts ?? at,
      system: 'phoneChanged',
    };
    messages.append(peer, row, before?.id);
  }

  return {
    onKeyChange(peer: string, findings?: DeviceFindings) {
      if (findings?.keyChanges) findings.keyChanges.push(peer);
      else recordChange(peer);
    },

    /** Shows the key changes that were gathered. Those that come later are shown at once. */
    showChanges(findings: DeviceFindings, beforeRow?: string) {
      const { keyChanges = [] } = findings;
      // The same findings are used on for sending. Without the list, `onKeyChange` records
      // directly instead of gathering what nobody would show.
      findings.keyChanges = undefined;
      for (const peer of keyChanges) recordChange(peer, beforeRow);
    },

    /** Earlier versions noted changed keys without showing them. */
    async settleLegacyNotice() {
      const settled = 'phoneNoticeSettled';
      if ((await store.records.loadPlain<boolean>(settled)) === true) return;
      const manager = context.manager();
      const changed = await manager.legacyChanges();
      for (const peer of changed.filter((peer) => !messages.has(peer, LEGACY_PHONE_ROW_ID))) {
        const at = now();
        safety.set(peer, { changes: [...(safety.get(peer)?.changes ?? []), at] });
        addLegacyPhoneRow(messages, peer, at);
      }
      // The rows must be stored before the manager settles the changes. After an interruption in
      // between, the next start skips peers that have the row and only finishes the rest.
      await store.stored();
      await manager.settleLegacyChanges(messages.ids().filter((peer) => messages.has(peer, LEGACY_PHONE_ROW_ID)));
      await store.records.savePlain(settled, true);
    },

    reads: {
      safetyFor(peer: string): SafetyState {
        const { checkedAt, changes = [] } = safety.get(peer) ?? {};
        return { state: checkedAt ? 'checked' : 'unchecked', checkedAt, changes };
      },
    },

    actions: {
      async safetyNumber(peer: string) {
        const result = await context.manager().safetyNumber(peer);
        if (result.kind === 'ok') shownKeys.set(peer, result.peerKey);
        else shownKeys.delete(peer);
        return result;
      },

      async markChecked(peer: string) {
        const key = shownKeys.get(peer);
        // No key shown, a different key or a failed lookup all leave the record as it was.
        const isSame =
          key !== undefined &&
          (await context
            .manager()
            .storedKeyIs(peer, key)
            .catch(() => false));
        if (isSame) safety.set(peer, { ...safety.get(peer), checkedAt: now() });
      },
    },
  };
}

import { ignoreFailure } from '#/base/inBackground';
import { log } from '#/base/log';
import { wait } from '#/base/wait';
import type { ValueName } from '#/platform/kept';
import { type BackfillItem, enumerateBackfill, itemFrames, totalFrames } from '../../core/backfill';
import { isNotOwnDeviceError } from '../../core/crypto/manager/encryptor';
import { begun, type DeliveryEvent, isToRepeat, reduceDelivery } from '../../core/deliveryState';
import { acctBeginEnvelope, acctDoneEnvelope, type ContactSyncRecord, ignoreEnvelope } from '../../core/envelope';
import type { EngineContext } from '../engineContext';
import type { BackfillSending, ChatMessage, PersonRecord } from '../records';

const RECORD_NAME = 'backfill.transfer';
const QUEUE_NAME = 'backfill.waiting';
const NEXT_TRY_MS = 1000;
const MOST_TRIES = 300;
/** In characters. So much may go down with a connection that breaks, and is then sent again. */
const MOST_UNDER_WAY = 8_000_000;
/** Texts that found no connection leave a second after the next one has opened: the history must not fill it before. */
const PAUSE_MS = 1500;
/** After so many in a row the transfer stops, and goes on at the next start. */
const MOST_BREAKS = 10;

/** The stored progress of a transfer. */
interface BackfillCursor {
  deviceId: string;
  /** Messages after this time are not part of the transfer: the device receives them directly. */
  snapshot: number;
  /** The items that the relay has, and the place of the last one: items before it may have expired since. */
  cursor: number;
  last?: string;
}

export const toContactSync = (person: PersonRecord): ContactSyncRecord => ({
  userId: person.userId,
  handle: person.handle,
  colorIndex: person.colorIndex,
  ...(person.avatar && { avatar: person.avatar }),
  firstContactAt: person.firstContactAt,
  lastTalkedAt: person.lastTalkedAt,
  saved: person.saved === true,
  ...(person.saved && person.savedAt && { savedAt: person.savedAt }),
  name: person.name ?? '',
  ...(person.provenance && { provenance: person.provenance }),
});

/** Hands this phone's history to new devices of the account, one after the other. */
export function createHistorySending(context: EngineContext) {
  const { me, store, now } = context;
  const { records } = store;
  const progress = store.changes.cell<BackfillSending | null>(null);
  /** The item that is being sent. */
  let itemNumber = 0;

  const report = (name: string, detail: object) => context.seams().onDiagnostic?.(name, { ...detail });
  const load = async <Value>(name: ValueName) => records.loadPlain<Value>(name).catch(() => null);
  const keep = (name: ValueName, value: unknown) => records.savePlain(name, value).catch(ignoreFailure);

  function items(snapshot: number) {
    const { people, groups, groupNames, messages, byGroup, groupKeys } = store;
    const source = {
      contacts: people.entries().map(([, person]) => toContactSync(person)),
      conversations: messages.ids().map((id) => [id, messages.rows(id)] as const),
      groups: groups.entries().map(([id, group]) => ({ ...group, name: groupNames.get(id) })),
      groupConversations: byGroup.ids().map((id) => [id, byGroup.rows(id)] as const),
      receivingChains: groupKeys.snapshot().recv,
    };
    return enumerateBackfill<ChatMessage>(source, snapshot, now());
  }

  /** A new device lists its keys some seconds after it was approved. */
  async function encrypt(device: string, envelope: string) {
    for (let left = MOST_TRIES; ; left -= 1) {
      try {
        return await context.manager().encryptToMyDevice(device, envelope);
      } catch (error) {
        if (!isNotOwnDeviceError(error) || left === 0 || context.isClosed()) throw error;
        await wait(NEXT_TRY_MS);
      }
    }
  }

  const nothing = () => ({ state: begun, size: 0 });
  /** What has left since the relay last had everything. */
  let underWay = nothing();
  let breaks = 0;
  const note = (event: DeliveryEvent) => {
    underWay.state = reduceDelivery(underWay.state, event);
  };

  /** Waits for a connection that takes the frame. */
  async function sendFrame(device: string, envelope: string) {
    const ciphertext = await encrypt(device, envelope);
    while (!context.relayNow(me, ciphertext, device)) {
      if (context.isClosed()) throw new Error('the chats were closed');
      await wait(NEXT_TRY_MS);
    }
    if (underWay.state.phase === 'arrived') note({ t: 'begin' });
    note({ t: 'left', at: Date.now() });
    underWay.size += ciphertext.length;
  }

  /** Whether the relay has everything that has left. It confirms nothing by itself: how a connection ends tells. */
  async function hasArrived() {
    context.relay.relayRenewWhenCarried();
    while (underWay.state.phase === 'underWay' || context.relay.relayIsRenewing()) {
      if (context.isClosed()) throw new Error('the chats were closed');
      await wait(50);
    }
    const isThere = underWay.state.phase === 'arrived';
    breaks = isThere ? 0 : breaks + 1;
    if (breaks === MOST_BREAKS) throw new Error('every connection breaks');
    underWay = nothing();
    return isThere;
  }

  async function envelopesOf(item: BackfillItem<ChatMessage>) {
    const row = 'message' in item ? item.message : undefined;
    const media = row?.media && (await store.files.read(row.media));
    // Skips rows whose file has been removed since the transfer began.
    return row?.media && !media ? [] : itemFrames(item, now(), media?.b64);
  }

  /** What a connection may have lost is sent again: everything after the stored progress. */
  async function transfer(stored: BackfillCursor): Promise<void> {
    const { deviceId, cursor, last } = stored;
    let { snapshot } = stored;
    underWay = nothing();
    if (cursor === 0) {
      progress.set({ deviceId, total: totalFrames(items(snapshot)), sent: 0 });
      // Until the device lists its keys, nobody sends it anything: what arrives meanwhile is part of the transfer.
      await sendFrame(deviceId, ignoreEnvelope());
      snapshot = now();
    }
    const all = items(snapshot);
    const isSent = (item: BackfillItem<ChatMessage>, index: number) =>
      last === undefined ? index < cursor : item.order <= last;
    const left = all.filter((item, index) => !isSent(item, index));
    const total = totalFrames(all);
    let sent = total - totalFrames(left);
    itemNumber = all.length - left.length;
    progress.set({ deviceId, total, sent });
    if (cursor === 0) await sendFrame(deviceId, acctBeginEnvelope(total));
    for (const item of left) {
      for (const envelope of await envelopesOf(item)) {
        await sendFrame(deviceId, envelope);
        sent += 1;
        progress.set({ deviceId, total, sent });
      }
      itemNumber += 1;
      if (underWay.size < MOST_UNDER_WAY) continue;
      if (!(await hasArrived())) return transfer(stored);
      stored = { deviceId, snapshot, cursor: itemNumber, last: item.order };
      await keep(RECORD_NAME, stored);
      await wait(PAUSE_MS);
    }
    // The end must not arrive before what an earlier connection may have lost.
    if (isToRepeat(underWay.state) && !(await hasArrived())) return transfer(stored);
    await sendFrame(deviceId, acctDoneEnvelope());
    if (!(await hasArrived())) return transfer(stored);
    report('backfill_send_done', { total });
  }

  /** Runs changes of the stored queue one after the other. */
  let lastChange: Promise<unknown> = Promise.resolve();
  function changeQueue(change: (waiting: BackfillCursor[]) => BackfillCursor[]) {
    const changed = lastChange.then(async () =>
      keep(QUEUE_NAME, change((await load<BackfillCursor[]>(QUEUE_NAME)) ?? [])),
    );
    lastChange = changed;
    return changed;
  }

  /** Moves the next transfer from the queue into the record of the current one. */
  async function takeNext() {
    let next: BackfillCursor | undefined;
    await changeQueue(([first, ...rest]) => {
      next = first;
      return rest;
    });
    await keep(RECORD_NAME, next ?? null);
    return next;
  }

  /** Ignores the failure of a device that never registered or was removed, so that the next transfer starts. */
  function endIfUnknown(error: unknown) {
    if (!isNotOwnDeviceError(error) || context.isClosed()) throw error;
  }

  async function sendAll() {
    const stops = [
      context.relay.subscribeTaken((times) => note({ t: 'taken', ...times })),
      context.relay.subscribeOnline(() => note({ t: 'reconnected' })),
    ];
    try {
      do {
        const cursor = await load<BackfillCursor>(RECORD_NAME);
        // The record is shared by all accounts on this phone.
        if (cursor?.deviceId.startsWith(`${me}.`)) await transfer(cursor).catch(endIfUnknown);
      } while (await takeNext());
    } catch (error) {
      const err = error instanceof Error ? error.message.slice(0, 120) : typeof error;
      log.warn('backfill', 'transfer interrupted', err);
      report('backfill_interrupted', { cursor: itemNumber, err });
    }
    for (const stop of stops) stop();
    progress.set(null);
  }

  /** One transfer at a time; the others wait. A transfer that fails goes on at the next start. */
  let running: Promise<void> = Promise.resolve();
  function run() {
    running = running.then(sendAll);
    return running;
  }

  return {
    reads: {
      get backfillSend() {
        return progress.get();
      },
    },
    resume: run,

    async start(deviceId: string) {
      await changeQueue((waiting) => [
        ...waiting.filter((cursor) => cursor.deviceId !== deviceId),
        { deviceId, snapshot: now(), cursor: 0 },
      ]);
      await run();
    },
  };
}

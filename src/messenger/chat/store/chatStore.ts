import { ignoreFailure } from '#/base/inBackground';
import type { ValueName } from '#/platform/kept';
import type { CallPlace } from '../../calls/groupCallEngine';
import { type GroupKeySnapshot, GroupKeyStore } from '../../core/crypto/groupKeyStore';
import type { RecordStore } from '../../core/recordStore';
import type {
  BlockRecord,
  ChatMessage,
  GroupRecord,
  GroupUpdate,
  PeerEntry,
  PersonRecord,
  SafetyRecord,
  ShoutCardEntry,
  ThreadSubject,
  ToldGroupChange,
} from '../records';
import { type Backing, Collection } from './collection';
import { MediaFiles } from './mediaFiles';
import { convertSafetyRecords, type Progress, splitWholeRecords } from './olderRecords';
import { ProcessedFrames } from './processedFrames';
import { RecordWriter } from './recordWriter';
import { Threads } from './threads';
import { WaitingEnvelopes } from './waitingEnvelopes';
import { createChanges } from './watch';
import { createWiping } from './wiping';

export type ChatStore = Awaited<ReturnType<typeof openChatStore>>;

/**
 * The stored chats of one account. Fails while the phone does not give out the key of its records, or has another one.
 * `onProgress` is told how far an older install's messages have been taken over, and nothing where there are none.
 */
export async function openChatStore(
  store: RecordStore,
  account: string,
  now: () => number,
  onProgress: Progress = () => {},
) {
  const records = store.of(account);
  await records.checkKey();
  const wiping = createWiping(records, account);
  const writer = new RecordWriter();
  const changes = createChanges();
  const backing: Backing = { records, writer, changes };
  const files = new MediaFiles(records, writer);
  const collection = <Value>(name: string) => new Collection<Value>(name, backing);

  const collections = {
    /** Disappearing time of a conversation's messages, in seconds. */
    timers: collection<number>('timers'),
    peers: collection<PeerEntry>('peers'),
    lastRead: collection<number>('lastRead'),
    safety: collection<SafetyRecord>('safety'),
    /** Peers whose thread is a conversation. All other threads are message requests. */
    accepted: collection<true>('accepted'),
    blocked: collection<BlockRecord>('blocked'),
    /** Peers whose unblocking the back end has not confirmed. */
    unblocked: collection<true>('unblocked'),
    shoutCards: collection<ShoutCardEntry>('shoutCards'),
    shoutRefByPeer: collection<string>('shoutRefByPeer'),
    subjects: collection<ThreadSubject>('subjects'),
    promotedShouts: collection<true>('promotedShouts'),
    people: collection<PersonRecord>('people'),
    groups: collection<GroupRecord>('groups'),
    groupNames: collection<string>('groupNames'),
    groupRead: collection<number>('groupRead'),
    groupInvites: collection<GroupUpdate>('groupInvites'),
    /** By group: invitations up to this epoch are ignored. */
    groupsEnded: collection<number>('groupsEnded'),
    groupTimers: collection<number>('groupTimers'),
    toldGroupChanges: collection<ToldGroupChange>('toldGroupChanges'),
    /** By member: the call that she is in. */
    groupCalls: collection<CallPlace>('groupCalls'),
    archived: collection<true>('archived'),
    muted: collection<true>('muted'),
  };
  const messages = new Threads('messages', backing, files);
  const byGroup = new Threads('byGroup', backing, files);
  const processed = new ProcessedFrames(backing);
  const waiting = new WaitingEnvelopes(records, writer);
  const groupKeys = new GroupKeyStore();

  const setting = async (name: ValueName) => (await records.loadPlain<boolean>(name).catch(() => null)) ?? undefined;
  const keepSetting = (name: ValueName, value: boolean) => {
    records.savePlain(name, value).catch(ignoreFailure);
  };

  const markersPurged = await setting('markersPurgedV1');
  const isKept = (row: ChatMessage) => row.expiresAt === undefined || row.expiresAt > now();
  const isKeptMessage = (row: ChatMessage) => isKept(row) && (markersPurged || row.system !== 'undecryptable');
  await splitWholeRecords(['messages', 'byGroup'], { records, writer, files }, onProgress);
  // Nothing is written or removed until everything has been read: an attempt that fails is repeated.
  const [snapshot, groupsEnabled, callForceRelay] = await Promise.all([
    records.loadSecure<GroupKeySnapshot>('groupKeys'),
    setting('groupsEnabled'),
    setting('callForceRelay'),
    messages.load(),
    byGroup.load(),
    processed.load(),
    waiting.load(),
    ...Object.values(collections).map((one) => one.load()),
  ]);
  groupKeys.load(snapshot);
  messages.removeRows((row) => !isKeptMessage(row));
  byGroup.removeRows((row) => !isKept(row));
  waiting.removeOld(now());
  convertSafetyRecords(collections.safety, messages, now());
  if (!markersPurged) keepSetting('markersPurgedV1', true);
  if (!(await setting('secPurgedV2'))) store.purgeLegacySecure().finally(() => keepSetting('secPurgedV2', true));
  const used = [messages, byGroup].flatMap((threads) =>
    threads.ids().flatMap((id) => threads.rows(id).flatMap(({ media }) => media?.file ?? [])),
  );
  // Runs before new files are added, which would be missing from the list.
  await files.removeAllBut(new Set(used)).catch(ignoreFailure);

  const settings = {
    /** Whether groups can be made and joined. */
    groupsEnabled: changes.cell(groupsEnabled !== false),
    callForceRelay: changes.cell(callForceRelay === true),
  };
  const keepGroupKeys = () =>
    writer.add('groupKeys', 'record', () => records.saveSecure('groupKeys', groupKeys.snapshot()));

  return {
    ...collections,
    ...settings,
    messages,
    byGroup,
    files,
    processed,
    waiting,
    records,
    changes,
    groupKeys,

    /** Resolves when the keys are stored or the write has failed. */
    async keepGroupKeys() {
      keepGroupKeys();
      await writer.stored().catch(ignoreFailure);
    },

    setSetting(name: keyof typeof settings, on: boolean) {
      settings[name].set(on);
      keepSetting(name, on);
    },

    /** Read each time, since the settings screens write it directly. False when it cannot be read. */
    isOn: (name: 'readReceipts' | 'typingIndicator') =>
      records.loadPlain<boolean>(name).then(
        (value) => value !== false,
        () => false,
      ),

    /** Done once everything that has changed until now is on the phone. Fails when some of it could not be written. */
    stored: () => writer.stored(),

    wiping,

    /** Empties all collections and files, and turns groups off. */
    async wipe() {
      for (const held of [...Object.values(collections), messages, byGroup, processed, waiting, groupKeys])
        held.clear();
      keepGroupKeys();
      for (const setting of Object.values(settings)) setting.set(false);
      await wiping.resetSettings();
      await files.removeAllBut(new Set());
      await writer.stored();
    },

    /** Writes pending changes, then refuses further writes. */
    async close() {
      processed.close();
      await writer.stored().catch(ignoreFailure);
      records.close();
    },
  };
}

import { ignoreFailure } from '#/base/inBackground';
import { log } from '#/base/log';
import type { GroupKeyStore } from './crypto/groupKeyStore';
import type { RekeyPlan } from './crypto/groupRules';
import type { DeviceFindings } from './crypto/manager/deviceFindings';
import { errorText } from './crypto/manager/diagnostics';
import { type DeviceListChecks, gateSelfSync } from './deviceListWait';
import { type GroupRecord, groupMessageEnvelope, type SenderKeyDistribution, senderKeyEnvelope } from './envelope';
import type { Sent } from './envelopeSender';
import { encodeGroupBody } from './groupBody';
import type { ChatMedia } from './media';
import { randomDigits, type Status } from './messages';
import { waitInFront } from './pace';
import type { RelaySendOptions } from './relay';

const DEFAULT_FANOUT_WINDOW_MS = 4000;

/** A text or a file for a group, as its row shows it. */
export interface GroupMessage {
  groupId: string;
  /** The id of its row. */
  id: string;
  /** Empty for a file. */
  text: string;
  media?: ChatMedia;
  oneTime?: boolean;
  forwarded?: boolean;
}

/** An encrypted text, with all that is needed to send it again unchanged. */
interface SentGroupText {
  id: string;
  /** Seconds until it disappears. */
  timer: number;
  envelope: string;
  /** What opens the text, and those after it. */
  key: SenderKeyDistribution;
  recipients: string[];
}

/** What happens to the rows of a group's thread. */
export interface GroupRows {
  /** Shows a message that waits to be sent, unless it is shown already. */
  hold(message: GroupMessage): void;
  clearHold(message: GroupMessage): void;
  markUnsent(message: GroupMessage): void;
  /** The row gets the id under which the text is known to everybody, and keeps its place. Done when it is stored. */
  replaceHeldText(message: GroupMessage, sent: SentGroupText): Promise<void>;
  appendOwnMedia(message: GroupMessage, timer: number): void;
  setStatus(groupId: string, id: string, status: Status): void;
}

interface FileDelivery {
  timer: number;
  /** Whether the account's other devices get a copy. */
  ownCopy: boolean;
  findings?: DeviceFindings;
  /** The file leaves when this has settled. */
  after?: Promise<unknown>;
}

export interface SendOrchestratorDeps {
  /** The user id of the account. */
  me(): string;
  /** Closing the chats ends what is under way, which is no failure. */
  isClosed(): boolean;
  manager(): (DeviceListChecks & { reportRateLimited(name: string, scope: 'self' | 'peer'): void }) | undefined;
  groupKeys(): GroupKeyStore;
  /** Never fails. */
  persistGroupKeys(): Promise<void>;
  /** The envelope leaves when `after` has settled, or with the next start if the app ends before. */
  fanoutSend(
    to: string,
    envelope: string,
    options: RelaySendOptions & { after: Promise<unknown> },
    ownCopy?: string,
    findings?: DeviceFindings,
  ): Promise<Sent>;
  /** For a recipient who could not be reached now: the envelope, or the file of this id, follows when it can. */
  sendLater(to: string, envelope: string | undefined, options: RelaySendOptions, ownCopy?: string): void;
  /** Sends a file to one member, and gives whether a device of theirs was reached. */
  dispatchMedia(to: string, message: GroupMessage, delivery: FileDelivery): Promise<boolean>;
  group(groupId: string): GroupRecord | undefined;
  groupTimer(groupId: string): number;
  diag(name: string, detail: Record<string, unknown>): void;
  newId(): string;
  fanoutDelays: typeof fanoutDelays;
  ui: GroupRows;
}

interface FanOut {
  envelope: string;
  stage?: string;
  notify?: boolean;
  id?: string;
  groupId?: string;
  /** The copy for the account's other devices, sent once with the first recipient's frame. */
  ownCopy?: string;
  findings?: DeviceFindings;
  /** Leaves after all that was sent to others before. */
  isLast?: boolean;
}

/** Random delays between recipients, so that the relay cannot recognise a group by the timing. */
export const fanoutDelays = (count: number, window = DEFAULT_FANOUT_WINDOW_MS, random = Math.random): number[] =>
  Array.from({ length: count }, () => Math.floor(random() * Math.max(0, window)));

/**
 * One member whose devices cannot be read, perhaps because the account is gone, holds up nobody else: what could not
 * reach her follows when it can. The others are all awaited, since new devices among them need the key first.
 */
async function ensureOneReadable(manager: DeviceListChecks, peers: string[], findings: DeviceFindings) {
  const results = await Promise.allSettled(peers.map((peer) => manager.ensurePeersHeld([peer], findings)));
  const failures = results.flatMap((result) => (result.status === 'rejected' ? [result.reason] : []));
  if (failures.length === peers.length) throw failures[0];
}

export type SendOrchestrator = ReturnType<typeof createSendOrchestrator>;

/** Sends texts, media and keys to everybody in a group, with the rows of its thread. */
export function createSendOrchestrator(deps: SendOrchestratorDeps) {
  const { ui } = deps;
  /** Key distributions under way, by group. A text waits for them while a member lacks the key. */
  const distributing = new Map<string, Promise<void>>();
  /** Settles when the last text of each group is encrypted. */
  const lastText = new Map<string, Promise<unknown>>();
  /**
   * Settles when the last envelope for each member is on its way, or it is known what becomes of it. The next one waits
   * for that, since their delays are random.
   */
  const lastSend = new Map<string, Promise<unknown>>();

  const othersIn = (group?: GroupRecord) => group?.members.filter((member) => member !== deps.me()) ?? [];

  /** Gives undefined when the device lists stayed unreadable. */
  async function waitForDeviceLists(peers: string[]): Promise<DeviceFindings | undefined> {
    let findings: DeviceFindings = {};
    const isOpen = await gateSelfSync({
      manager: deps.manager,
      async check(manager) {
        findings = {};
        await manager.ensureSelfSync();
        if (peers.length > 0) await ensureOneReadable(manager, peers, findings);
      },
    });
    return isOpen ? findings : undefined;
  }

  /**
   * Sends to each recipient once. Those who could not be reached get the envelope as soon as they can be; if nobody was,
   * only where `insists` says so. The result says who was reached, and who of them with every device.
   */
  async function sendToAll(recipients: string[], about: FanOut, insists = false) {
    const { envelope, stage = 'group', ownCopy, findings, isLast } = about;
    const delays = deps.fanoutDelays(recipients.length);
    async function send(recipient: string, index: number): Promise<Sent> {
      const before = isLast ? Promise.all(lastSend.values()) : lastSend.get(recipient);
      const after = waitInFront(delays[index] ?? 0).then(() => before);
      try {
        const copy = index === 0 ? ownCopy : undefined;
        return await deps.fanoutSend(recipient, envelope, { ...relayOptions(about), after }, copy, findings);
      } catch (error) {
        const err = errorText(error);
        if (!deps.isClosed()) {
          log.warn('group', 'fan-out send failed', err);
          deps.diag('group_send_failed', { stage, err });
        }
        return { reached: false, complete: false };
      }
    }
    const sending = recipients.map(send);
    const settled = Promise.all(sending).then((sent) => {
      const reached = recipients.filter((_, index) => sent[index]?.reached);
      const complete = recipients.filter((_, index) => sent[index]?.complete);
      if (reached.length > 0 || insists) sendRest(recipients, reached, about);
      return { reached, complete };
    });
    const decided = async (sent?: Promise<Sent>) => (await sent)?.reached || settled;
    for (const [index, recipient] of recipients.entries()) lastSend.set(recipient, decided(sending[index]));
    return settled;
  }

  const relayOptions = ({ id, notify, groupId }: FanOut): RelaySendOptions => ({
    ...(id && { id }),
    ...(notify && { notify }),
    ...(groupId && { gid: groupId }),
  });

  function sendRest(recipients: string[], reached: string[], about: FanOut) {
    for (const [index, recipient] of recipients.entries()) {
      if (reached.includes(recipient)) continue;
      deps.sendLater(recipient, about.envelope, relayOptions(about), index === 0 ? about.ownCopy : undefined);
    }
  }

  /** Gives the recipients who were reached. The others get the envelope as soon as they can be. */
  async function fanOut(recipients: string[], about: FanOut) {
    return deps.manager() ? (await sendToAll(recipients, about, true)).reached : [];
  }

  async function distribute(groupId: string, { rotate, distributeTo }: RekeyPlan) {
    const keys = deps.groupKeys();
    const distribution = rotate ? keys.rotate(groupId) : keys.distribution(groupId);
    await deps.persistGroupKeys();
    if (distributeTo.length === 0) return;

    const envelope = senderKeyEnvelope(groupId, deps.me(), distribution);
    const findings = await waitForDeviceLists([]);
    if (!findings) deps.manager()?.reportRateLimited('skdm_self_sync_skipped', 'self');
    const about = { envelope, stage: 'group_skdm', ownCopy: findings && envelope, findings };
    const others = othersIn(deps.group(groupId));
    const isInUse = !rotate && keys.withoutKey(groupId, others).length < others.length;
    const { reached, complete } = await sendToAll(distributeTo, about, isInUse);
    if (reached.length === 0 && !isInUse) throw new Error('skdm: no member frame reached the transport');
    // The key follows to those who were not reached. Where a device was left out, the next text brings the key again.
    const served = distributeTo.filter((member) => complete.includes(member) || !reached.includes(member));
    keys.noteHanded(groupId, distribution.keyId, served);
    await deps.persistGroupKeys();
  }

  /** Fails when the key reached none of the members that the plan names. */
  function runRekeyPlan(groupId: string, plan: RekeyPlan): Promise<void> {
    const run = distribute(groupId, plan);
    const settled = Promise.allSettled([run]).then(() => {
      if (distributing.get(groupId) === settled) distributing.delete(groupId);
    });
    distributing.set(groupId, settled);
    return run;
  }

  /**
   * Hands the group's key to every member who was never given it. Members and key may change meanwhile, so both are
   * looked at anew after each round. Resolves with the members to write to, and with none if no member holds the key.
   */
  async function readersOf(groupId: string): Promise<string[]> {
    const keys = deps.groupKeys();
    const asked = new Set<string>();
    const held = new Set<string>();
    for (;;) {
      const recipients = othersIn(deps.group(groupId));
      const missing = keys.withoutKey(groupId, recipients);
      if (missing.length === 0) return recipients;
      const underWay = distributing.get(groupId);
      if (underWay) {
        await underWay;
        continue;
      }
      const { keyId } = keys.distribution(groupId);
      const round = missing.filter((member) => !asked.has(`${keyId} ${member}`));
      if (round.length === 0) return missing.length < recipients.length || held.has(keyId) ? recipients : [];
      for (const member of round) asked.add(`${keyId} ${member}`);
      await runRekeyPlan(groupId, { rotate: false, distributeTo: round }).then(() => held.add(keyId), ignoreFailure);
    }
  }

  /** Encrypts a text, whose row then gets its id. Gives nothing when no member holds the key. */
  async function encryptText(message: GroupMessage): Promise<SentGroupText | undefined> {
    const { groupId, text, forwarded } = message;
    const recipients = await readersOf(groupId);
    if (recipients.length === 0) return undefined;

    const timer = deps.groupTimer(groupId);
    const key = deps.groupKeys().distribution(groupId);
    const ciphertext = deps.groupKeys().encrypt(groupId, deps.me(), encodeGroupBody(text, timer, forwarded));
    // Stored before the row gets its number: after a crash, the next text would otherwise get the same one.
    await deps.persistGroupKeys();
    const { g, from, kid, n } = ciphertext;
    const sent = { id: `${g}:${from}:${kid}:${n}`, timer, envelope: groupMessageEnvelope(ciphertext), key, recipients };
    await ui.replaceHeldText(message, sent);
    return sent;
  }

  /** Without an encrypted text, the row says that it was not sent. */
  async function sendText(message: GroupMessage, findings?: DeviceFindings, encrypted?: SentGroupText) {
    const { groupId } = message;
    if (!encrypted) return deps.group(groupId) ? ui.markUnsent(message) : ui.clearHold(message);
    const { id, envelope, recipients } = encrypted;
    const about = { envelope, stage: 'group_msg', notify: true, id, groupId, ownCopy: envelope, findings };
    const { reached } = await sendToAll(recipients, about);
    ui.setStatus(groupId, id, reached.length > 0 ? 'sent' : 'failed');
  }

  const doSendGroup = async (message: GroupMessage, findings?: DeviceFindings) =>
    sendText(message, findings, await encryptText(message));

  async function sendMediaRow(message: GroupMessage, timer: number, findings?: DeviceFindings) {
    const { groupId, id } = message;
    const recipients = othersIn(deps.group(groupId));
    const delays = deps.fanoutDelays(recipients.length);
    const results = await Promise.allSettled(
      recipients.map(async (recipient, index) => {
        const isFirst = index === 0;
        const after = isFirst ? undefined : waitInFront(delays[index] ?? 0);
        return deps.dispatchMedia(recipient, message, { timer, ownCopy: isFirst, findings, after });
      }),
    );
    const missed = recipients.filter((_, index) => {
      const result = results[index];
      return result?.status !== 'fulfilled' || !result.value;
    });
    const anybody = missed.length < recipients.length;
    if (anybody) for (const recipient of missed) deps.sendLater(recipient, undefined, { id, gid: groupId });
    ui.setStatus(groupId, id, anybody ? 'sent' : 'failed');
  }

  return {
    fanOut,
    runRekeyPlan,
    doSendGroup,

    async sendGroup(text: Omit<GroupMessage, 'id' | 'media'>) {
      const group = deps.group(text.groupId);
      if (!group) return;
      const message = { ...text, id: `${text.groupId}:held:${deps.newId()}` };
      ui.hold(message);
      // Whichever text finds its device lists first: they are encrypted in the order in which they were written.
      const lists = waitForDeviceLists(othersIn(group));
      const turn = Promise.all([lists, lastText.get(text.groupId)]);
      const encrypting = turn.then(([findings]) => findings && encryptText(message));
      lastText.set(text.groupId, encrypting.catch(ignoreFailure));
      await sendText(message, await lists, await encrypting);
    },

    async sendGroupMedia(file: Omit<GroupMessage, 'id' | 'text'> & { media: ChatMedia }) {
      const group = deps.group(file.groupId);
      if (!group) return;
      const message = { ...file, text: '', id: `gx:${deps.me()}:${Date.now().toString(36)}:${randomDigits(6)}` };
      ui.hold(message);
      const findings = await waitForDeviceLists(othersIn(group));
      if (!findings) return ui.markUnsent(message);
      if (!deps.group(file.groupId)) return;
      const timer = deps.groupTimer(file.groupId);
      ui.appendOwnMedia(message, timer);
      await sendMediaRow(message, timer, findings);
    },

    /** A text is encrypted anew, a file keeps its id. */
    async retryGroup(message: GroupMessage) {
      const { groupId, id } = message;
      ui.setStatus(groupId, id, 'sending');
      const findings = await waitForDeviceLists(othersIn(deps.group(groupId)));
      if (!findings) return ui.setStatus(groupId, id, 'failed');
      if (!deps.group(groupId)) return;
      if (message.media) await sendMediaRow(message, deps.groupTimer(groupId), findings);
      else await doSendGroup(message, findings);
    },
  };
}

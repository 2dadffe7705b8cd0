import type { GroupCiphertext, ReceivingChain, SenderKeyDistribution } from '../envelope';
import { isKeyText } from './derive';
import { MAX_SKIP } from './receivingKeys';
import {
  acceptDistribution,
  distributionFor,
  newSenderKey,
  reachBack,
  type SenderKey,
  senderDecrypt,
  senderEncrypt,
} from './senderKeys';

/** Group id to own key, and group id to member to key id to chain. */
export interface GroupKeySnapshot {
  own: Record<string, SenderKey>;
  recv: Record<string, Record<string, Record<string, ReceivingChain>>>;
}

/** The most keys of one member, in all groups. Strangers hand over keys, too: a key may come before its invitation. */
const MOST_KEYS = 300;
const LONGEST_KEY_ID_CHARS = 200;

const isSound = (chain: ReceivingChain | undefined) =>
  typeof chain?.keyId === 'string' &&
  chain.keyId.length <= LONGEST_KEY_ID_CHARS &&
  isKeyText(chain.chainKey) &&
  isKeyText(chain.signPub) &&
  Number.isSafeInteger(chain.recvN);

/** So much was missed that the chain cannot be followed any more: a new copy of the key begins later. */
const isOutOfReach = ({ recvN }: ReceivingChain, n: number) => n - recvN > MAX_SKIP;

/** Every group key of one account. Its owner loads it, and stores its snapshot after each change. */
export class GroupKeyStore {
  // Group, member and key ids come from outside, so they are keys of maps.
  private own = new Map<string, SenderKey>();
  private recv = new Map<string, Map<string, Map<string, ReceivingChain>>>();

  snapshot(): GroupKeySnapshot {
    return {
      own: Object.fromEntries(this.own),
      recv: mapValues(this.recv, (members) => mapValues(members, Object.fromEntries)),
    };
  }

  load(snapshot: GroupKeySnapshot | null) {
    this.own = new Map(Object.entries(snapshot?.own ?? {}));
    this.recv = new Map(
      Object.entries(snapshot?.recv ?? {}).map(([group, members]) => [
        group,
        new Map(Object.entries(members).map(([member, chains]) => [member, new Map(Object.entries(chains))])),
      ]),
    );
  }

  ensureOwn(group: string): SenderKey {
    const held = this.own.get(group);
    if (held) return held;
    const key = newSenderKey();
    this.own.set(group, key);
    return key;
  }

  hasOwn(group: string): boolean {
    return this.own.has(group);
  }

  /** Chains that came with the history of this account; one that is further on already stays. */
  acceptCarried(group: string, member: string, chains: unknown) {
    if (typeof chains !== 'object' || chains === null) return;
    const held = this.chainsOf(group, member);
    for (const [id, chain] of Object.entries(chains as Record<string, ReceivingChain>)) {
      if (!isSound(chain) || (held.get(id)?.recvN ?? -1) >= chain.recvN) continue;
      const { keyId, chainKey, recvN, signPub, skipped } = chain;
      held.set(id, { keyId, chainKey, recvN, signPub, skipped: { ...skipped } });
    }
  }

  rotate(group: string): SenderKeyDistribution {
    this.own.delete(group);
    return this.distribution(group);
  }

  distribution(group: string): SenderKeyDistribution {
    return distributionFor(this.ensureOwn(group));
  }

  /** The members who have not been given the current key. */
  withoutKey(group: string, members: string[]): string[] {
    const key = this.own.get(group);
    if (!key) return members;
    return key.handed ? members.filter((member) => !key.handed?.includes(member)) : [];
  }

  /** Ignored for a replaced key, and for keys of older records, which count as given to everybody. */
  noteHanded(group: string, keyId: string, members: string[]) {
    const key = this.own.get(group);
    if (key?.keyId === keyId && key.handed) key.handed = [...new Set([...key.handed, ...members])];
  }

  /** The member has a new phone, without any key. */
  noteLost(group: string, member: string) {
    const key = this.own.get(group);
    if (key?.handed) key.handed = key.handed.filter((other) => other !== member);
  }

  encrypt(group: string, from: string, text: string): GroupCiphertext {
    return senderEncrypt(this.ensureOwn(group), group, from, text);
  }

  /** A key may come more than once; a chain that is further on already stays. */
  accept(group: string, from: string, distribution: SenderKeyDistribution) {
    const chain = acceptDistribution(distribution);
    if (!isSound(chain)) return;
    const chains = this.chainsOf(group, from);
    const held = chains.get(chain.keyId);
    if (held && !isOutOfReach(held, chain.recvN)) return reachBack(held, chain);
    if (held && held.signPub !== chain.signPub) return;
    chains.set(chain.keyId, chain);
    this.makeRoom(from, chain);
  }

  /** Keeps the newest key, whichever group it is for. */
  private makeRoom(member: string, newest: ReceivingChain) {
    const held = [...this.recv].flatMap(([group, members]) =>
      [...(members.get(member) ?? [])].flatMap(([id, chain]) => (chain === newest ? [] : { group, id })),
    );
    for (const { group, id } of held.slice(0, Math.max(0, held.length + 1 - MOST_KEYS))) {
      const chains = this.chainsOf(group, member);
      chains.delete(id);
      if (chains.size === 0) this.dropMember(member, (one) => one === group);
    }
  }

  /** Forgets a member's keys of the groups that `isMeant` names. */
  dropMember(member: string, isMeant: (group: string) => boolean) {
    for (const [group, members] of this.recv) {
      if (!isMeant(group) || !members.delete(member)) continue;
      if (members.size === 0) this.recv.delete(group);
    }
  }

  /** A key that was handed over for later messages may still be followed by a copy that opens this one. */
  canDecrypt(message: GroupCiphertext): boolean {
    const chain = this.chainFor(message);
    return chain !== undefined && message.n >= (chain.start ?? 0) && !isOutOfReach(chain, message.n);
  }

  /** Whether the message was opened and filed before: then it is a repeat. */
  wasOpened(message: GroupCiphertext): boolean {
    const chain = this.chainFor(message);
    const { n } = message;
    return chain !== undefined && n < chain.recvN && n >= (chain.start ?? 0) && !chain.skipped[n];
  }

  /** With `keepKey` the message can be opened again until `filed` is called for it. */
  decrypt(message: GroupCiphertext, keepKey = false): string {
    const chain = this.chainFor(message);
    if (!chain) throw new Error('[group] no sender key for this message');
    return senderDecrypt(chain, message, keepKey);
  }

  /** Says that the text of a message is stored, so that its key can go. */
  filed(message: GroupCiphertext) {
    delete this.chainFor(message)?.skipped[message.n];
  }

  dropOwn(group: string) {
    this.own.delete(group);
  }

  drop(group: string) {
    this.dropOwn(group);
    this.recv.delete(group);
  }

  clear() {
    this.load(null);
  }

  private chainFor({ g, from, kid }: GroupCiphertext) {
    return this.recv.get(g)?.get(from)?.get(kid);
  }

  private chainsOf(group: string, member: string) {
    const members = getOrMake(this.recv, group, () => new Map<string, Map<string, ReceivingChain>>());
    return getOrMake(members, member, () => new Map<string, ReceivingChain>());
  }
}

function getOrMake<Value>(map: Map<string, Value>, key: string, make: () => Value): Value {
  const held = map.get(key);
  if (held !== undefined) return held;
  const made = make();
  map.set(key, made);
  return made;
}

const mapValues = <Value, Mapped>(map: Map<string, Value>, change: (value: Value) => Mapped): Record<string, Mapped> =>
  Object.fromEntries([...map].map(([key, value]) => [key, change(value)]));

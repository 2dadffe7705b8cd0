import { begun, type DeliveryEvent, type DeliveryState, isToRepeat, reduceDelivery } from './deliveryState';
import { KeptList } from './keptList';
import type { AccountRecords } from './recordStore';
import type { RelaySendOptions } from './relay';

const MOST_DELIVERIES = 1000;

/** A text or file of a thread, on its way to one receiver. */
export interface OwnMessage {
  to: string;
  id: string;
  groupId?: string;
}

/** What has left, or still has to, without a sign that the relay has it. */
export interface Delivery {
  to: string;
  /** Missing for a file. */
  envelope?: string;
  ownCopy?: string;
  options: RelaySendOptions;
  /** It goes to several devices, so that the receipt of one says nothing of the others. */
  isForSeveral?: true;
  /** Devices of the receiver that have said that they have it. */
  served?: string[];
}

export const ownMessage = ({ to, options: { id = '', gid } }: Delivery): OwnMessage => ({
  to,
  id,
  ...(gid && { groupId: gid }),
});

interface DeliveriesOptions {
  records: AccountRecords;
  userId: string;
  /** A message that may not have arrived will not be repeated, because too many newer ones wait. */
  onGivenUp(message: OwnMessage): void;
}

export type Deliveries = ReturnType<typeof createDeliveries>;

/** All that the relay may not have, oldest first, each with a number of its own. It outlives the app. */
export function createDeliveries({ records, userId, onGivenUp }: DeliveriesOptions) {
  const items = new KeptList<Delivery>(records, `relay.unconfirmed.${userId}/`);
  const states = new Map<number, DeliveryState>();

  function remove(ref: number) {
    states.delete(ref);
    items.delete(ref);
  }

  /** The one place where a state changes. */
  function apply(ref: number, event: DeliveryEvent) {
    const item = items.get(ref);
    if (!item) return;
    const state = reduceDelivery(states.get(ref) ?? begun, event);
    if (state.phase === 'arrived') return remove(ref);
    states.set(ref, state);
  }

  /** Adds facts to an item and stores it, if there is anything new. */
  function change(ref: number, facts: Pick<Delivery, 'isForSeveral' | 'served'>) {
    const item = items.get(ref);
    const isNew = ([name, value]: [string, unknown]) => item?.[name as keyof Delivery] !== value;
    if (!item || !Object.entries(facts).some(isNew)) return;
    Object.assign(item, facts);
    items.store(ref);
  }

  function giveUpOldest() {
    if (!items.first) return;
    const [ref, item] = items.first;
    remove(ref);
    if (item.options.id !== undefined) onGivenUp(ownMessage(item));
  }

  /** A message that is sent again takes the place of its earlier self. */
  function add(item: Delivery): number {
    const { to, options } = item;
    const isSame = (held: Delivery) => held.to === to && held.options.id === options.id;
    const [before, held] = (options.id !== undefined && items.entries().find(([, one]) => isSame(one))) || [];
    if (before !== undefined) remove(before);
    const ref = items.add({ ...item, ownCopy: item.ownCopy ?? held?.ownCopy });
    if (items.size > MOST_DELIVERIES) giveUpOldest();
    return ref;
  }

  const statesNow = () => [...states.values()];
  const stateOf = (ref: number) => states.get(ref) ?? begun;

  return {
    add,
    apply,
    change,
    remove,
    get: (ref: number) => items.get(ref),
    stored: (ref: number) => items.stored(ref),
    entries: () => items.entries(),

    /** All parts of a file for one receiver are one item. */
    addFile(to: string, options: RelaySendOptions): number {
      const isSame = (item: Delivery) => !item.envelope && item.to === to && item.options.id === options.id;
      const held = items.entries().find(([, item]) => isSame(item));
      return held?.[0] ?? add({ to, options: { id: options.id, gid: options.gid } });
    },

    applyToAll(event: DeliveryEvent) {
      for (const ref of [...states.keys()]) apply(ref, event);
    },

    stateOf,

    /** The envelopes for somebody that may not have arrived with an earlier connection. */
    inDoubt: (user: string) =>
      items
        .entries()
        .flatMap(([ref, { to, envelope }]) =>
          to === user && envelope !== undefined && isToRepeat(stateOf(ref)) ? ref : [],
        ),

    /** The numbers of all that belongs to these messages. */
    refsOf: (ids: ReadonlySet<string>) =>
      items.entries().flatMap(([ref, { options }]) => (options.id !== undefined && ids.has(options.id) ? ref : [])),

    /** When each message that is under way left, as far as that is known. */
    underWay: () => statesNow().flatMap(({ phase, left }) => (phase === 'underWay' && left ? left.until : [])),

    toRepeat: () => items.entries().filter(([ref]) => isToRepeat(stateOf(ref))),

    async load() {
      await items.load();
      for (const [ref] of items.entries()) if (!states.has(ref)) states.set(ref, { phase: 'lost' });
    },

    async clear() {
      states.clear();
      await items.clear();
    },
  };
}

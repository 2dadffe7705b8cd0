import type { Deliveries, Delivery } from './deliveries';
import { receiptEnvelope } from './envelope';
import { parseEnvelope } from './envelopeParser';

/** What receipts mean for the messages that may have to be sent again, and for the receipts among those. */
export function createReceipts(deliveries: Deliveries) {
  const { add, apply, change, remove, entries } = deliveries;

  function readReceipt({ envelope, options }: Delivery) {
    const receipt = options.id === undefined && envelope ? parseEnvelope(envelope) : undefined;
    return receipt?.k === 'r' ? receipt : undefined;
  }

  return {
    isReceipt(ref: number) {
      const item = deliveries.get(ref);
      return item !== undefined && readReceipt(item) !== undefined;
    },

    /**
     * A receipt counts for the device that sent it, and without one for all. The relay may still miss what went to the
     * others.
     */
    note(peer: string, ids: string[], device?: string) {
      const arrived = new Set<string | undefined>(ids);
      for (const [ref, { to, options, isForSeveral, served = [] }] of entries()) {
        if (to !== peer || !arrived.has(options.id)) continue;
        if (!device || !isForSeveral) remove(ref);
        else if (!served.includes(device)) change(ref, { served: [...served, device] });
      }
    },

    /** What several lost receipts tell one person goes in a single one. */
    joinLost() {
      const joined = new Map<string, { to: string; kind: 'd' | 'r'; refs: number[]; ids: string[] }>();
      for (const [ref, item] of deliveries.toRepeat()) {
        const receipt = readReceipt(item);
        if (!receipt) continue;
        const { to } = item;
        const { kind, ids } = receipt;
        const held = joined.get(`${kind} ${to}`) ?? { to, kind, refs: [], ids: [] };
        joined.set(`${kind} ${to}`, { ...held, refs: [...held.refs, ref], ids: [...held.ids, ...ids] });
      }
      for (const { to, kind, refs, ids } of joined.values()) {
        if (refs.length < 2) continue;
        apply(add({ to, envelope: receiptEnvelope(kind, ids), options: {} }), { t: 'failed' });
        for (const one of refs) remove(one);
      }
    },
  };
}

import { acctContactEnvelope } from '../core/envelope';
import type { LinkActions } from './chat';
import { type EngineContext, sendQuietly } from './engineContext';
import { toContactSync } from './history/historySending';
import type { PersonRecord } from './records';

/** Linking the account's other devices, and sending saved contacts to them. */
export function createOwnDevices(context: EngineContext, startBackfill: (device: string) => void) {
  const { manager } = context;

  const linking: LinkActions = {
    pendingLinks: () => manager().pendingLinks(),
    approveLink: (device, code, key) => manager().approveLink(device, code, key),
    rejectLink: (device) => manager().rejectLink(device),
    linkedDevices: () => manager().linkedDevices(),
    removeLinkedDevice: (device) => manager().removeLinkedDevice(device),
    myLinkCode: () => manager().myLinkCode(),
    linkStatus: () => manager().linkStatus(),
    startBackfill,
    /** Does nothing on the account's first device, and this phone always is that. */
    retryLink() {},
  };

  return {
    actions: { linking },
    syncContact: (person: PersonRecord) =>
      sendQuietly(context.send(context.me, acctContactEnvelope(toContactSync(person))), 'contact'),
  };
}

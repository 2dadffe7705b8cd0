import { wait } from '#/base/wait';
import type { AccountRecords } from '../../recordStore';
import type { Rest } from '../../rest';
import type { DeviceFindings } from './deviceFindings';
import type { OnDiagnostic } from './diagnostics';

export interface Clock {
  now(): number;
  wait(ms: number): Promise<void>;
}

export const systemClock: Clock = {
  now: () => Date.now(),
  wait,
};

/** The services that the encryption manager uses. Tests can replace each. */
export interface CryptoServices {
  /** The manager's own handle; it closes with the manager. */
  records: AccountRecords;
  rest: CryptoRest;
  /** Whether the relay has signed this device out, so that nothing can be sent. */
  isRevoked?(): boolean;
  clock?: Clock;
  onDiagnostic?: OnDiagnostic;
  /**
   * A peer's trusted key moved, or a device spoke that the peer's first device does not vouch for. The findings are
   * those that the caller gave to the operation.
   */
  onIdentityChanged?: (peer: string, findings?: DeviceFindings) => void;
  /** A session with the peer was replaced: what it had not read by then should be sent again. */
  onSessionReestablished?: (peer: string) => void;
}

export type CryptoRest = Pick<
  Rest,
  | 'publishKeys'
  | 'fetchKeys'
  | 'publishDeviceKeys'
  | 'removeDeviceKey'
  | 'listDeviceBundles'
  | 'claimDevicePreKey'
  | 'uploadDevicePreKeys'
  | 'countDevicePreKeys'
  | 'listDevices'
  | 'listLinkRequests'
  | 'getLinkStatus'
  | 'approveLinkReq'
  | 'rejectLinkReq'
>;

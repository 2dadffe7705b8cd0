import type { DeviceEntry } from './deviceRegistry';

/** The devices to encrypt for, or the account as a whole. */
export type ContactRoute = { devices: DeviceEntry[]; account?: undefined } | { account: true; devices?: undefined };

/** What has been found out about people's devices. Steps that share it, as the parts of a file do, read each list once. */
export interface DeviceFindings {
  /** The device lists that were read, by user id. */
  routes?: Map<string, Promise<ContactRoute>>;
  /** The same for the own account. */
  ownDevices?: Promise<DeviceEntry[]>;
  /** Gathers the people whose key has changed. Without it, each change is shown as soon as it is found. */
  keyChanges?: string[];
}

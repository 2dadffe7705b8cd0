import { ignoreFailure } from '#/base/inBackground';
import { log } from '#/base/log';
import { growingPauses } from '#/base/wait';
import { CryptoManager } from '../core/crypto/cryptoManager';
import type { DeviceFindings } from '../core/crypto/manager/deviceFindings';
import type { CryptoServices } from '../core/crypto/manager/services';
import { thisDeviceLabel, thisDevicePlatform } from '../core/device';
import type { MessengerAuth } from '../core/session';
import type { TileSeams } from '../seams/tileSeams';
import type { Changes } from './store/watch';

const LONGEST_PAUSE_MS = 30_000;
const FAILURES_TO_TELL = 3;
/** A device that is signed out is online for a moment before the relay says so. */
const REVOCATION_DELAY_MS = 3000;

interface EncryptionOptions {
  me: string;
  auth: MessengerAuth;
  changes: Changes;
  seams(): TileSeams;
  /** Makes new handles for each session, since a manager closes its own. */
  services(): Pick<CryptoServices, 'records' | 'rest'>;
  onKeyChange(peer: string, findings?: DeviceFindings): void;
  onSessionReestablished(peer: string): void;
}

/** Holds the encryption manager of the present session and publishes its keys. */
export function createEncryption(options: EncryptionOptions) {
  const { me, auth, changes, seams, services, onKeyChange, onSessionReestablished } = options;
  const bootstrapFailed = changes.cell(false);
  /** The relay has signed this device out: another phone has taken its place, or it was removed. */
  const isRevoked = changes.cell(false);
  let onlineTimer: ReturnType<typeof setTimeout> | undefined;
  const stops = [
    auth.actions.subscribeRevoked(() => {
      clearTimeout(onlineTimer);
      isRevoked.set(true);
    }),
    auth.actions.subscribeOnline(() => {
      clearTimeout(onlineTimer);
      onlineTimer = setTimeout(() => isRevoked.set(false), REVOCATION_DELAY_MS);
    }),
  ];
  /** Changes each time the user opens the messenger. */
  let openNonce = seams().openNonce;
  let token = '';
  let closed = false;
  let manager = createManager();

  const isPresent = (made: CryptoManager) => made === manager && !closed;

  function createManager() {
    token = auth.get().session?.session ?? '';
    const made = new CryptoManager(token, me, {
      ...services(),
      isRevoked: isRevoked.get,
      onIdentityChanged: onKeyChange,
      onSessionReestablished,
      onDiagnostic: (name, detail, urgent) => seams().onDiagnostic?.(name, detail, urgent),
    });
    made.setDeviceMeta({ platform: thisDevicePlatform(), label: thisDeviceLabel() });
    return made;
  }

  /** Repeats a step with growing pauses until it succeeds or another manager has taken over. */
  async function insist<Result>(
    made: CryptoManager,
    what: string,
    step: () => Promise<Result>,
    onFailures?: () => void,
  ): Promise<Result | undefined> {
    const pauses = growingPauses(1000, LONGEST_PAUSE_MS);
    for (let attempt = 1; isPresent(made); attempt += 1) {
      try {
        return await step();
      } catch (error) {
        if (!isPresent(made)) return undefined;
        log.warn('crypto', `${what} failed (attempt ${attempt})`, error);
        if (attempt >= FAILURES_TO_TELL) onFailures?.();
        await pauses.wait();
      }
    }
    return undefined;
  }

  /** Tells the relay this device's id. */
  async function introduce(made: CryptoManager) {
    await made.myIdSignPub();
    if (isPresent(made)) auth.actions.relaySetDevice(made.myDeviceId, true);
  }

  async function announce(made: CryptoManager) {
    await auth.untilHeld();
    if (!isPresent(made)) return;
    introduce(made).catch(ignoreFailure);
    await insist(made, 'prekey publish', made.publish, () => bootstrapFailed.set(true));
    if (!isPresent(made)) return;
    bootstrapFailed.set(false);
    const isNew = await insist(made, 'first-start device registration', made.registerAtFirstStart);
    if (!isPresent(made)) return;
    // The relay refuses a device that another one has replaced, perhaps before anybody listened, until it is registered
    // again. A connection from before the registration may still be on its way to being refused.
    if (isNew) auth.actions.relayRenew();
    else auth.actions.relayReconnectNow();
  }

  return {
    reads: {
      get bootstrapFailed() {
        return bootstrapFailed.get() || isRevoked.get();
      },
      // This phone is always the account's first device.
      linkRole: 'anchor' as const,
      isAnchorDevice: true,
      linkFail: null,
    },
    manager: () => manager,

    start: () => announce(manager),

    /** Makes a new manager when the session token has changed. Gives whether it did. */
    renew(): boolean {
      const next = auth.get().session?.session;
      if (!next || next === token) return false;
      manager.close();
      manager = createManager();
      announce(manager);
      return true;
    },

    /** Run every few seconds. A device that was signed out registers again when the user reopens the messenger. */
    followOpening() {
      const isReopened = openNonce !== seams().openNonce;
      openNonce = seams().openNonce;
      if (isReopened && isRevoked.get()) announce(manager);
    },

    /** Erases all keys and makes new ones. */
    async wipe() {
      await manager.wipe();
      await introduce(manager);
    },

    close() {
      closed = true;
      clearTimeout(onlineTimer);
      for (const stop of stops) stop();
      manager.close();
    },
  };
}

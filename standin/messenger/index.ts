import type { CreateBackEnd } from '../backEnd.ts';
import { fields } from '../body.ts';
import { Accounts } from './accounts.ts';
import { directoryRoutes } from './directory.ts';
import { Keys } from './keys.ts';
import type { NetworkFaults } from './networkFaults.ts';
import { createRelay } from './relay.ts';

/** The messenger's back end: who people are, the keys of their devices, and a relay that carries what it cannot read. */
export const createMessenger: CreateBackEnd = (world) => {
  const accounts = new Accounts(world);
  world.messengerHandleOf = (userId) => accounts.find((account) => account.userId === userId)?.username;
  const keys: Keys = new Keys(world.clock, accounts, (userId, deviceId) => relay.revoke(userId, deviceId));
  const relay = createRelay(world, accounts, keys);

  return {
    prefix: '/messenger',
    routes: { ...directoryRoutes(world, accounts), ...keys.routes() },
    control: {
      'POST /relay/faults': (call) => relay.setFaults(fields(call) as NetworkFaults),
      // The earlier name, until nothing asks for it any more.
      'POST /relay/weather': (call) => relay.setFaults(fields(call) as NetworkFaults),
      /** Connections die: for good, or with `forMs` until they break. */
      'POST /relay/lose': (call) => relay.loseAll(Number(fields(call).forMs) || undefined),
      'POST /relay/disconnect': () => relay.disconnectAll(),
      /** Every frame that was sent, and those that nobody has acknowledged yet. */
      'GET /relay/frames': () => ({ sent: relay.frames(), waiting: relay.waiting().map(({ id }) => id) }),
    },
    reset() {
      accounts.reset();
      keys.reset();
      relay.reset();
    },
    tick: relay.tick,
    upgrade: relay.upgrade,
    close: relay.close,
  };
};

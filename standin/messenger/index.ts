import type { CreateBackEnd } from '../backEnd.ts';
import { fields, textField } from '../body.ts';
import { type Call, refuse } from '../http.ts';
import { Accounts } from './accounts.ts';
import { backupRoutes } from './backup.ts';
import { askToBeLinked, type LinkedDevice } from './device/linkedDevice.ts';
import { directoryRoutes } from './directory.ts';
import { Keys } from './keys.ts';
import type { NetworkFaults } from './networkFaults.ts';
import { createRelay } from './relay.ts';
import { TurnServer } from './turn.ts';

/** The messenger's back end: accounts, the public keys of devices, and a relay for encrypted messages. */
export const createMessenger: CreateBackEnd = (world) => {
  const accounts = new Accounts(world);
  world.messengerHandleOf = (userId) => accounts.find((account) => account.userId === userId)?.username;
  const keys: Keys = new Keys(world.clock, accounts, (userId, deviceId) => relay.revoke(userId, deviceId));
  const relay = createRelay(world, accounts, keys);
  const turn = new TurnServer();
  const linkedDevices = new Map<string, LinkedDevice>();

  /** Plays another device of somebody's account. */
  async function addDevice(call: Call) {
    const person =
      world.people.byUsername(textField(call, 'username')) ?? refuse(404, 'NOT_FOUND', 'Nobody is called that.');
    const url = `http://${call.headers.host}/messenger`;
    const session = accounts.openSession(person.id);
    const device = await askToBeLinked({ url, session, userId: person.id, now: () => world.clock.now() });
    linkedDevices.set(device.deviceId, device);
    return device.screen();
  }
  const deviceOf = (call: Call) =>
    linkedDevices.get(call.params.id ?? '') ?? refuse(404, 'NOT_FOUND', 'There is no such device.');
  function closeDevices() {
    for (const device of linkedDevices.values()) device.close();
    linkedDevices.clear();
  }

  return {
    prefix: '/messenger',
    routes: { ...directoryRoutes(world, accounts, turn), ...backupRoutes(accounts), ...keys.routes() },
    control: {
      'POST /relay/faults': (call) => relay.setFaults(fields(call) as NetworkFaults),
      /** Connections die: for good, or with `forMs` until they break. */
      'POST /relay/lose': (call) => relay.loseAll(Number(fields(call).forMs) || undefined),
      /** Another device of `username` asks to be linked. The answer has the code that it shows. */
      'POST /linked-devices': addDevice,
      'GET /linked-devices/:id': (call) => deviceOf(call).screen(),
      'POST /linked-devices/:id/write': (call) => deviceOf(call).write(textField(call, 'to'), textField(call, 'text')),
      'POST /relay/disconnect': () => relay.disconnectAll(),
      /** Every frame that was sent, and those that nobody has acknowledged yet. */
      'GET /relay/frames': () => ({ sent: relay.frames(), waiting: relay.waiting().map(({ id }) => id) }),
    },
    reset() {
      closeDevices();
      accounts.reset();
      keys.reset();
      relay.reset();
    },
    tick: relay.tick,
    upgrade: relay.upgrade,
    close() {
      closeDevices();
      turn.close();
      relay.close();
    },
  };
};

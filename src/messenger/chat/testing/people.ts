/*
 * Runs real chat engines on test phones against a local back end, for tests with several people.
 * openWorld starts the server, open signs a person in and starts their engine, and linkDevice adds
 * a device to an account. People and devices are remembered as they are opened, so that reset can
 * close them before it resets the server. A person outlives restarts, while the engine and session
 * behind it are replaced.
 */
import { askToBeLinked } from '../../../../standin/messenger/device/linkedDevice.ts';
import { startForTest } from '../../../../standin/testing.ts';
import { fanoutDelays } from '../../core/groupSend';
import { createRest } from '../../core/rest';
import { createMessengerAuth, type MessengerAuth } from '../../core/session';
import { createTestPhone } from '../../core/testing';
import type { TileSeams } from '../../seams/tileSeams';
import { type ChatEngine, openChatEngine } from '../engine';

export interface Person {
  userId: string;
  phone: ReturnType<typeof createTestPhone>;
  /**
   * Read these through the person each time: after a restart or crash, an engine, chat or auth
   * that was stored earlier belongs to the closed app.
   */
  readonly engine: ChatEngine;
  readonly chat: ChatEngine['chat'];
  readonly auth: MessengerAuth;
  /** The app ends and starts again with what it has stored. The chats are opened after this many milliseconds. */
  restart(delay?: number): Promise<void>;
  /** The system ends the app, which can neither tell anybody nor write anything any more, and it starts again. */
  crash(meanwhile?: () => Promise<unknown>): Promise<void>;
  close(): Promise<void>;
}

/** A stand-in for the back end, and phones with the real engine on them. */
export async function openWorld({
  travelTime,
  fanoutWindow = 20,
}: {
  travelTime?: number;
  fanoutWindow?: number;
} = {}) {
  const standIn = await startForTest();
  const url = `${standIn.server.url}/messenger`;
  const people: Person[] = [];
  const devices: { close(): void }[] = [];

  // Each start asks for a new token, restarts and crashes included.
  async function newToken(username: string) {
    const ask = await standIn.as(username);
    return (await ask('POST', '/launcher/handoff-token', { targetApp: 'messenger' })).body.token;
  }

  async function open(username: string, seams: TileSeams = {}, phone = createTestPhone()): Promise<Person> {
    // Worked out once per person, so a restart begins hidden or visible just as the first start
    // did.
    const startsHidden = seams.openNonce === 0;
    async function start(delay = 0) {
      const rest = createRest(url);
      const auth = createMessengerAuth({ rest, records: phone.store, url, travelTime, startsHidden });
      await auth.start(await newToken(username));
      // The session has already started here, so a delay leaves a span in which it runs without an
      // engine.
      if (delay > 0) await new Promise((resolve) => setTimeout(resolve, delay));
      const delays = (count: number) => fanoutDelays(count, fanoutWindow);
      const engine = await openChatEngine({
        auth,
        rest,
        records: phone.store,
        seams: () => seams,
        fanoutDelays: delays,
      });
      return { auth, engine };
    }
    let app = await start();
    async function close() {
      app.auth.close();
      await app.engine.close();
    }
    const person: Person = {
      userId: app.engine.me,
      phone,
      // Getters, because restart and crash assign a new app; plain fields would keep the first
      // one.
      get engine() {
        return app.engine;
      },
      get chat() {
        return app.engine.chat;
      },
      get auth() {
        return app.auth;
      },
      async restart(delay) {
        await close();
        phone.restart();
        app = await start(delay);
      },
      async crash(meanwhile) {
        // Copies the entries of the phone's three maps before anything closes. Closing may still
        // write, and the copy lets those writes be undone.
        const memory = [phone.values, phone.files, phone.entries] as Map<string, unknown>[];
        const kept = memory.map((part) => [...part]);
        // Replaced on the existing object, so that closing can neither send nor acknowledge frames
        // through these actions.
        Object.assign(app.auth.actions, { relaySend: () => false, relayRecv() {} });
        await close();
        // Puts back the state from before the close: entries added since vanish, removed ones
        // return. The maps are refilled and not replaced, since the phone goes on using the same
        // ones.
        for (const [index, part] of memory.entries()) {
          part.clear();
          for (const [name, value] of kept[index] ?? []) part.set(name, value);
        }
        // Runs while the app is down, so what it does is met by the next start.
        await meanwhile?.();
        phone.restart();
        app = await start();
      },
      close,
    };
    people.push(person);
    return person;
  }

  return {
    standIn,
    open,
    /** Another device of a person's account, which the phone has approved. */
    async linkDevice({ userId, auth, chat }: Person, onApproved?: (device: string) => void) {
      const device = await askToBeLinked({ url, session: auth.get().session?.session ?? '', userId });
      devices.push(device);
      let code: string | undefined;
      // The phone may still be publishing its keys.
      while (!code) code = (await device.screen()).code;
      const request = (await chat.linking.pendingLinks()).find(({ deviceId }) => deviceId === device.deviceId);
      if (!(await chat.linking.approveLink(device.deviceId, code, request?.key ?? '')))
        throw new Error('The code was refused');
      // Called after the approval but before the device has its answer, so a test can act in
      // between.
      onApproved?.(device.deviceId);
      await device.answered;
      return device;
    },
    async control(path: string, body: object = {}) {
      const { status, body: answer } = await standIn.ask('POST', `/control/${path}`, body);
      // Without this, a mistyped path or a refused request would let the test go on with a state
      // it never set.
      if (status >= 400) throw new Error(`control/${path}: ${status} ${JSON.stringify(answer)}`);
      return answer;
    },
    /** The ids of frames that nobody has acknowledged. */
    waitingFrames: async (): Promise<string[]> => (await standIn.ask('GET', '/control/relay/frames')).body.waiting,
    async reset() {
      // Devices and engines close before the server's state is reset, so they don't run on against
      // an emptied back end. Taking them out of the lists keeps a later reset from closing them
      // twice.
      for (const device of devices.splice(0)) device.close();
      await Promise.all(people.splice(0).map((person) => person.close()));
      await standIn.ask('POST', '/control/reset');
    },
    // Closes the server alone; people and devices are closed by reset.
    close: () => standIn.server.close(),
  };
}

/** Waits until the condition holds, and fails with what it was waiting for. */
export async function until(what: string, holds: () => boolean | Promise<boolean>, limit = 20_000) {
  const end = Date.now() + limit;
  // The condition is tried before the time is looked at, so it gets at least one try even with a
  // limit of 0. A slow condition can run past the limit.
  while (!(await holds())) {
    if (Date.now() > end) throw new Error(`Waited in vain until ${what}`);
    await new Promise((resolve) => setTimeout(resolve, 10));
  }
}

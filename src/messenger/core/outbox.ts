import { KeptList } from './keptList';
import type { AccountRecords } from './recordStore';
import type { SendFrame } from './relay';

const OUTBOX_MAX = 200;

/** What is stored. Phones may still hold entries that have a number beside the frame. */
interface Waiting {
  frame: SendFrame;
}

/** The frames that wait for a connection, oldest first. They outlive the app. */
export class Outbox {
  private readonly frames: KeptList<Waiting>;

  constructor(records: AccountRecords, userId: string) {
    this.frames = new KeptList(records, `relay.outbox.${userId}/`);
  }

  load() {
    return this.frames.load();
  }

  get first(): SendFrame | undefined {
    return this.frames.first?.[1].frame;
  }

  /** Drops the oldest frames above the limit, except while the connection is open. */
  add(frame: SendFrame, isOnline: boolean) {
    this.frames.add({ frame });
    while (this.frames.size > OUTBOX_MAX && !isOnline) this.dropFirst();
  }

  /**
   * Hands the oldest frame to `send` once no record of it is left: a frame that went out twice could break the session
   * of an older peer. Where `send` refuses it, the frame stays first in the queue and the answer is false.
   */
  async pass(send: (frame: SendFrame) => boolean): Promise<boolean> {
    const oldest = this.frames.first;
    if (!oldest) return false;
    const [number, { frame }] = oldest;
    await this.frames.unstore(number);
    if (this.frames.first?.[0] !== number) return true;
    if (send(frame)) {
      this.dropFirst();
      return true;
    }
    this.frames.store(number);
    return false;
  }

  clear() {
    return this.frames.clear();
  }

  private dropFirst() {
    if (this.frames.first) this.frames.delete(this.frames.first[0]);
  }
}

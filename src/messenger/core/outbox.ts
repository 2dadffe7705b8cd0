import { KeptList } from './keptList';
import type { AccountRecords } from './recordStore';
import type { SendFrame } from './relay';

const OUTBOX_MAX = 200;

interface Waiting {
  frame: SendFrame;
  /** The sender's own number for what the frame belongs to. */
  ref?: number;
}

interface OutboxOptions {
  records: AccountRecords;
  userId: string;
  /** Tells what became of a frame that had a number: it left, or it had to make room for newer ones. */
  onWaited(ref: number, hasLeft: boolean): void;
}

/** The frames that wait for a connection, oldest first. They outlive the app. */
export class Outbox {
  private readonly frames: KeptList<Waiting>;

  constructor(private readonly options: OutboxOptions) {
    this.frames = new KeptList(options.records, `relay.outbox.${options.userId}/`);
  }

  load() {
    return this.frames.load();
  }

  get first(): SendFrame | undefined {
    return this.frames.first?.[1].frame;
  }

  /** How many frames with this number wait. */
  count(ref: number): number {
    return this.frames.entries().filter(([, waiting]) => waiting.ref === ref).length;
  }

  /** Drops the oldest frames above the limit, except while the connection is open. */
  add(frame: SendFrame, ref: number | undefined, isOnline: boolean) {
    this.frames.add({ frame, ref });
    while (this.frames.size > OUTBOX_MAX && !isOnline) this.finish(false);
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
      this.finish(true);
      return true;
    }
    this.frames.store(number);
    return false;
  }

  /** Drops the frames with this number: they are not wanted any more. */
  drop(ref: number) {
    for (const [number, waiting] of this.frames.entries()) if (waiting.ref === ref) this.frames.delete(number);
  }

  clear() {
    return this.frames.clear();
  }

  private finish(hasLeft: boolean) {
    const oldest = this.frames.first;
    if (!oldest) return;
    const [number, { ref }] = oldest;
    this.frames.delete(number);
    if (ref !== undefined) this.options.onWaited(ref, hasLeft);
  }
}

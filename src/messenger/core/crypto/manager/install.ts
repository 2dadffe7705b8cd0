import { log } from '#/base/log';
import type { AccountRecords } from '../../recordStore';
import type { DeviceFindings } from './deviceFindings';
import { createRateLimit, type Details, type Scope } from './diagnostics';
import { type CryptoRest, type CryptoServices, systemClock } from './services';

const ERR_CLOSED = '[crypto] this manager is closed';

/** One account on this install: its names, and the services that every part of its encryption works with. */
export class Install {
  /** The user id and the beginning of this install's first signing key. Empty until the manager has started. */
  deviceId = '';

  readonly clock;
  readonly records: AccountRecords;
  readonly rest: CryptoRest;
  readonly reportRateLimited: (name: string, scope: Scope, extra?: Details) => void;
  private closed = false;
  private readonly work = new Map<string, Promise<unknown>>();

  constructor(
    readonly sessionToken: string,
    readonly userId: string,
    private readonly services: CryptoServices,
  ) {
    this.clock = services.clock ?? systemClock;
    this.records = services.records;
    this.rest = this.whileOpen(services.rest);
    this.reportRateLimited = createRateLimit(this.clock, (name, detail) => this.report(name, detail));
  }

  get isClosed() {
    return this.closed;
  }

  /** From now on nothing is written and nothing is sent: another manager may work with the same records and keys. */
  close() {
    this.closed = true;
    this.services.records.close();
  }

  get isRevoked() {
    return this.services.isRevoked?.() === true;
  }

  checkOpen() {
    if (this.closed) throw new Error(ERR_CLOSED);
  }

  report(name: string, detail: Details, urgent?: boolean) {
    tell(() => this.services.onDiagnostic?.(name, detail, urgent));
  }

  tellIdentityChanged(peer: string, findings?: DeviceFindings) {
    tell(() => this.services.onIdentityChanged?.(peer, findings));
  }

  tellReestablished(peer: string) {
    tell(() => this.services.onSessionReestablished?.(peer));
  }

  /** Work of this name that is under way. */
  pending<Result>(name: string) {
    return this.work.get(name) as Promise<Result> | undefined;
  }

  /** Concurrent callers share the work of one name. */
  once<Result>(name: string, start: () => Promise<Result>): Promise<Result> {
    const underWay = this.pending<Result>(name);
    if (underWay) return underWay;
    const work = start().finally(() => this.work.delete(name));
    this.work.set(name, work);
    return work;
  }

  /** The same calls, each of which fails once the manager is closed. */
  private whileOpen(rest: CryptoRest): CryptoRest {
    return new Proxy(rest, {
      get:
        (_, name) =>
        async (...args: unknown[]) => {
          this.checkOpen();
          const operation = Reflect.get(rest, name) as (...given: unknown[]) => unknown;
          return operation.apply(rest, args);
        },
    });
  }
}

/** Logs the failure of a listener, so that the message is still handled. */
function tell(listener: () => void) {
  try {
    listener();
  } catch (error) {
    log.error('crypto', 'a listener failed', error);
  }
}

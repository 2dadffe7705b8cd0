import { type Clock, createClock } from './clock.ts';
import { HandOff } from './handOff.ts';
import { Notices } from './notices.ts';
import { People } from './people.ts';
import { type PushData, PushService } from './push.ts';
import { seed } from './seed.ts';
import { Tokens } from './tokens.ts';

/** What all back ends share. */
export interface World {
  clock: Clock;
  people: People;
  /** Access and refresh tokens of the main back end; most handlers begin with `tokens.requireUser(call)`. */
  tokens: Tokens;
  /** Mints and redeems the tokens that lead from the main back end into another one. */
  handoff: HandOff;
  /** The push service itself; `push` is the way to use it. */
  phones: PushService;
  notices: Notices;
  /** Puts an item into a person's feed and, unless their preferences say otherwise, sends it as a push. */
  push(userId: string, data: PushData, delivered?: () => void): void;
  /**
   * The handle by which a person is reached in the messenger, once it is chosen. The messenger's back end sets this.
   */
  messengerHandleOf(userId: string): string | undefined;
  /** Tells the person who runs the server something they need, such as a one-time code. */
  log(line: string): unknown;
  reset(): void;
}

export function createWorld(log: World['log']): World {
  const clock = createClock();
  const people = new People();
  const tokens = new Tokens(clock, people);
  const handoff = new HandOff(clock);
  const phones = new PushService(clock, tokens);
  const notices = new Notices(clock, phones);
  const world: World = {
    clock,
    people,
    tokens,
    handoff,
    phones,
    notices,
    push: (...push) => notices.push(...push),
    messengerHandleOf: () => undefined,
    log,
    reset() {
      clock.offsetMs = 0;
      people.reset();
      tokens.reset();
      handoff.reset();
      phones.reset();
      notices.reset();
      seed(world);
    },
  };
  return world;
}

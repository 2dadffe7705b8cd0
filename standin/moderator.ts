import { choiceField, optionalText } from './body.ts';
import { type Clock, MINUTE } from './clock.ts';
import type { Handler } from './http.ts';

const DECISIONS = ['approve', 'hold', 'refuse'] as const;
export type Decision = (typeof DECISIONS)[number];

/** Without a word from a test, a text is read and approved this long after it came in. */
const READING_TIME = MINUTE;
const REASON = 'It names a person.';

interface Written {
  createdAt: number;
}

/** The person who reads what members write before others see it. */
export class Moderator<Text extends Written> {
  #decision: Decision | null = null;
  #reason = REASON;

  constructor(
    private readonly clock: Clock,
    private readonly waiting: () => Text[],
    private readonly decide: (text: Text, decision: Decision, reason: string) => void,
  ) {}

  /** Reads what has waited long enough, or everything once a test has said what becomes of it. */
  read() {
    const before = this.clock.now() - (this.#decision ? 0 : READING_TIME);
    for (const text of this.waiting()) {
      if (text.createdAt <= before) this.decide(text, this.#decision ?? 'approve', this.#reason);
    }
  }

  /** The control call: what becomes of all that waits and of all that comes. */
  readonly setDecision: Handler = (call) => {
    this.#reason = optionalText(call, 'reason') ?? REASON;
    this.#decision = choiceField(call, 'decision', DECISIONS);
    this.read();
  };

  reset() {
    this.#decision = null;
    this.#reason = REASON;
  }
}

import { choiceField, optionalText } from './body.ts';
import { type Clock, MINUTE } from './clock.ts';
import type { Handler } from './http.ts';

const DECISIONS = ['approve', 'hold', 'refuse'] as const;
export type Decision = (typeof DECISIONS)[number];

/** Unless a test decides otherwise, a text is approved after this time. */
const READING_TIME = MINUTE;
const REASON = 'It names a person.';

interface Written {
  createdAt: number;
}

/** Plays the moderator, who approves what members write before others see it. */
export class Moderator<Text extends Written> {
  private decision: Decision | null = null;
  private reason = REASON;

  constructor(
    private readonly clock: Clock,
    private readonly waiting: () => Text[],
    private readonly decide: (text: Text, decision: Decision, reason: string) => void,
  ) {}

  /** Decides on the texts that have waited long enough, or on all of them once a test has set a decision. */
  read() {
    const before = this.clock.now() - (this.decision ? 0 : READING_TIME);
    for (const text of this.waiting()) {
      if (text.createdAt <= before) this.decide(text, this.decision ?? 'approve', this.reason);
    }
  }

  /** The control call that sets the decision for all texts, waiting and future ones. */
  readonly setDecision: Handler = (call) => {
    this.reason = optionalText(call, 'reason') ?? REASON;
    this.decision = choiceField(call, 'decision', DECISIONS);
    this.read();
  };

  reset() {
    this.decision = null;
    this.reason = REASON;
  }
}

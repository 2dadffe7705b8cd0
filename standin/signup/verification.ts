import { randomBytes } from 'node:crypto';
import { choiceField, optionalText, textField } from '../body.ts';
import { MINUTE } from '../clock.ts';
import { Answer, type Call, type Routes, refuse } from '../http.ts';
import type { World } from '../world.ts';

const LIFE = 5 * MINUTE;

/** Stands in for the human-verification widget: its page, and the check of the tokens that the page gives. */
export class Verification {
  private tokens = new Map<string, number>();
  private answer: 'token' | 'reason' | 'nothing' = 'token';
  private reason = '';

  constructor(private readonly world: World) {}

  reset() {
    this.tokens.clear();
    this.answer = 'token';
  }

  /** Refuses a call without a fresh token; each token is good for one call. */
  require(call: Call) {
    const token = textField(call, 'turnstileToken', 4096);
    const until = this.tokens.get(token) ?? 0;
    this.tokens.delete(token);
    if (until <= this.world.clock.now())
      refuse(403, 'VERIFICATION_FAILED', 'We could not verify this device. Please try again.');
  }

  /** For calls that people may make without a token; a bad one is refused all the same. */
  check(call: Call) {
    if (optionalText(call, 'turnstileToken', 4096)) this.require(call);
  }

  routes(): Routes {
    return { 'GET /turnstile.html': () => new Answer(200, this.page(), { 'content-type': 'text/html' }) };
  }

  control(): Routes {
    return {
      /** What the page answers from now on. */
      'POST /verification': (call) => {
        this.answer = choiceField(call, 'answer', ['token', 'reason', 'nothing']);
        this.reason = this.answer === 'reason' ? textField(call, 'reason') : '';
      },
    };
  }

  private page() {
    const message = { token: { token: this.newToken() }, reason: { reason: this.reason }, nothing: null }[this.answer];
    // As a text inside a script, which a "<" could end.
    const text = message && JSON.stringify(JSON.stringify(message)).replaceAll('<', '\\u003c');
    const script =
      text &&
      `(window.ReactNativeWebView ?? { postMessage: (text) => parent.postMessage(text, '*') }).postMessage(${text});`;
    return `<!doctype html><meta charset="utf-8"><title>Verification</title><script>${script ?? ''}</script>`;
  }

  private newToken() {
    const token = randomBytes(24).toString('base64url');
    this.tokens.set(token, this.world.clock.now() + LIFE);
    return token;
  }
}

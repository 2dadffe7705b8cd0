/*
 * Lets somebody who forgot their password set a new one through a link. The first call checks the
 * caller, files a random token for the account and prints the link in the log. The link opens a
 * static page whose script posts the token back with the new password. That last call uses the
 * token up, stores the password and ends the person's sessions.
 */
import { randomBytes } from 'node:crypto';
import { textField } from '../body.ts';
import { HOUR } from '../clock.ts';
import { Answer, type Routes, refuse } from '../http.ts';
import type { World } from '../world.ts';
import type { Verification } from './verification.ts';

const LIFE = HOUR;

/** Sends links that set a new password, and serves the small page behind them. */
export class PasswordReset {
  /**
   * User ids by the token in the link, each valid for an hour. They are held in memory, so a
   * restart ends them.
   */
  private links = new Map<string, { userId: string; until: number }>();

  constructor(
    private readonly world: World,
    private readonly verification: Verification,
  ) {}

  reset() {
    this.links.clear();
  }

  routes(): Routes {
    const { clock, people, tokens } = this.world;
    return {
      // Answers the same whether or not there is such an account.
      'POST /auth/forgot-password': (call) => {
        this.verification.check(call);
        const person = people.byEmail(textField(call, 'email'));
        // Returns nothing, just as the route does after making a link, so the answer doesn't tell
        // which addresses have an account.
        if (!person) return;
        const token = randomBytes(24).toString('base64url');
        this.links.set(token, { userId: person.id, until: clock.now() + LIFE });
        this.world.log(
          `New password for ${person.email}: http://${call.headers.host}/auth/reset-password?token=${token}`,
        );
      },

      'GET /auth/reset-password': () => new Answer(200, PAGE, { 'content-type': 'text/html' }),

      'POST /auth/reset-password': (call) => {
        const token = textField(call, 'token');
        const password = textField(call, 'password', 200);
        const link = this.links.get(token);
        // An unknown token, one past its hour and one whose person is gone all leave this without
        // a person, and so get the same 410.
        const person = link && link.until > clock.now() && people.byId(link.userId);
        if (!person) return refuse(410, 'LINK_EXPIRED', 'This link has expired. Ask for a new one.');
        // Comes before the token is deleted, so somebody whose password was too short can try
        // again with the same link.
        if (password.length < 8) refuse(400, 'PASSWORD_TOO_SHORT', 'Use at least 8 characters.');
        this.links.delete(token);
        person.password = password;
        // Whoever was signed in with the old password has to sign in again.
        tokens.endAll(person.id);
      },
    };
  }
}

/**
 * Holds no token of its own: the script takes it from the page's address. Success comes without a
 * body, so the answer is parsed as JSON only when it failed.
 */
const PAGE = `<!doctype html>
<meta charset="utf-8"><meta name="viewport" content="width=device-width"><title>New password</title>
<form><label>New password <input type="password" name="password" minlength="8" required autofocus></label> <button>Save</button></form>
<p role="status"></p>
<script>
  document.forms[0].onsubmit = async (event) => {
    event.preventDefault();
    const token = new URLSearchParams(location.search).get('token');
    const password = event.target.password.value;
    const headers = { 'content-type': 'application/json' };
    const answer = await fetch('/auth/reset-password', { method: 'POST', headers, body: JSON.stringify({ token, password }) });
    const text = answer.ok ? 'Saved. You can log in with it now.' : (await answer.json()).error.message;
    document.querySelector('[role=status]').textContent = text;
  };
</script>`;

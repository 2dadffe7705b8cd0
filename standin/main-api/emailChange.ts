import { randomBytes } from 'node:crypto';
import type { CreateBackEnd } from '../backEnd.ts';
import { textField } from '../body.ts';
import { DAY } from '../clock.ts';
import { Answer, refuse } from '../http.ts';

const LIFE = DAY;

interface SentLink {
  userId: string;
  to: string;
  url: string;
  token: string;
  until: number;
}

/** An e-mail address changes only by the link that went to the new one. */
export const createEmailChange: CreateBackEnd = ({ clock, log, people, tokens }) => {
  let links: SentLink[] = [];

  return {
    prefix: '',
    reset() {
      links = [];
    },
    routes: {
      'POST /users/me/email/request-change': (call) => {
        const person = tokens.requireUser(call);
        const email = textField(call, 'newEmail', 200).trim();
        if (!/^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(email)) refuse(400, 'EMAIL_INVALID', 'That is not an email address.');
        const owner = people.byEmail(email);
        if (owner === person) refuse(409, 'EMAIL_UNCHANGED', 'That is already your email address.');
        if (owner) refuse(409, 'EMAIL_IN_USE', 'Another account has that email address.');

        const token = randomBytes(24).toString('base64url');
        const url = `http://${call.headers.host}/email-change/${token}`;
        // A new link puts an end to the one before it.
        links = links.filter(({ userId }) => userId !== person.id);
        links.push({ userId: person.id, to: email, url, token, until: clock.now() + LIFE });
        log(`New email address for ${person.username}: ${url}`);
      },

      'GET /email-change/:token': (call) => {
        const link = links.find(({ token }) => token === call.params.token);
        links = links.filter((other) => other !== link);
        const person = link && link.until > clock.now() ? people.byId(link.userId) : undefined;
        if (!link || !person || people.byEmail(link.to)) return page(410, 'This link has expired. Ask for a new one.');
        person.email = link.to;
        return page(200, 'Your email address was changed. You can close this page.');
      },
    },
    control: {
      /** The links that still wait to be opened. */
      'GET /email-links': () => links.map(({ to, url }) => ({ to, url })),
    },
  };
};

const page = (status: number, text: string) =>
  new Answer(
    status,
    `<!doctype html><meta charset="utf-8"><meta name="viewport" content="width=device-width"><title>Kestrava</title><p>${text}</p>`,
    { 'content-type': 'text/html' },
  );

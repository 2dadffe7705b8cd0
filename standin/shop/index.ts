/*
 * Serves a small web shop as HTML pages that know their visitor. A visit starts at the handoff
 * route, which redeems the token in `t` for a user id, files that id under a new random session
 * and sends the browser on to the list with a cookie. The list and item pages share one frame that
 * looks the cookie up again on each call. They repeat the query in their links, so `binset` lasts
 * from page to page. Sessions live in memory and end at a reset.
 */
import { randomBytes } from 'node:crypto';
import type { CreateBackEnd } from '../backEnd.ts';
import { escapeHtml, framedPageScript } from '../framedPage.ts';
import { Answer, type Call, refuse } from '../http.ts';

const ITEMS = [
  { id: 'alarm', name: 'Pocket alarm', price: 12 },
  { id: 'wedge', name: 'Door wedge', price: 6 },
  { id: 'lamp', name: 'Ring light', price: 34 },
];

/** The web shop: a site of its own that the app opens in a web view and signs the user in to. */
export const createShop: CreateBackEnd = ({ handoff, people }) => {
  /** User ids by the value of the site's cookie. */
  const sessions = new Map<string, string>();

  const visitor = ({ headers }: Call) => {
    // The start of the header or "; " has to come first, so "a=1; vendry=abc" gives "abc" while
    // "myvendry=abc" gives nothing.
    const session = /(?:^|; )vendry=([\w-]+)/.exec(headers.cookie ?? '')?.[1];
    const person = people.byId(sessions.get(session ?? '') ?? '');
    return person ? `Signed in as ${escapeHtml(person.workingName)}` : 'You are not signed in';
  };

  const view = (call: Call, content: string) => {
    // A missing or non-numeric value becomes 0, and only a number ever reaches the style sheet.
    // With binset=24 the bottom padding is 20 + 24 = 44px.
    const inset = Number(call.query.get('binset')) || 0;
    const text = page(`<p role="status">${visitor(call)}</p>${content}`, inset);
    return new Answer(200, text, { 'content-type': 'text/html; charset=utf-8' });
  };

  return {
    prefix: '/shop',
    reset: () => sessions.clear(),
    routes: {
      // Redirects, so that the token stays neither in the address nor in the history.
      'GET /handoff': (call) => {
        const session = randomBytes(24).toString('base64url');
        sessions.set(session, handoff.redeem(call.query.get('t'), 'shop'));
        const rest = new URLSearchParams(call.query);
        rest.delete('t');
        // A 303 makes the browser fetch the list with GET. SameSite=None lets the cookie travel
        // when another site frames the shop, and browsers accept that only together with Secure.
        return new Answer(303, '', {
          location: `/shop?${rest}`,
          'set-cookie': `vendry=${session}; Path=/shop; HttpOnly; Secure; SameSite=None; Partitioned`,
        });
      },

      'GET ': (call) => {
        const items = ITEMS.map(
          ({ id, name, price }) => `<li><a href="/shop/items/${id}?${call.query}">${name}</a> £${price}</li>`,
        );
        return view(call, `<h1>Everything for work</h1><ul>${items.join('')}</ul>`);
      },

      'GET /items/:id': (call) => {
        const item = ITEMS.find(({ id }) => id === call.params.id) ?? refuse(404, 'NOT_FOUND', 'Sold out.');
        const back = `<a href="/shop?${call.query}" target="_blank">All items</a>`;
        return view(call, `<h1>${item.name}</h1><p>£${item.price}</p><p>${back}</p>`);
      },
    },
  };
};

const page = (content: string, inset: number) => `<!doctype html>
<html lang="en"><meta charset="utf-8"><meta name="viewport" content="width=device-width"><title>Vendry</title>
<style>
  body { margin: 0; padding: 20px 20px ${20 + inset}px; font: 16px/1.5 Roboto, sans-serif; color: #efeae2; background: #17141c }
  ul { padding: 0; list-style: none } li { padding: 14px 0; border-bottom: 1px solid #332d3f } a { color: #e4566e }
</style>
${framedPageScript}
${content}</html>`;

import type { Locator, Page } from 'playwright-core';
import { openRoute, type PhoneOptions, type Stage } from '../e2e/harness.ts';
import type { RouteName } from '../src/navigation/pages.ts';
import { DEMO_PASSWORD } from '../standin/seed.ts';
import { inEveryLanguage } from './words.ts';

/** What leads a phone to a state. Texts are English here, and found in every language. */
export interface Tour {
  page: Page;
  stage: Stage;
  /** Opens a page of the main app. */
  open(route: RouteName, params?: object): Promise<void>;
  /** Presses the button, tab, option or link of this name that lies on top. */
  press(name: string | RegExp): Promise<void>;
  hold(name: string | RegExp): Promise<void>;
  /** Types into the field of this name, or into the first one. */
  type(text: string, name?: string | RegExp): Promise<void>;
  /** A call that another member makes: `ask('noor', 'POST', '/alarms')`. */
  ask(username: string, method: string, path: string, body?: object): Promise<unknown>;
  /** Another phone, whose owner takes part. */
  meet(username: string): Promise<Tour>;
  /** Takes a picture on the way; the last one is taken by itself. */
  look(name: string): Promise<void>;
}

export interface State {
  /** Who is signed in; null for nobody. */
  as?: string | null;
  phone?: PhoneOptions;
  steps?(tour: Tour): unknown;
}

const ROLES = ['button', 'tab', 'radio', 'checkbox', 'switch', 'link', 'menuitem'] as const;

export function startTour(
  page: Page,
  { stage, look, meet }: { stage: Stage; look: Tour['look']; meet: Tour['meet'] },
): Tour {
  const control = (name: string | RegExp): Locator => {
    const pattern = typeof name === 'string' ? inEveryLanguage(name) : name;
    return ROLES.map((role) => page.getByRole(role, { name: pattern }))
      .reduce((all, more) => all.or(more))
      .last();
  };
  const call = async (method: string, path: string, body: object = {}, token?: string) => {
    const headers = { 'content-type': 'application/json', ...(token && { authorization: `Bearer ${token}` }) };
    const sent = { method, headers, ...(method !== 'GET' && { body: JSON.stringify(body) }) };
    const answer = await fetch(stage.standIn.url + path, sent);
    if (!answer.ok) throw new Error(`${method} ${path}: ${answer.status} ${await answer.text()}`);
    return answer.status === 204 ? null : answer.json();
  };
  return {
    page,
    stage,
    look,
    meet,
    async ask(username, method, path, body) {
      const account = { email: `${username}@example.com`, password: DEMO_PASSWORD };
      const { accessToken } = (await call('POST', '/auth/login', account)) as { accessToken: string };
      return call(method, path, body, accessToken);
    },
    open: (route, params) => openRoute(page, route, params),
    press: (name) => control(name).click(),
    async hold(name) {
      await control(name).hover();
      await page.mouse.down();
      await page.waitForTimeout(2200);
      await page.mouse.up();
    },
    async type(text, name) {
      const pattern = typeof name === 'string' ? inEveryLanguage(name) : name;
      const fields = page.getByRole('textbox', { name: pattern }).filter({ visible: true });
      await (name ? fields.last() : fields.first()).fill(text);
    },
  };
}

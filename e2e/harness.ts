import assert from 'node:assert/strict';
import { randomBytes } from 'node:crypto';
import { readFile } from 'node:fs/promises';
import { createRequire } from 'node:module';
import { after, afterEach, before, beforeEach } from 'node:test';
import {
  type Browser,
  type BrowserContext,
  type BrowserContextOptions,
  chromium,
  type Locator,
  type Page,
} from 'playwright-core';
import { writeStorage } from '../demo/page/writeStorage.ts';
import { prepareStorage, type StartOptions } from '../demo/phoneStorage.ts';
import type {} from '../src/base/standIn.web.ts';
import { mainDictionary } from '../src/i18n/dictionaries/index.ts';
import type { PhoneLaunch } from '../src/platform/phone.web.ts';
import { DEMO_PASSWORD } from '../standin/seed.ts';
import { type StandIn, startStandIn } from '../standin/server.ts';
import { findChromium } from './chromium.ts';
import { servePage } from './pageServer.ts';

export interface PhoneOptions extends StartOptions {
  /** The browser's language tag, as the phone's own would be. */
  locale?: string;
  launch?: PhoneLaunch;
  /** Leaves out the two seconds for which the splash stands at least. */
  skipsSplash?: boolean;
  /** The page's clock can be put forward from its first moment on. */
  hasTestClock?: boolean;
  width?: number;
  height?: number;
  /** Another page than the app's own. */
  url?: string;
  context?: BrowserContextOptions;
}

export interface Phone {
  page: Page;
  context: BrowserContext;
  /** What the page printed as an error or threw. */
  complaints: string[];
}

export interface Stage {
  standIn: StandIn;
  pageUrl: string;
  /** Steers the stand-in back end: `control('push', { username, data })`. */
  control(call: string, body?: object): Promise<unknown>;
  /** How often the back end was asked for this since the last reset. In the path, `*` stands for any one part. */
  countCalls(method: string, path: string): Promise<number>;
  /** A browser window that plays a phone of its own, at the app's first page. */
  openPhone(options?: PhoneOptions): Promise<Phone>;
  /** The phone of a demo person who is signed in; the launcher shows. With a PIN, the app lock is on. */
  openPhoneOf(username: string, options?: PhoneOptions & { pin?: string }): Promise<Phone>;
  close(): Promise<void>;
}

/**
 * The beginning and the end of every file of browser tests: `const stage = setTestStage();`
 *
 * Before each test the back end forgets what the last one did. After each test its phones are closed, except for those
 * that it has closed itself; the page that each shows must be accessible, and none may have printed an error.
 */
export function setTestStage(): Stage {
  const stage = {} as Stage;
  const phones: Phone[] = [];

  before(async () => {
    Object.assign(stage, await setStage((phone) => phones.push(phone)));
  });
  beforeEach(() => stage.control('reset'));
  afterEach(async () => {
    const open = phones.splice(0).filter(({ page }) => !page.isClosed());
    try {
      for (const { page, complaints } of open) {
        assert.deepEqual(complaints, []);
        await assertAccessible(page);
      }
    } finally {
      await Promise.all(open.map(({ context }) => context.close()));
    }
  });
  after(() => stage.close?.());
  return stage;
}

/**
 * The same stage for scripts that are no tests: a stand-in back end, the exported page and a browser.
 * `PAGE_FOLDER` names where the page was exported to, if not `dist`; `PAGE_URL` a running page instead, such as the
 * development server's.
 */
export async function setStage(onOpened?: (phone: Phone) => void): Promise<Stage> {
  // Any key will do for the stand-in's lookup gateway; the source code has none.
  process.env.EXPO_PUBLIC_LOOKUP_APP_KEY ??= randomBytes(32).toString('hex');
  const standIn = await startStandIn({});
  const served = process.env.PAGE_URL ? null : await servePage(process.env.PAGE_FOLDER || 'dist');
  const pageUrl = process.env.PAGE_URL ?? served?.url ?? '';
  const browser: Browser = await chromium.launch({
    executablePath: findChromium(),
    args: ['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream', '--disable-background-networking'],
  });

  const stage: Stage = {
    standIn,
    pageUrl,
    async control(call, body) {
      const response = await fetch(`${standIn.url}/control/${call}`, {
        method: 'POST',
        headers: { 'content-type': 'application/json' },
        body: JSON.stringify(body ?? {}),
      });
      if (!response.ok) throw new Error(`control/${call}: ${response.status} ${await response.text()}`);
      return response.status === 204 ? null : response.json();
    },
    async countCalls(method, path) {
      const response = await fetch(`${standIn.url}/control/requests`);
      const calls = (await response.json()) as { method: string; path: string }[];
      return calls.filter((call) => call.method === method && pathPattern(path).test(call.path)).length;
    },
    async openPhone(options = {}) {
      const { locale = 'en-GB', launch, hasTestClock, width = 390, height = 844, url = pageUrl } = options;
      const context = await browser.newContext({
        viewport: { width, height },
        deviceScaleFactor: 2,
        hasTouch: true,
        isMobile: true,
        locale,
        ...options.context,
      });
      // The compiler of these scripts marks functions with their names, by a helper that the page lacks.
      await context.addInitScript('window.__name = (named) => named');
      await context.addInitScript(
        ([standInUrl, lookupAppKey, phoneLaunch]) => {
          window.standInUrl = standInUrl;
          window.lookupAppKey = lookupAppKey;
          window.phoneLaunch = phoneLaunch;
        },
        [standIn.url, process.env.EXPO_PUBLIC_LOOKUP_APP_KEY, launch] as const,
      );
      if (options.skipsSplash) await context.addInitScript(skipSplash);
      // The app finds these values when it starts for the first time, and what it has made of them at a reload.
      const storage = JSON.stringify(await prepareStorage(standIn.url, options));
      await context.addInitScript(`
        if (window === window.top && location.protocol.startsWith('http') && !localStorage.getItem('prepared')) {
          localStorage.setItem('prepared', 'yes');
          (${writeStorage})(${storage});
        }
      `);
      const page = await context.newPage();
      const complaints: string[] = [];
      page.on('pageerror', (error) => complaints.push(String(error)));
      page.on('console', (line) => {
        // The browser itself reports every refused call, and a connection that was given up early; the app decides what
        // that means.
        const isRefusal = /^Failed to load resource|closed before the connection is established/.test(line.text());
        // The development page warns of the callbacks that the camera screens are opened with.
        const isCallback = line.text().startsWith('Non-serializable values were found in the navigation state');
        if (['error', 'warning'].includes(line.type()) && !isRefusal && !isCallback) complaints.push(line.text());
      });
      if (hasTestClock) await page.clock.install();
      const phone = { page, context, complaints };
      onOpened?.(phone);
      await page.goto(url);
      return phone;
    },
    async openPhoneOf(username, { pin, ...options } = {}) {
      const phone = await stage.openPhone({ skipsSplash: true, ...options, signedInAs: { username, pin } });
      if (pin) await phone.page.getByLabel('PIN').pressSequentially(pin);
      await phone.page.getByRole('tab').first().waitFor();
      return phone;
    },
    async close() {
      await browser.close();
      served?.close();
      await standIn.close();
    },
  };
  return stage;
}

/** Runs in the page before the app, whose first timer of two seconds is the splash's. */
function skipSplash() {
  const { setTimeout } = window;
  window.setTimeout = ((run: () => void, ms?: number, ...values: unknown[]) => {
    if (ms !== 2000) return setTimeout(run, ms, ...values);
    window.setTimeout = setTimeout;
    return setTimeout(run, 0, ...values);
  }) as typeof setTimeout;
}

/** In the path, `*` stands for any one part. */
const pathPattern = (path: string) => new RegExp(`^${path.replaceAll('*', '[^/]+')}$`);

/**
 * Lets the calls of this path reach the back end, and loses their answers. The stand-in's rule `drop` cannot lose a
 * single one: it breaks the connection, and the browser then sends the call again by itself.
 */
export async function loseAnswers(
  page: Page,
  path: string,
  { method = '*', times = Number.POSITIVE_INFINITY } = {},
): Promise<void> {
  let left = times;
  await page.route(
    ({ pathname }) => pathPattern(path).test(pathname),
    async (route) => {
      if (left === 0 || ![route.request().method(), '*'].includes(method)) return route.fallback();
      left -= 1;
      await route.fetch();
      await route.abort();
    },
  );
}

// What a test looks for on a page, or in a part of one. A text is the whole name, a pattern any part of it.

type Place = Pick<Page | Locator, 'getByRole'>;

export const button = (place: Place, name: string | RegExp) => place.getByRole('button', { name, exact: true });
export const heading = (place: Place, name: string | RegExp) => place.getByRole('heading', { name, exact: true });
export const tab = (place: Place, name: string | RegExp) => place.getByRole('tab', { name, exact: true });
export const field = (place: Place, name: string | RegExp) => place.getByRole('textbox', { name, exact: true });

/** Opens a page of the app; its parameters are those of `src/navigation/routeParams.ts`. */
export const openRoute = (page: Page, route: string, params?: object): Promise<void> =>
  page.evaluate(([name, given]) => window.phone.navigate(name, given), [route, params] as const);

/**
 * Presses the phone's own back button. False when the app leaves it to the phone. Something that has just come by itself
 * would take the press; where the page's clock stands, it is not waited for.
 */
export async function pressBack(page: Page): Promise<boolean> {
  await page
    .getByTestId('deaf-second')
    .waitFor({ state: 'detached', timeout: 2000 })
    .catch(() => {});
  return page.evaluate(() => window.phone.back());
}

/** Puts the phone away and takes it up again, by the page's clock so many minutes later. */
export const putAway = (page: Page, minutes = 0): Promise<void> =>
  page.evaluate((ms) => {
    const now = Date.now;
    window.phone.background();
    if (ms > 0) Date.now = () => now() + ms;
    window.phone.foreground();
  }, minutes * 60_000);

/** Everything that the page's origin keeps: databases, storages, caches and cookies, as one text. */
export async function everythingKept(page: Page): Promise<string> {
  return page.evaluate(async () => {
    const done = <Result>(request: IDBRequest<Result>) =>
      new Promise<Result>((resolve, reject) => {
        request.onsuccess = () => resolve(request.result);
        request.onerror = () => reject(request.error);
      });
    // Bytes are read as text, too.
    const write = (_: string, value: unknown) =>
      ArrayBuffer.isView(value) || value instanceof ArrayBuffer ? new TextDecoder('latin1').decode(value) : value;

    const kept: unknown[] = [{ ...localStorage }, { ...sessionStorage }, document.cookie];
    for (const { name = '' } of await indexedDB.databases()) {
      const database = await done(indexedDB.open(name));
      for (const store of database.objectStoreNames) {
        const content = database.transaction(store).objectStore(store);
        kept.push(name, await done(content.getAllKeys()), await done(content.getAll()));
      }
      database.close();
    }
    for (const name of await caches.keys()) {
      for (const { url } of await (await caches.open(name)).keys()) kept.push(url);
    }
    return JSON.stringify(kept, write);
  });
}

/** A text of the main app's, whichever language the page speaks. */
const inAnyLanguage = (key: string): RegExp =>
  new RegExp(
    `^(${Object.values(mainDictionary)
      .map((texts) => texts[key] ?? key)
      .join('|')})$`,
  );

/** Signs in as one of the demo people, from the first page. */
export async function signIn(page: Page, username: string, password = DEMO_PASSWORD): Promise<void> {
  await button(page, inAnyLanguage('onboarding.log_in')).click();
  await page.locator('input[type=email]').fill(`${username}@example.com`);
  await page.locator('input[type=password]').fill(password);
  await button(page, inAnyLanguage('onboarding.log_in_2')).click();
}

/** The PIN of everybody who sets one in a test. */
export const PIN = '2580';

/** Types the PIN into the page with this title. */
export async function enterPin(page: Page, title: string): Promise<void> {
  await heading(page, title).waitFor();
  await page.getByLabel('PIN').pressSequentially(PIN);
}

/** From a first start through every gate: language, disclaimer, sign-in and a new PIN. */
export async function passFirstStart(page: Page, username: string): Promise<void> {
  for (const name of ['Continue', 'I confirm and accept']) await button(page, name).click();
  await signIn(page, username);
  await enterPin(page, 'Set a PIN');
  await enterPin(page, 'Confirm your PIN');
}

const axe = createRequire(import.meta.url).resolve('axe-core/axe.min.js');

/**
 * Finds nothing that a person who cannot see the screen would stumble over. The two colour sets are fixed, so contrast
 * is left out.
 */
export async function assertAccessible(page: Page, message?: string): Promise<void> {
  await page.addScriptTag({ content: await readFile(axe, 'utf8') });
  const faults = await page.evaluate(async () => {
    // @ts-expect-error: the scanner brings its own global name.
    const { violations } = await window.axe.run(document, { rules: { 'color-contrast': { enabled: false } } });
    const serious = violations.filter(({ impact }: { impact: string }) => ['serious', 'critical'].includes(impact));
    return serious.map(
      ({ id, nodes }: { id: string; nodes: { html: string }[] }) =>
        `${id}: ${nodes.map(({ html }) => html.slice(0, 160)).join(' | ')}`,
    );
  });
  assert.deepEqual(faults, [], message);
}

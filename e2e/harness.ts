import assert from 'node:assert/strict';
import { createHash, randomBytes } from 'node:crypto';
import { readFile } from 'node:fs/promises';
import { createRequire } from 'node:module';
import { type Browser, type BrowserContext, type BrowserContextOptions, chromium, type Page } from 'playwright-core';
import { mainDictionary } from '../src/i18n/dictionaries/index.ts';
import type { PhoneLaunch } from '../src/platform/phone.web.ts';
import type {} from '../src/platform/standIn.web.ts';
import { DEMO_PASSWORD } from '../standin/seed.ts';
import { type StandIn, startStandIn } from '../standin/server.ts';
import { findChromium } from './chromium.ts';
import { servePage } from './pageServer.ts';

export interface PhoneOptions {
  /** The browser's language tag, as the phone's own would be. */
  locale?: string;
  mode?: 'light' | 'dark';
  launch?: PhoneLaunch;
  /** A phone on which the app has never run: every gate of a first start is up, and the app lock is on. */
  isFirstStart?: boolean;
  /** Starts signed in as this demo person; with a PIN, the app lock is on. */
  signedInAs?: { username: string; pin?: string };
  /** The page's clock can be put forward from its first moment on. */
  hasTestClock?: boolean;
  width?: number;
  context?: BrowserContextOptions;
}

export interface Phone {
  page: Page;
  context: BrowserContext;
  /** What the page printed as an error or threw. A test ends by finding it empty. */
  complaints: string[];
}

export interface Stage {
  standIn: StandIn;
  /** Steers the stand-in back end: `control('push', { username, data })`. */
  control(call: string, body?: object): Promise<unknown>;
  /** How often the back end was asked for this since the last reset. In the path, `*` stands for any one part. */
  countCalls(method: string, path: string): Promise<number>;
  /** A browser window that plays a phone of its own, at the app's first page. */
  openPhone(options?: PhoneOptions): Promise<Phone>;
  close(): Promise<void>;
}

/** What a phone holds whose owner has picked a language, accepted the disclaimer and switched the app lock off. */
const PAST_THE_GATES = {
  'lang.picked': '1',
  kestrava_disclaimer_acceptance: JSON.stringify({ version: 99, code: 99999 }),
  caveo_biometric_lock_enabled: 'false',
};

/**
 * Starts what a browser test needs: a stand-in back end, the exported page and a browser.
 * `PAGE_FOLDER` names where the page was exported to, if not `dist`; `PAGE_URL` a running page instead, such as the
 * development server's.
 */
export async function setStage(): Promise<Stage> {
  // Any key will do for the stand-in's lookup gateway; the source code has none.
  process.env.EXPO_PUBLIC_LOOKUP_APP_KEY ??= randomBytes(32).toString('hex');
  const standIn = await startStandIn({});
  const served = process.env.PAGE_URL ? null : await servePage(process.env.PAGE_FOLDER || 'dist');
  const url = process.env.PAGE_URL ?? served?.url ?? '';
  const browser: Browser = await chromium.launch({
    executablePath: findChromium(),
    args: ['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream', '--disable-background-networking'],
  });

  return {
    standIn,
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
      const wanted = new RegExp(`^${path.replaceAll('*', '[^/]+')}$`);
      return calls.filter((call) => call.method === method && wanted.test(call.path)).length;
    },
    async openPhone(options = {}) {
      const { locale = 'en-GB', mode, launch, isFirstStart, signedInAs, hasTestClock, width = 390 } = options;
      const context = await browser.newContext({
        viewport: { width, height: 844 },
        deviceScaleFactor: 2,
        hasTouch: true,
        isMobile: true,
        locale,
        ...options.context,
      });
      await context.addInitScript(
        ([standInUrl, lookupAppKey, phoneLaunch]) => {
          window.standInUrl = standInUrl;
          window.lookupAppKey = lookupAppKey;
          window.phoneLaunch = phoneLaunch;
        },
        [standIn.url, process.env.EXPO_PUBLIC_LOOKUP_APP_KEY, launch] as const,
      );
      const session = signedInAs && (await sessionOf(standIn.url, signedInAs));
      await context.addInitScript(storeValues, {
        'kestrava values': {
          ...(!isFirstStart && PAST_THE_GATES),
          ...(mode && { kestrava_mode: mode }),
          ...session?.values,
        },
        ...(session && { 'kestrava-credentials entries': session.secrets }),
      });
      const page = await context.newPage();
      const complaints: string[] = [];
      page.on('pageerror', (error) => complaints.push(String(error)));
      page.on('console', (line) => {
        // The browser itself reports every refused call; the app decides what that means.
        const isRefusal = line.text().startsWith('Failed to load resource');
        // The development page warns of the callbacks that the camera screens are opened with.
        const isCallback = line.text().startsWith('Non-serializable values were found in the navigation state');
        if (['error', 'warning'].includes(line.type()) && !isRefusal && !isCallback) complaints.push(line.text());
      });
      if (hasTestClock) await page.clock.install();
      await page.goto(url);
      return { page, context, complaints };
    },
    async close() {
      await browser.close();
      served?.close();
      await standIn.close();
    },
  };
}

/** What a phone holds while this person is signed in on it. */
async function sessionOf(backEnd: string, { username, pin }: { username: string; pin?: string }) {
  const response = await fetch(`${backEnd}/auth/login`, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify({ email: `${username}@example.com`, password: DEMO_PASSWORD }),
  });
  const { accessToken, refreshToken, user } = (await response.json()) as Record<
    'accessToken' | 'refreshToken',
    string
  > & {
    user: { id: string };
  };
  const secret = (password: string) => ({ username: 'test', password, biometric: false });
  const hash = createHash('sha256').update(`salt${pin}`).digest('hex');
  return {
    values: { caveo_user: JSON.stringify(user), ...(pin && { caveo_biometric_lock_enabled: 'true' }) },
    secrets: {
      caveo_session: secret(accessToken),
      caveo_refresh: secret(refreshToken),
      ...(pin && { [`caveo_pin_${user.id}`]: secret(JSON.stringify({ salt: 'salt', hash })) }),
    },
  };
}

/**
 * Runs in the page before the app does, which therefore finds these values; once only, not at a reload. They stand by
 * database and store.
 */
function storeValues(stores: Record<string, Record<string, unknown>>) {
  // Frames inside the page are left out: the browser may refuse them access to storage.
  if (window !== window.top || !location.protocol.startsWith('http') || localStorage.getItem('prepared')) return;
  localStorage.setItem('prepared', 'yes');
  for (const [place, values] of Object.entries(stores)) {
    const [database = '', store = ''] = place.split(' ');
    const open = indexedDB.open(database);
    open.onupgradeneeded = () => open.result.createObjectStore(store);
    open.onsuccess = () => {
      const write = open.result.transaction(store, 'readwrite');
      for (const [key, value] of Object.entries(values)) write.objectStore(store).put(value, key);
      write.oncomplete = () => open.result.close();
    };
  }
}

/** A text of the main app's, whichever language the page speaks. */
const inAnyLanguage = (key: string): RegExp =>
  new RegExp(
    `^(${Object.values(mainDictionary)
      .map((texts) => texts[key] ?? key)
      .join('|')})$`,
  );

/** Signs in as one of the demo people, from the first page. */
export async function signIn(page: Page, username: string): Promise<void> {
  await page.getByRole('button', { name: inAnyLanguage('onboarding.log_in') }).click();
  await page.locator('input[type=email]').fill(`${username}@example.com`);
  await page.locator('input[type=password]').fill(DEMO_PASSWORD);
  await page.getByRole('button', { name: inAnyLanguage('onboarding.log_in_2') }).click();
}

/** Types the tests' PIN into the page with this title. */
export async function enterPin(page: Page, title: string): Promise<void> {
  await page.getByRole('heading', { name: title }).waitFor();
  await page.getByLabel('PIN').pressSequentially('2580');
}

/** From a first start through every gate: language, disclaimer, sign-in and a new PIN. */
export async function passFirstStart(page: Page, username: string): Promise<void> {
  for (const name of ['Continue', 'I confirm and accept']) await page.getByRole('button', { name }).click();
  await signIn(page, username);
  await enterPin(page, 'Set a PIN');
  await enterPin(page, 'Confirm your PIN');
}

const axe = createRequire(import.meta.url).resolve('axe-core/axe.min.js');

/**
 * What a person who cannot see the screen would stumble over. The two colour sets are fixed, so contrast is left out.
 */
export async function accessibilityFaults(page: Page): Promise<string[]> {
  await page.addScriptTag({ content: await readFile(axe, 'utf8') });
  return page.evaluate(async () => {
    // @ts-expect-error: the scanner brings its own global name.
    const { violations } = await window.axe.run(document, { rules: { 'color-contrast': { enabled: false } } });
    const serious = violations.filter(({ impact }: { impact: string }) => ['serious', 'critical'].includes(impact));
    return serious.map(
      ({ id, nodes }: { id: string; nodes: { html: string }[] }) =>
        `${id}: ${nodes.map(({ html }) => html.slice(0, 160)).join(' | ')}`,
    );
  });
}

/** Closes these phones; the page that each shows must be accessible, and none may have printed an error. */
export async function end(...phones: Phone[]): Promise<void> {
  for (const { page, complaints, context } of phones) {
    assert.deepEqual(await accessibilityFaults(page), []);
    assert.deepEqual(complaints, []);
    await context.close();
  }
}

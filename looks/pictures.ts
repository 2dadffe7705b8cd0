import { mkdirSync } from 'node:fs';
import { dirname, join } from 'node:path';
import type { Page } from 'playwright-core';
import type { Phone, Stage } from '../e2e/harness.ts';
import { type State, startTour, type Tour } from './tour.ts';

export const FOLDER = 'shots';

export interface Look {
  mode: 'dark' | 'light';
  language: string;
  /** In percent. */
  letters: number;
}

export const nameOf = ({ mode, language, letters }: Look) =>
  [mode === 'dark' ? 'night' : 'day', language !== 'en' && language, letters !== 100 && `letters${letters}`]
    .filter(Boolean)
    .join('-');

interface Shooting {
  stage: Stage;
  name: string;
  state: State;
  appearance: Look;
  /** Width and height. The phone is opened with the first. */
  sizes: [number, number][];
  /** Another form of the app's page. */
  url?: string;
}

/** The welcome pages of the sub-apps, with their rules, would come before all others. */
const RULES_ACCEPTED = {
  'kestrava values': Object.fromEntries(
    ['caveo', 'ovelo', 'escorts', 'arrangements', 'creator'].map((name) => [
      `kestrava_welcome_${name}`,
      JSON.stringify({ version: 99, code: 99999 }),
    ]),
  ),
};

/** Waits until nothing on the page has changed for a moment; what keeps moving is given three seconds. */
const settle = (page: Page) =>
  page.evaluate(
    () =>
      new Promise<void>((resolve) => {
        const finish = () => {
          observer.disconnect();
          resolve();
        };
        let quiet = setTimeout(finish, 350);
        const observer = new MutationObserver(() => {
          clearTimeout(quiet);
          quiet = setTimeout(finish, 350);
        });
        observer.observe(document, { subtree: true, childList: true, attributes: true, characterData: true });
        setTimeout(finish, 3000);
      }),
  );

/** Leads a new phone to the state, and takes its pictures there and on the way. */
export async function takePictures({ stage, name, state, appearance, sizes, url }: Shooting): Promise<void> {
  await stage.control('reset');
  const { as = 'marisol', steps } = state;
  const [[width, height] = [390, 844]] = sizes;
  const options = {
    width,
    height,
    locale: appearance.language,
    mode: appearance.mode,
    url,
    skipsSplash: true,
    holds: RULES_ACCEPTED,
    ...state.phone,
  };
  const phones: Phone[] = [];

  const begin = async (opened: Promise<Phone>) => {
    const phone = await opened;
    phones.push(phone);
    const { page } = phone;
    page.setDefaultTimeout(8000);
    // The splash has nothing to press.
    await page.locator('button, input, [role=button], [role=radio]').first().waitFor();

    const look = async (part?: string) => {
      for (const [width, height] of sizes) {
        if (sizes.length > 1) await page.setViewportSize({ width, height });
        await settle(page);
        const file = `${name}${part ? `-${part}` : ''}.${nameOf(appearance)}-${width}x${height}.png`;
        mkdirSync(dirname(join(FOLDER, file)), { recursive: true });
        await page.screenshot({ path: join(FOLDER, file) });
      }
      if (sizes.length > 1) await page.setViewportSize({ width, height });
    };
    const meet: Tour['meet'] = (username) => begin(stage.openPhoneOf(username, options));
    return startTour(page, { stage, look, meet });
  };

  try {
    const tour = await begin(as ? stage.openPhoneOf(as, options) : stage.openPhone(options));
    try {
      await steps?.(tour);
    } finally {
      // Where a step has failed, the picture shows why.
      await tour.look('');
    }
  } finally {
    await Promise.all(phones.map(({ context }) => context.close()));
  }
}

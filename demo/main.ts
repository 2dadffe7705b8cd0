import { setTimeout as wait } from 'node:timers/promises';
import { DEMO_SIGN_INS } from '../standin/seed.ts';
import { startStandIn } from '../standin/server.ts';
import { startDemo } from './server.ts';

// The stand-in back end and the page with the two phones, for the development server at `PAGE_URL`.

const { PORT, PAGE_URL = '', STAND_IN_PORT, EXPO_PUBLIC_LOOKUP_APP_KEY } = process.env;

const { port, world } = await startStandIn({ port: Number(STAND_IN_PORT), quiet: false });
const demo = await startDemo({
  pageUrl: PAGE_URL,
  standInUrl: `http://localhost:${port}`,
  lookupAppKey: EXPO_PUBLIC_LOOKUP_APP_KEY,
  port: Number(PORT),
});

/** The first call has the development server build the app, which takes a while. */
async function pageIsBuilt(): Promise<void> {
  const page = await fetch(PAGE_URL).catch(() => null);
  if (!page) return wait(200).then(pageIsBuilt);
  const script = /<script src="([^"]+)"/.exec(await page.text())?.[1] ?? '';
  await (await fetch(new URL(script, PAGE_URL))).arrayBuffer();
}

await pageIsBuilt();
world.log(`\nKestrava: ${demo.url}\n\nTo sign in by hand, each with the password ${DEMO_SIGN_INS[0]?.password}:`);
for (const { email, note } of DEMO_SIGN_INS) world.log(`  ${email.padEnd(22)}${note}`);
world.log('');

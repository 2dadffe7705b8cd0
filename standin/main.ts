import { DEMO_SIGN_INS } from './seed.ts';
import { startStandIn } from './server.ts';

const { url, world } = await startStandIn({ port: Number(process.env.PORT ?? 8787), quiet: false });
world.log(`Stand-in back end: ${url}`);
for (const { email, password, note } of DEMO_SIGN_INS) world.log(`  ${email}  ${password}  (${note})`);

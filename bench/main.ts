import { benchCrypto } from './crypto.ts';
import { benchPage, benchSizes } from './page.ts';
import { benchRecords } from './records.ts';

benchSizes();
await benchPage();
await benchRecords();
await benchCrypto();

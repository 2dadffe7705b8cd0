/*
 * Runs the benchmarks one after another, each awaited before the next begins, so that they do not
 * take processor time from each other.
 */
import { benchBoards } from './boards.ts';
import { benchChats } from './chats.ts';
import { benchCrypto } from './crypto.ts';
import { benchHandbook } from './handbook.ts';
import { benchMessenger } from './messenger.ts';
import { benchPage, benchSizes } from './page.ts';
import { benchRecords } from './records.ts';
import { benchTabs } from './tabs.ts';

benchSizes();
await benchPage();
await benchTabs();
await benchBoards();
await benchMessenger();
await benchHandbook();
await benchRecords();
await benchChats();
await benchCrypto();

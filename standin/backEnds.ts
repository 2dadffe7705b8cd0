import type { CreateBackEnd } from './backEnd.ts';
import { BOARDS } from './boards/index.ts';
import { createCaveo } from './caveo/index.ts';
import { createEscorts } from './escorts/index.ts';
import { createGuide } from './guide/index.ts';
import { createHandbook } from './handbook/index.ts';
import { MAIN_API } from './main-api/index.ts';
import { createMessenger } from './messenger/index.ts';
import { createSafety } from './safety/index.ts';
import { createShop } from './shop/index.ts';
import { createSignup } from './signup/index.ts';

/** Every back end that the stand-in plays. */
export const BACK_ENDS: CreateBackEnd[] = [
  ...MAIN_API,
  createSignup,
  createSafety,
  createCaveo,
  createMessenger,
  ...BOARDS,
  createEscorts,
  createShop,
  createHandbook,
  createGuide,
];

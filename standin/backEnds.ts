import type { CreateBackEnd } from './backEnd.ts';
import { MAIN_API } from './main-api/index.ts';
import { createMessenger } from './messenger/index.ts';
import { createSafety } from './safety/index.ts';

/** Every back end that the stand-in plays. */
export const BACK_ENDS: CreateBackEnd[] = [...MAIN_API, createSafety, createMessenger];

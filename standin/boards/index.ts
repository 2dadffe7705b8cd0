import type { CreateBackEnd } from '../backEnd.ts';
import { createShoutBoard } from './shoutBoard.ts';

export const BOARDS: CreateBackEnd[] = [createShoutBoard];

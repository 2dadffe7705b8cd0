import type { CreateBackEnd } from '../backEnd.ts';
import { createShoutBoard } from './shoutBoard.ts';
import { createStories } from './storyService.ts';

export const BOARDS: CreateBackEnd[] = [createShoutBoard, createStories];

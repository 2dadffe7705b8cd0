/*
 * Gathers the guide texts into one record, keyed by language code.
 */
import type { GuideText } from '../text.ts';
import { en } from './en.ts';
import { es } from './es.ts';
import { pt } from './pt.ts';
import { th } from './th.ts';

/**
 * The tour maker walks these keys in this order and uses each as a file name, so `pt` becomes
 * pt.webm. A key added here therefore adds one more film, spoken by the voice of the same name
 * unless the tour's voice table lists another.
 */
export const GUIDE_TEXTS: Record<string, GuideText> = { en, pt, es, th };

import { DAY } from '../clock.ts';

export const TYPES = ['stay', 'partner', 'ask'] as const;

export interface Shout {
  id: string;
  posterId: string;
  type: (typeof TYPES)[number];
  headline: string;
  note: string;
  offering: boolean | null;
  area?: string;
  state: 'live' | 'waiting' | 'rejected' | 'expired' | 'taken_down';
  rejectionReason?: string;
  createdAt: number;
  /** Counts from when it goes up. */
  expiresAt: number;
}

export const LIFE = 7 * DAY;

import type { People } from './people.ts';

const RESERVED = [
  'admin',
  'caveo',
  'help',
  'kestrava',
  'messages',
  'moderator',
  'official',
  'ovelo',
  'staff',
  'support',
  'vendry',
];

export type HandleStatus = 'available' | 'taken' | 'reserved' | 'invalid';

export function handleStatus(handle: string, people: People): HandleStatus {
  if (handle.length < 3 || handle.length > 20 || !/^[a-z][a-z0-9]*(_[a-z0-9]+)*$/.test(handle)) return 'invalid';
  if (RESERVED.includes(handle)) return 'reserved';
  return people.byUsername(handle) ? 'taken' : 'available';
}

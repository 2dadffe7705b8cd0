import type { RouteName } from '../pages';
import type { Thing } from '../precedence';

/** What can be in front. */
export const FRONTS = {
  page: { level: 'page' },
  pinSetUp: { level: 'page' },
  call: { level: 'call' },
  safety: { level: 'safety' },
  update: { level: 'update' },
  renewalLock: { level: 'update' },
  lock: { level: 'lock' },
} as const satisfies Record<string, Thing>;

/** What can come while something else is in front. */
export const COMERS = {
  alarm: { level: 'safety' },
  nudge: { level: 'safety' },
  call: { level: 'call' },
  invitation: { level: 'page' },
  tappedAlarm: { level: 'safety', asked: true },
  tappedPage: { level: 'page', asked: true },
  update: { level: 'update' },
  renewalLock: { level: 'update' },
  lock: { level: 'lock' },
} as const satisfies Record<string, Thing>;

type Pair = [comes: keyof typeof COMERS, inFront: keyof typeof FRONTS, does: 'opens' | 'beneath' | 'waits'];

/**
 * The order of precedence, pair by pair. "beneath": it opens in the stack, under the layer that is in front. Pairs of
 * two gates are left out: `gateFor` orders them.
 */
export const PAIRS: Pair[] = [
  ['alarm', 'page', 'opens'],
  ['alarm', 'pinSetUp', 'opens'],
  ['alarm', 'call', 'opens'],
  ['alarm', 'safety', 'waits'],
  ['alarm', 'update', 'opens'],
  ['alarm', 'renewalLock', 'opens'],
  ['alarm', 'lock', 'waits'],

  ['nudge', 'page', 'opens'],
  ['nudge', 'pinSetUp', 'opens'],
  ['nudge', 'call', 'opens'],
  ['nudge', 'safety', 'waits'],
  ['nudge', 'update', 'opens'],
  ['nudge', 'renewalLock', 'opens'],
  ['nudge', 'lock', 'waits'],

  ['call', 'page', 'opens'],
  ['call', 'pinSetUp', 'opens'],
  ['call', 'call', 'waits'],
  ['call', 'safety', 'waits'],
  ['call', 'update', 'opens'],
  ['call', 'renewalLock', 'opens'],
  ['call', 'lock', 'waits'],

  ['invitation', 'page', 'opens'],
  ['invitation', 'pinSetUp', 'beneath'],
  ['invitation', 'call', 'waits'],
  ['invitation', 'safety', 'waits'],
  ['invitation', 'update', 'waits'],
  ['invitation', 'renewalLock', 'waits'],
  ['invitation', 'lock', 'waits'],

  ['tappedAlarm', 'page', 'opens'],
  ['tappedAlarm', 'pinSetUp', 'opens'],
  ['tappedAlarm', 'call', 'opens'],
  ['tappedAlarm', 'safety', 'opens'],
  ['tappedAlarm', 'update', 'opens'],
  ['tappedAlarm', 'renewalLock', 'opens'],
  ['tappedAlarm', 'lock', 'waits'],

  ['tappedPage', 'page', 'opens'],
  ['tappedPage', 'pinSetUp', 'opens'],
  ['tappedPage', 'call', 'opens'],
  ['tappedPage', 'safety', 'opens'],
  ['tappedPage', 'update', 'waits'],
  ['tappedPage', 'renewalLock', 'waits'],
  ['tappedPage', 'lock', 'waits'],

  ['update', 'page', 'opens'],
  ['update', 'pinSetUp', 'opens'],
  ['update', 'call', 'waits'],
  ['update', 'safety', 'waits'],

  ['renewalLock', 'page', 'opens'],
  ['renewalLock', 'pinSetUp', 'opens'],
  ['renewalLock', 'call', 'waits'],
  ['renewalLock', 'safety', 'waits'],

  ['lock', 'page', 'opens'],
  ['lock', 'pinSetUp', 'opens'],
  ['lock', 'call', 'opens'],
  ['lock', 'safety', 'opens'],
];

/** The pages that nothing covers unless she asks for it. Every other page gives way to everything. */
export const SAFETY_PAGES: RouteName[] = [
  'CheckinArmed',
  'NineNineNine',
  'AlarmTruth',
  'AlarmAlert',
  'AlarmPress',
  'AlarmCountdown',
  'Nudge',
];

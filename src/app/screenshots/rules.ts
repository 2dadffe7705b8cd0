import type { ScreenshotAllowance } from '#/api/launcher';
import type { RouteName } from '../routeNames';

/** Kept free from protection whatever the account may do. */
const ALWAYS_SCREENSHOT_ROUTES: readonly RouteName[] = ['Shop'];

/** The pages that an allowance for one sub-app opens. */
const SCREENSHOT_ROUTES: Record<string, readonly RouteName[]> = {
  caveo: [
    'Search',
    'CaveoTextsCalls',
    'CaveoShareResult',
    'ReportForm',
    'GreenFlagForm',
    'Profile',
    'ReportDetail',
    'ViewAllReports',
    'ViewAllSearches',
    'About',
    'Faq',
  ],
  ovelo: ['Ovelo', 'OveloCompose', 'OveloMyPosts', 'OveloMy', 'OveloAbout', 'OveloFaq'],
  escorts: [
    'Escorts',
    'EscortsBrowse',
    'EscortsApplication',
    'EscortsSetup',
    'EscortsAboutYou',
    'EscortsDistrict',
    'EscortsOffer',
    'EscortsRates',
    'EscortsPause',
    'EscortsCounts',
    'EscortsContact',
    'EscortsAvailability',
    'EscortsMedia',
    'EscortsMy',
    'EscortsAbout',
    'EscortsFaq',
    'EscortsEnquiries',
    'EscortsThread',
  ],
  shout: ['Shout', 'ShoutPost', 'ShoutCompose', 'ShoutMine'],
  the_code: ['TheCode'],
  checkin: ['CheckinLog', 'CheckinArmed', 'YourThree', 'CircleInvitation'],
};

export const ROUTE_SCREENSHOT_APP: Partial<Record<RouteName, string>> = Object.fromEntries(
  Object.entries(SCREENSHOT_ROUTES).flatMap(([app, routes]) => routes.map((route) => [route, app])),
);

/** Why the page in front may be captured at this moment, or null when it may not. */
export function screenshotAllowedFor(
  route: RouteName | null | undefined,
  overlayVisible: boolean,
  allowances: readonly ScreenshotAllowance[],
  now = Date.now(),
): 'always' | ScreenshotAllowance | null {
  if (!overlayVisible && route && ALWAYS_SCREENSHOT_ROUTES.includes(route)) return 'always';
  const app = overlayVisible ? 'messages' : route && ROUTE_SCREENSHOT_APP[route];
  return allowances.find(({ app_key, until }) => app_key === app && Date.parse(until) > now) ?? null;
}

/** An allowance is withdrawn this long after its end. */
const LAPSE_GRACE_MS = 500;
/** A timer cannot wait longer. */
const LONGEST_DELAY_MS = 2147483000;

/** How long to wait before withdrawing what ends at `until`; not a number when that cannot be read. */
export const lapseDelay = (until: string, now = Date.now()): number =>
  Math.min(Date.parse(until) - now + LAPSE_GRACE_MS, LONGEST_DELAY_MS);

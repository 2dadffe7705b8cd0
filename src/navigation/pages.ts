/** The tabs of the bar. */
export type HomeTab = 'apps' | 'shout' | 'messages' | 'thecode' | 'account';

interface PageFacts {
  /** How much it weighs in front (`order.ts`). What weighs "urgent" opens without a session, too. */
  weight?: 'safety' | 'urgent';
  /** The tab that is marked while the page is in front. Without one the page has no tab bar. */
  tab?: HomeTab;
  /** The sub-app whose allowance lifts the screenshot protection; "always" where there is none. */
  screenshots?: string;
  /** What the back end knows the page by, where that is not its route's name. */
  presence?: string;
  /** The sub-app whose welcome page comes first; until it is accepted there is no tab bar. */
  welcome?: 'arrangements' | 'creator';
  /** The sub-app's own colours, dark by day, too. */
  palette?: 'arrangements' | 'creator' | 'playrooms';
  /** The parameter by which two pages of one route are told apart; each then stands in the stack by itself. */
  distinctBy?: string;
}

const page = {} satisfies PageFacts;
const account = { tab: 'account' } satisfies PageFacts;
const caveo = { screenshots: 'caveo' } satisfies PageFacts;
const ovelo = { screenshots: 'ovelo' } satisfies PageFacts;
const escorts = { screenshots: 'escorts' } satisfies PageFacts;
const shout = { screenshots: 'shout' } satisfies PageFacts;
const checkin = { screenshots: 'checkin' } satisfies PageFacts;
const safety = { weight: 'safety' } satisfies PageFacts;
const urgent = { weight: 'urgent' } satisfies PageFacts;

/**
 * Every page outside the messenger, in the order of registration, with all that the rest of the app has to know of it.
 * A name, once given, does not change.
 */
const PAGES = {
  Onboarding: page,
  SignupV2: page,
  Launcher: { tab: 'apps' },
  Account: account,
  Security: account,
  ChangePassword: account,
  LegalSupport: account,
  AccountComingSoon: account,
  AboutKestrava: account,
  FollowKestrava: account,
  UserGuide: account,
  FullGuide: account,
  TourPlayer: page,
  TheCode: { tab: 'thecode', screenshots: 'the_code' },
  Shout: { ...shout, tab: 'shout' },
  ShoutPost: shout,
  ShoutCompose: shout,
  ShoutMine: { ...shout, presence: 'shout:mine' },
  Playroom: { ...account, palette: 'playrooms' },
  Notifications: account,
  NotificationSettings: account,
  Devices: account,
  Ovelo: ovelo,
  OveloCompose: ovelo,
  OveloMyPosts: { ...ovelo, presence: 'ovelo:mine' },
  OveloMy: { ...ovelo, presence: 'ovelo:mine' },
  OveloAbout: ovelo,
  OveloFaq: ovelo,
  Escorts: escorts,
  EscortsBrowse: escorts,
  Arrangements: { welcome: 'arrangements', palette: 'arrangements' },
  Creator: { welcome: 'creator', palette: 'creator', presence: 'creator:earnings' },
  EscortsApplication: escorts,
  EscortsSetup: escorts,
  EscortsAboutYou: escorts,
  EscortsDistrict: escorts,
  EscortsOffer: escorts,
  EscortsRates: escorts,
  EscortsPause: escorts,
  EscortsCounts: escorts,
  EscortsContact: escorts,
  EscortsAvailability: escorts,
  EscortsMedia: escorts,
  EscortsMy: escorts,
  EscortsAbout: escorts,
  EscortsFaq: escorts,
  EscortsEnquiries: { ...escorts, presence: 'escorts:enquiries' },
  EscortsThread: escorts,
  Shop: { screenshots: 'always' },
  Pricing: account,
  Preferences: account,
  CheckinLog: checkin,
  CheckinArmed: { ...checkin, ...safety },
  NineNineNine: urgent,
  YourThree: checkin,
  CircleInvitation: checkin,
  AlarmTruth: urgent,
  AlarmAlert: { ...safety, distinctBy: 'alarmId' },
  AlarmPress: urgent,
  AlarmCountdown: urgent,
  PanicDrill: page,
  Nudge: safety,
  Search: caveo,
  CaveoTextsCalls: caveo,
  CaveoShareResult: caveo,
  ReportForm: caveo,
  GreenFlagForm: caveo,
  Profile: caveo,
  ReportDetail: caveo,
  ViewAllReports: caveo,
  ViewAllSearches: caveo,
  About: caveo,
  Faq: caveo,
  DocumentCapture: page,
  LivenessCapture: page,
} as const satisfies Record<string, PageFacts>;

export type RouteName = keyof typeof PAGES;

export const ROUTE_NAMES = Object.keys(PAGES) as RouteName[];

export const pageFacts = (route: RouteName): PageFacts => PAGES[route];

/** Tells pages of one route apart. Two colleagues who need help at once have a page each, and Back leads to the first. */
export function pageId(route: RouteName, params?: object): string | undefined {
  const { distinctBy } = pageFacts(route);
  return distinctBy && (params as Record<string, string | undefined> | undefined)?.[distinctBy];
}

/** A page as it stands in the stack. */
export interface StandingPage {
  route: RouteName;
  params?: object;
}

export const isSamePage = (one: StandingPage, other: StandingPage): boolean =>
  one.route === other.route && pageId(one.route, one.params) === pageId(other.route, other.params);

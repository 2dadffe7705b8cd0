import { type PhoneOptions, putAway } from '../e2e/harness.ts';
import type { RouteName } from '../src/navigation/pages.ts';
import type { State, Tour } from './tour.ts';
import { inEveryLanguage } from './words.ts';

type States = Record<string, State>;

const MINUTE = 60_000;

/** A page that opens by itself, without anything to load. */
const page = (route: RouteName, params?: object, as?: string): State => ({
  as,
  steps: ({ open }) => open(route, params),
});

/** A page that shows what the back end answers: as it is, while it waits, when it is refused, and without a line. */
const loaded = (name: string, route: RouteName, params?: object, as?: string): States => ({
  [name]: page(route, params, as),
  [`${name}-loading`]: {
    as,
    async steps({ stage, open }) {
      await stage.control('rules', { path: '*', delayMs: MINUTE });
      await open(route, params);
    },
  },
  [`${name}-failed`]: {
    as,
    async steps({ stage, open }) {
      await stage.control('rules', { path: '*', status: 503, body: {} });
      await open(route, params);
    },
  },
  [`${name}-offline`]: {
    as,
    async steps({ page: phone, open }) {
      await phone.context().setOffline(true);
      await open(route, params);
    },
  },
});

/** The same steps with nobody signed in. */
const stranger = (steps?: State['steps'], phone?: PhoneOptions): State => ({ as: null, phone, steps });

const signedInAs = (username: string, pin?: string): PhoneOptions => ({ signedInAs: { username, pin } });

async function startCheckin({ ask, stage, open }: Tour, minutesLater: number) {
  await ask('marisol', 'POST', '/checkin/sessions', { client_label: 'M.', address: '4 Quay Street', minutes: 60 });
  await stage.control('clock', { offsetMs: minutesLater * MINUTE });
  await open('CheckinArmed');
}

const raise = async ({ ask }: Tour, username: string) => {
  const { alarm } = (await ask(username, 'POST', '/alarms', { session_id: null })) as { alarm: { id: string } };
  return alarm.id;
};

/** Every state that a picture is taken of. A name has its family before the slash; each family has its own sheets. */
export const STATES: States = {
  'gates/language': stranger(undefined, { isFirstStart: true }),
  'gates/disclaimer': stranger(({ press }) => press('Continue'), { isFirstStart: true }),
  'gates/lock': stranger(undefined, signedInAs('marisol', '2580')),
  'gates/birth-date': stranger(undefined, signedInAs('rafa')),
  'gates/update': {
    async steps({ page: phone, stage, look }) {
      await stage.control('release', { versionCode: 999 });
      await putAway(phone);
      await look('offered');
      await stage.control('release', { minSupportedCode: 999 });
      await putAway(phone);
    },
  },
  'gates/maintenance': { steps: ({ press }) => press(/^Vendry/) },

  'start/welcome': stranger(),
  'start/sign-in': stranger(async ({ press, type, look }) => {
    await press('Log in');
    await look('empty');
    await type('noor@example.com', 'Email address');
    await type('wrong', 'Password');
    await press('Log in');
  }),
  'start/password': stranger(async ({ press, type, look }) => {
    await press('Log in');
    await press('Forgot password?');
    await look('empty');
    await type('noor@example.com');
    await press('Send reset link');
  }),

  'launcher/home': {},
  'launcher/checkin': { steps: (tour) => startCheckin(tour, 0).then(() => tour.open('Launcher')) },
  'launcher/own-alarm': { steps: (tour) => raise(tour, 'marisol').then(() => putAway(tour.page)) },
  'launcher/offline': {
    async steps({ page: phone }) {
      await phone.context().setOffline(true);
      await putAway(phone);
    },
  },

  ...loaded('safety/three', 'YourThree'),
  'safety/three-empty': page('YourThree', {}, 'imani'),
  ...loaded('safety/invitation', 'CircleInvitation', {}, 'imani'),
  'safety/invitation-none': page('CircleInvitation'),
  'safety/checkin-new': page('CheckinLog'),
  'safety/checkin-nobody': page('CheckinLog', {}, 'imani'),
  'safety/checkin-runs': { steps: (tour) => startCheckin(tour, 0) },
  'safety/checkin-nearly-up': { steps: (tour) => startCheckin(tour, 56) },
  'safety/checkin-up': { steps: (tour) => startCheckin(tour, 60) },
  'safety/nudge': { steps: (tour) => startCheckin(tour, 56).then(() => tour.open('Nudge')) },
  'safety/emergency-card': page('NineNineNine', { address: '4 Quay Street, flat 3' }),
  'safety/drill': {
    async steps({ open, press, look }) {
      await open('PanicDrill');
      await look('first');
      await press('Next');
    },
  },

  'alarm/press': page('AlarmPress'),
  'alarm/countdown': page('AlarmCountdown'),
  'alarm/sent': {
    async steps({ open, hold }) {
      await open('AlarmPress');
      await hold(/./);
    },
  },
  'alarm/not-sent': {
    async steps({ page: phone, open, hold }) {
      await open('AlarmPress');
      await phone.context().setOffline(true);
      await hold(/./);
    },
  },
  'alarm/colleague': {
    as: 'noor',
    steps: async (tour) => tour.open('AlarmAlert', { alarmId: await raise(tour, 'marisol') }),
  },
  'alarm/over': page('AlarmAlert', { alarmId: 'long-gone' }),
  'alarm/none': page('AlarmTruth'),

  'caveo/rules': { phone: { holds: {} }, steps: ({ open }) => open('Search') },
  'caveo/search': page('Search'),
  'caveo/danger': page('Search', { prefill: '+447700900123' }),
  'caveo/warning': page('Search', { prefill: '+447700900345' }),
  'caveo/recommended': page('Search', { prefill: '+447700900456' }),
  ...loaded('caveo/unknown', 'Search', { prefill: '+447700900999' }),
  'caveo/share-card': {
    async steps({ open, press }) {
      await open('Search', { prefill: '+447700900123' });
      await press('Share a warning card');
    },
  },
  'caveo/texts-and-calls': {
    async steps({ open, press, look }) {
      await open('CaveoTextsCalls');
      await look('off');
      await press('Turn on');
    },
  },
  ...loaded('caveo/shared-text', 'CaveoShareResult', { sharedText: 'Tonight? 07700 900123 8pm, or 020 7946 0999' }),
  'caveo/red-flag': {
    async steps({ open, press, look }) {
      await open('ReportForm');
      await look('empty');
      await press('Submit report');
    },
  },
  'caveo/green-flag': {
    async steps({ open, press, look }) {
      await open('GreenFlagForm');
      await look('empty');
      await press('Submit report');
    },
  },
  ...loaded('caveo/mine', 'Profile'),
  ...loaded('caveo/report', 'ReportDetail', { reportId: 'r-0004' }),
  ...loaded('caveo/reports', 'ViewAllReports', { flagType: 'red' }),
  'caveo/reports-none': page('ViewAllReports', { flagType: 'red' }, 'imani'),
  ...loaded('caveo/searches', 'ViewAllSearches'),
  'caveo/about': page('About'),
  'caveo/questions': page('Faq'),

  'ovelo/rules': { phone: { holds: {} }, steps: ({ open }) => open('Ovelo') },
  ...loaded('ovelo/stories', 'Ovelo'),
  'ovelo/report': {
    async steps({ open, page: phone }) {
      await open('Ovelo');
      await phone
        .getByRole('button', { name: inEveryLanguage('More options') })
        .first()
        .click();
    },
  },
  'ovelo/write': page('OveloCompose'),
  ...loaded('ovelo/own-stories', 'OveloMyPosts'),
  'ovelo/own-stories-none': page('OveloMyPosts', {}, 'imani'),
  ...loaded('ovelo/mine', 'OveloMy'),
  'ovelo/about': page('OveloAbout'),
  'ovelo/questions': page('OveloFaq'),

  ...loaded('shout/board', 'Shout'),
  ...loaded('shout/post', 'ShoutPost', { postId: 's-noor-stay' }),
  'shout/post-gone': page('ShoutPost', { postId: 'unknown' }),
  'shout/answer': {
    async steps({ open, press }) {
      await open('ShoutPost', { postId: 's-noor-stay' });
      await press('Answer Noor');
    },
  },
  'shout/write': page('ShoutCompose'),
  ...loaded('shout/mine', 'ShoutMine'),
  'shout/mine-none': page('ShoutMine', {}, 'imani'),

  'listing/rules': { phone: { holds: {} }, steps: ({ open }) => open('Escorts') },
  ...loaded('listing/home', 'Escorts'),
  'listing/home-none': page('Escorts', {}, 'noor'),
  'listing/application': page('EscortsApplication', {}, 'noor'),
  ...loaded('listing/steps', 'EscortsSetup'),
  ...loaded('listing/about-you', 'EscortsAboutYou'),
  'listing/district': page('EscortsDistrict'),
  'listing/offer': page('EscortsOffer'),
  'listing/rates': page('EscortsRates'),
  'listing/contact': page('EscortsContact'),
  ...loaded('listing/photos', 'EscortsMedia'),
  'listing/pause': page('EscortsPause'),
  ...loaded('listing/counts', 'EscortsCounts'),
  ...loaded('listing/availability', 'EscortsAvailability'),
  'listing/mine': page('EscortsMy'),
  'listing/about': page('EscortsAbout'),
  'listing/questions': page('EscortsFaq'),
  ...loaded('listing/directory', 'EscortsBrowse'),
  ...loaded('listing/enquiries', 'EscortsEnquiries'),
  'listing/enquiries-none': {
    async steps({ stage, open }) {
      await stage.control('rules', { path: '/escorts/v1/conversations*', status: 200, body: { conversations: [] } });
      await open('EscortsEnquiries');
    },
  },
  'listing/enquiry': {
    async steps({ open, press }) {
      await open('EscortsEnquiries');
      await press(/^Daniel/);
    },
  },

  'account/home': page('Account'),
  'account/security': page('Security'),
  'account/password': page('ChangePassword'),
  'account/help': page('LegalSupport'),
  'account/soon': page('AccountComingSoon'),
  'account/about': page('AboutKestrava'),
  ...loaded('account/follow', 'FollowKestrava'),
  ...loaded('account/notifications', 'Notifications'),
  'account/notifications-none': {
    async steps({ ask, open }) {
      await ask('marisol', 'POST', '/notifications/feed/clear-all');
      await open('Notifications');
    },
  },
  ...loaded('account/notification-settings', 'NotificationSettings'),
  ...loaded('account/devices', 'Devices'),
  'account/preferences': page('Preferences'),
  ...loaded('account/pricing', 'Pricing'),
  'account/playroom': page('Playroom'),
  'account/arrangements': page('Arrangements'),
  'account/creator': page('Creator'),
  'account/shop': {
    async steps({ stage, open }) {
      await stage.control('apps', { app_key: 'shop', state: 'live' });
      await open('Shop');
    },
  },

  ...loaded('handbook/home', 'TheCode'),
  'handbook/document': {
    async steps({ open, press, look }) {
      await open('TheCode');
      await press(/^The Escort Code/);
      await look('contents');
      await press(/^02 Hotels/);
    },
  },
  'handbook/search': {
    async steps({ open, press, type, look }) {
      await open('TheCode');
      await press('Search');
      await look('empty');
      await type('hotel');
      await look('found');
      await type('zebra crossing');
    },
  },
  'handbook/crisis-card': {
    async steps({ open, press }) {
      await open('TheCode');
      await press(/^If you are in danger right now/);
    },
  },
  ...loaded('guide/home', 'UserGuide'),
  ...loaded('guide/full', 'FullGuide'),
  ...loaded('guide/tour', 'TourPlayer'),
};

import type { Page } from 'playwright-core';
import { type PhoneOptions, pressBack, putAway } from '../e2e/harness.ts';
import type { MessengerRoutes } from '../src/messenger/navigation/routes.ts';
import type { RouteName } from '../src/navigation/pages.ts';
import { DEMO_PASSWORD } from '../standin/seed.ts';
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

/** The messenger's pages that no steps below lead through. */
const FURTHER_MESSENGER_PAGES: [name: string, route: keyof MessengerRoutes, params?: object][] = [
  ['messages/archived', 'Archived'],
  ['messages/shouts', 'Shouts'],
  ['messages/appearance', 'Appearance'],
  ['messages/privacy', 'PrivacySettings'],
  ['messages/account', 'Account'],
  ['messages/recovery-phrase', 'RecoveryPhrase'],
  ['messages/invite', 'InviteQR'],
  ['messages/requests', 'MessageRequests'],
  ['messages/request', 'MessageRequestDetail', { handle: '@theo', initial: 'T', colorIndex: 2, preview: 'Hello Noor' }],
  ['messages/report-messages', 'SelectReportMessages', { peerId: 'u-theo', handle: '@theo', preselectedIds: [] }],
  ['messages/hand-off', 'HandoffLanding'],
  ['messages/sign-in', 'SignIn'],
  ['messages/username', 'PickUsername'],
  ['messages/notifications', 'NotificationsPrimer'],
];

const inMessenger = (route: keyof MessengerRoutes, params?: object): State => ({
  as: 'noor',
  async steps({ page: phone, press }) {
    await press('Messages');
    await phone.getByRole('button', { name: inEveryLanguage('New') }).waitFor();
    await phone.evaluate(([name, given]) => window.phone.navigateInMessenger(name, given), [route, params] as const);
  },
});

/** The launcher asks for the state of alarms and check-ins when it comes to the front. */
async function returnToLauncher({ open }: Tour) {
  await open('Security');
  await open('Launcher');
}

/** Every state that a picture is taken of. A name has its family before the slash; each family has its own sheets. */
export const STATES: States = {
  'gates/language': stranger(undefined, { isFirstStart: true }),
  'gates/disclaimer': stranger(({ press }) => press('Continue'), { isFirstStart: true }),
  'gates/lock': stranger(undefined, signedInAs('marisol', '2580')),
  'gates/birth-date': stranger(async ({ press, type }) => {
    await press('Log in');
    await type('rafa@example.com', 'Email address');
    await type(DEMO_PASSWORD, 'Password');
    await press('Log in');
  }),
  'gates/update': {
    async steps({ page: phone, stage, look }) {
      await stage.control('release', { versionCode: 999 });
      await putAway(phone);
      await look('offered');
      await stage.control('release', { minSupportedCode: 999 });
      await putAway(phone);
    },
  },
  // A page that breaks: this one cannot do without its parameters.
  'gates/error': page('DocumentCapture'),
  'gates/maintenance': { steps: ({ press }) => press(/^Vendry/) },

  'start/welcome': stranger(),
  'start/sign-in': stranger(async ({ press, type, look }) => {
    await press('Log in');
    await look('empty');
    await type('noor@example.com', 'Email address');
    await type('wrong', 'Password');
    await press('Log in');
  }),
  'start/sign-up': stranger(
    async ({ page: phone, stage, press, type, look }) => {
      const typeCode = async (name: string) => {
        await phone.getByRole('textbox', { name: inEveryLanguage(name) }).waitFor();
        const codes = (await (await fetch(`${stage.standIn.url}/control/codes`)).json()) as { code: string }[];
        await type(codes.at(-1)?.code ?? '', name);
      };
      await press('Create account');
      await look('about-you');
      await press('Continue');
      await look('about-you-missing');
      await type('Robin Example', 'Full legal name');
      await type('robin@example.com', 'Email');
      await type('a-good-password', 'Password');
      await type('1990 05 17', 'Date of birth');
      await press('Trans man');
      await press('Continue');
      await look('name');
      await type('Robin', 'Working name');
      await press('Continue');
      await typeCode('Code');
      await look('email');
      await press('Confirm');
      await type('07700 900123', 'Mobile');
      await look('mobile');
      await press('Send code');
      await typeCode('Code we texted you');
      await press('Confirm');
      await look('passport');
      await press('Take photo');
      await phone.getByRole('button', { name: inEveryLanguage('Use this photo') }).waitFor();
      await look('passport-photo');
      await press('Use this photo');
      await look('face');
    },
    { launch: { camera: 'scripted' } },
  ),
  'start/camera-passport': stranger(
    async ({ page: phone, open }) => {
      await phone.evaluate(() => {
        window.phone.camera.document.glare = 0.5;
      });
      await open('DocumentCapture', {});
    },
    { launch: { camera: 'scripted' } },
  ),
  'start/camera-face': stranger(
    async ({ open, press }) => {
      await open('LivenessCapture', {});
      await press('Start');
    },
    { launch: { camera: 'scripted' } },
  ),
  'start/older-form': stranger(async ({ stage, press, look, page: phone }) => {
    await stage.control('release', { signupV2Enabled: false });
    await putAway(phone);
    await press('Create account');
    await look('empty');
    await press('Continue');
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
  'launcher/own-alarm': {
    async steps(tour) {
      await raise(tour, 'marisol');
      await returnToLauncher(tour);
    },
  },
  'launcher/colleague-alarm': {
    as: 'noor',
    async steps(tour) {
      await raise(tour, 'marisol');
      // Its page opens by itself first.
      await tour.page.getByRole('heading', { name: 'Marisol' }).waitFor();
      await returnToLauncher(tour);
    },
  },
  'launcher/offline': {
    async steps(tour) {
      await tour.page.context().setOffline(true);
      await returnToLauncher(tour);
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
    async steps({ open, press, hold, look }) {
      await open('PanicDrill');
      await look('timer');
      await press('Next');
      await look('ring');
      await hold('Hold');
      await look('bar');
      await hold('Hold the bar');
      await look('answers');
      await press("I'm going");
      await look('words');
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
  'alarm/answered': {
    async steps(tour) {
      const id = await raise(tour, 'marisol');
      await tour.ask('noor', 'POST', `/alarms/${id}/respond`, { response: 'going' });
      await tour.open('AlarmTruth');
    },
  },
  ...loaded('alarm/over', 'AlarmAlert', { alarmId: 'long-gone', ownerName: 'Noor' }),
  'alarm/over': {
    async steps({ page: phone, open }) {
      await open('AlarmAlert', { alarmId: 'long-gone', ownerName: 'Noor' });
      // Until then it may be an alarm that the back end's reads do not know yet.
      await phone.waitForTimeout(11_000);
    },
  },
  ...loaded('alarm/none', 'AlarmTruth'),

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
  'caveo/texts-and-calls': page('CaveoTextsCalls'),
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
      await press('Submit green flag');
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
  'account/follow': page('FollowKestrava'),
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
    async steps({ stage, page, open }) {
      await stage.control('apps', { app_key: 'shop', state: 'live' });
      // The launcher asks for the list when it is created.
      const list = page.waitForResponse(/\/launcher\/apps$/);
      await page.reload();
      await (await list).finished();
      await page.getByRole('tablist').waitFor();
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
    async steps({ open, press, look }) {
      await open('TheCode');
      await press(/^If you are in danger right now/);
      await look('menu');
      await press(/^They will not leave/);
    },
  },
  ...loaded('guide/home', 'UserGuide'),
  ...loaded('guide/full', 'FullGuide'),
  ...loaded('guide/tour', 'TourPlayer'),

  'messages/empty': {
    as: 'noor',
    async steps({ page: phone, press }) {
      await press('Messages');
      await phone.getByText(inEveryLanguage('Nothing here yet')).waitFor();
    },
  },
  'messages/offline': {
    async steps({ page: phone, press, look }) {
      await phone.context().setOffline(true);
      await press('Messages');
      await look('waiting');
      await phone.getByText(inEveryLanguage('Could not open Messages.')).waitFor();
    },
  },
  'messages/handle': {
    as: 'imani',
    async steps({ press, type, look }) {
      await press('Messages');
      await look('empty');
      await type('imani_k');
      await press(/@imani_k/);
    },
  },
  'messages/new': {
    as: 'noor',
    async steps({ page: phone, press, type, look }) {
      await press('Messages');
      await press('New');
      await look('sheet');
      await press('Enter a handle');
      await look('find');
      await type('theo', 'exact handle');
      await phone.keyboard.press('Enter');
      await look('found');
      await press('Save to contacts');
      await press('Got it');
      await press('Contacts');
    },
  },
  'messages/code': {
    as: 'noor',
    async steps({ page: phone, press, look }) {
      await press('Messages');
      await press('Show my code');
      await look('shown');
      await pressBack(phone);
      await phone.context().setOffline(true);
      await press('Settings');
      await press('Linked devices…');
      await look('devices-offline');
    },
  },
  'messages/group': {
    as: 'noor',
    async steps({ page: phone, press, type, look, meet }) {
      const theo = await meet('theo');
      await theo.press('Messages');
      await press('Messages');
      await find(phone, press, type);
      await say(press, type, 'Hello Theo');
      await theo.press('Accept…');
      await say(theo.press, theo.type, 'Hello Noor');
      await phone.getByText('Hello Noor').last().waitFor();
      await pressBack(phone);
      await pressBack(phone);
      await look('list');
      await press('New');
      await press('New group');
      await type('Night shift', 'Group name');
      await press('@theo');
      await look('members');
      await press('Create group');
      await pressBack(theo.page);
      await theo.look('invitation');
      await theo.press('Join…');
      await say(press, type, 'Who is in tonight?', 'Message the group');
      await look('thread');
      await press('Night shift…');
    },
  },
  'messages/settings': {
    as: 'noor',
    async steps({ page: phone, press, look }) {
      await press('Messages');
      await press('Settings');
      for (const [name, row] of [
        ['profile', /@noor/],
        ['devices', 'Linked devices…'],
        ['notifications', 'Notifications'],
        ['backup', 'Backup…'],
        ['blocked', 'Blocked people…'],
      ] as const) {
        await press(row);
        await look(name);
        await pressBack(phone);
      }
    },
  },
  ...Object.fromEntries(FURTHER_MESSENGER_PAGES.map(([name, route, params]) => [name, inMessenger(route, params)])),
  'messages/thread': {
    as: 'noor',
    async steps({ page: phone, press, type, look, meet }) {
      const theo = await meet('theo');
      await theo.press('Messages');
      await press('Messages');
      await find(phone, press, type);
      await look('new');
      await say(press, type, 'Hello Theo, are you working tonight?');
      await theo.look('request');
      await theo.press('Accept…');
      await say(theo.press, theo.type, 'Until ten. Shall we share a taxi home?');
      await phone.getByText(/taxi/).last().waitFor();
      await look('both');
      await say(theo.press, theo.type, 'He calls from 07700 900123, the other one from 07700 900999.');
      await phone.getByRole('button', { name: /07700 900123/ }).waitFor();
      await look('flagged');
      await press('Add to message');
      await look('add');
      await pressBack(phone);
      await press('Set what this is about');
      await look('subject');
      await pressBack(phone);
      await press(/@theo$/);
      await look('contact');
      for (const [name, row] of [
        ['words', "Check it's them…"],
        ['disappearing', 'Disappearing messages…'],
        ['report', 'Report @theo'],
      ] as const) {
        await press(row);
        await look(name);
        await pressBack(phone);
      }
      await pressBack(phone);
      await press('Voice call');
      await theo.look('call-comes');
      await look('call-rings');
      await theo.press('Accept');
      await look('call');
      await theo.press('End');
      // The call's page stays for a moment.
      await phone.waitForTimeout(3000);
    },
  },
};

async function find(phone: Page, press: Tour['press'], type: Tour['type']) {
  await press('New');
  await press('Enter a handle');
  await type('theo', 'exact handle');
  await phone.keyboard.press('Enter');
  await press('Message them');
}

async function say(press: Tour['press'], type: Tour['type'], text: string, field = 'Message') {
  await type(text, field);
  await press('Send');
}

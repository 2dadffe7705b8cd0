/*
 * Drives the sign-up wizard without a screen, over HTTP against a test server that also records
 * requests, hands out the codes and can be told to fail. `openSignup` builds a wizard whose
 * capture pages and exit are only noted down, and `goTo` plays the entries of `DEEDS` until a
 * given page is reached. The token in the phone's storage outlives a wizard, so opening a second
 * one in the same test stands for coming back later. `beforeEach` clears the server, the token and
 * the shared records, which every test relies on.
 */
import type { CapturedFile, LivenessRecording } from '#/api/auth';
import { until } from '#/testing/until';
import { startForTest, type TestServer } from '../../../standin/testing.ts';
import type { SignupStep } from './rules';
import type { Signup } from './signup';

/**
 * Jest lifts `jest.mock` above the other statements and lets its factories use outer variables
 * only if their names begin with "mock".
 */
const mockUploads: { face: jest.Mock; passport: jest.Mock } = { face: jest.fn(), passport: jest.fn() };
const mockDeleted: string[] = [];
jest.mock('#/api/auth', () => ({
  ...jest.requireActual('#/api/auth'),
  // The function is looked up at the time of the call. Handing over `mockUploads.face` itself
  // would tie the module to one mock, and the fresh ones from `beforeEach` would have no effect.
  uploadLiveness: (...upload: unknown[]) => mockUploads.face(...upload),
  uploadIdDocument: (...upload: unknown[]) => mockUploads.passport(...upload),
}));
jest.mock('#/platform/files', () => ({ deleteFile: (uri: string) => mockDeleted.push(uri) }));

let standIn: TestServer;
/**
 * Filled by `require` in `beforeAll`. The imports at the top are types only for these modules, so
 * nothing of the wizard is loaded before the server's address is known.
 */
let app: typeof import('./signup') & typeof import('./token') & typeof import('#/platform/storage');
let opened: { route: string; onCaptured(file: CapturedFile): void }[];
let exits: number;

const PHOTO = { uri: 'file:///passport.jpg', type: 'image/jpeg', fileName: 'passport.jpg' };
const VIDEO: LivenessRecording = { uri: 'file:///face.mp4', type: 'video/mp4', fileName: 'face.mp4', challenge: [] };
/**
 * The blanks around the name and the address, and those within the date, are needed by the test of
 * what goes out to the server.
 */
const ROBIN = {
  legalName: ' Robin Example ',
  email: ' robin@example.com ',
  password: 'a-good-password',
  dateOfBirth: '1990 05 17',
  gender: 'trans_man',
  workingName: 'Robin Red',
};

beforeAll(async () => {
  standIn = await startForTest();
  // Has to come before the `require` calls, so that a module which reads the address while it
  // loads finds this server.
  process.env.EXPO_PUBLIC_API_URL = standIn.server.url;
  app = { ...require('./signup'), ...require('./token'), ...require('#/platform/storage') };
});
afterAll(() => standIn.server.close());

beforeEach(async () => {
  await standIn.ask('POST', '/control/reset');
  // A token left by the test before would make `openSignup` resume that sign-up instead of
  // starting at `aboutYou`.
  await app.forgetSignupToken();
  opened = [];
  exits = 0;
  // Emptied in place, because the mocked `deleteFile` keeps pushing to this same array.
  mockDeleted.length = 0;
  // New mocks for each test drop the call counts and any implementation that a test has put in
  // their place, such as a lasting rejection.
  mockUploads.face = jest.fn(() => upload('/auth/liveness', 'liveness', 'video/mp4'));
  mockUploads.passport = jest.fn(() => upload('/auth/id-document', 'photoId', 'image/jpeg'));
});

/**
 * Really posts a small file, so the reference in the answer is one that the server has given out
 * and will know when the evidence is handed in.
 */
async function upload(path: string, part: string, type: string) {
  const form = new FormData();
  form.append(part, new Blob(['bytes'], { type }), 'file');
  form.append('challenge', '[]');
  return (await fetch(standIn.server.url + path, { method: 'POST', body: form })).json();
}

/** What the verification page would post, without a page. */
async function getResult() {
  const page = await (await fetch(`${standIn.server.url}/turnstile.html`)).text();
  // The page holds the message as JSON inside a script string, with its quotes escaped. From
  // `token\":\"abc\"` the group takes `abc`, as it stops at the next backslash.
  const token = /token\\":\\"([^\\]+)/.exec(page)?.[1] ?? null;
  return { token, reason: token ? null : (/reason\\":\\"([^\\]+)/.exec(page)?.[1] ?? 'no_answer') };
}

/**
 * Without arguments the wizard looks for the token stored on the phone; with a resume answer it
 * applies that and makes no call.
 */
async function openSignup(...resume: Parameters<Signup['open']>) {
  const signup = app.createSignup({
    language: 'es',
    getResult,
    openCapture(route, ...[params]) {
      // Nothing is opened here. The callback is kept so that `capture` can later hand in a file as
      // the camera page would.
      opened.push({ route, onCaptured: (params as { onCaptured: never }).onCaptured });
    },
    exit: () => {
      exits += 1;
    },
  });
  await signup.open(...resume);
  return signup;
}

/**
 * Handing in a recording starts the upload but returns nothing to wait for, so the tests watch
 * `busy` instead.
 */
const idle = (signup: Signup) => until(() => !signup.get().busy);
const rule = (body: object) => standIn.ask('POST', '/control/rules', body);
const callsOf = async (path: string) =>
  (await standIn.ask('GET', '/control/requests')).body.filter((call: { path: string }) => call.path === path);
/**
 * Needs a code to have been sent already; on an empty list this throws.
 */
const lastCode = async () => (await standIn.ask('GET', '/control/codes')).body.at(-1).code;
const capture = (file: CapturedFile) => opened.at(-1)?.onCaptured(file);

/** What a person does on each page. */
const DEEDS: Partial<Record<SignupStep, (signup: Signup) => unknown>> = {
  // Each deed expects to start on its own page and leaves the wizard on the next one if all goes
  // well.
  aboutYou(signup) {
    signup.answer(ROBIN);
    signup.continueAboutYou();
  },
  nameHandle: (signup) => signup.startSignup(),
  async emailCode(signup) {
    // Asks for a code even though `startSignup` has asked for one, because a sign-up resumed at
    // this page does not send any by itself.
    await signup.requestEmail(signup.get().signupToken as string);
    signup.answer({ emailCode: await lastCode() });
    await signup.verifyEmail();
  },
  async mobileCode(signup) {
    signup.answer({ phone: '07700 900123' });
    await signup.requestPhone();
    signup.answer({ phoneCode: await lastCode() });
    await signup.verifyPhone();
  },
  passport(signup) {
    signup.takePassport();
    capture(PHOTO);
  },
  async face(signup) {
    // A captured passport opens the face capture at once, so `takeFace` is needed only when the
    // wizard arrives here another way, for example after a resume.
    if (opened.at(-1)?.route !== 'LivenessCapture') signup.takeFace();
    capture(VIDEO);
    await idle(signup);
  },
  async rules(signup) {
    // This is a switch: running the deed twice on the same page would take the agreement back.
    signup.toggleAgreed();
    await signup.acceptRules();
  },
};

/**
 * The page must lie ahead on the path of `DEEDS`. A page without an entry, such as `welcomeBack`,
 * would leave the step unchanged and the loop without an end.
 */
async function goTo(step: SignupStep) {
  const signup = await openSignup();
  while (signup.get().step !== step) await DEEDS[signup.get().step]?.(signup);
  return signup;
}

test.each([
  ['emailCode', 'emailCode'],
  ['mobileCode', 'mobileCode'],
  ['passport', 'passport'],
  // The photo was still on the phone, and is gone with the visit.
  ['face', 'passport'],
  ['rules', 'rules'],
] as const)('a sign-up broken off at %s goes on at %s on another day, to its end', async (stopped, goesOn) => {
  (await goTo(stopped)).close();
  // Otherwise the face deed could find a capture page of the closed wizard and hand the recording
  // to that one.
  opened = [];
  const signup = await openSignup();
  // The name is empty because answers live only in the state of one wizard; the second knows just
  // the token and what the server tells it.
  expect(signup.get()).toMatchObject({ step: 'welcomeBack', loading: false, legalName: '' });
  await signup.carryOn();
  expect(signup.get().step).toBe(goesOn);
  while (signup.get().step !== 'pending') await DEEDS[signup.get().step]?.(signup);
  expect((await openSignup()).get().step).toBe('pending');
});

test('a sign-up in which each call loses its answer once ends with the reviewers', async () => {
  const steps = ['start', 'email/*', 'phone/*', 'evidence', 'terms-versions', 'terms/accept', 'finalize'];
  for (const path of [...steps.map((step) => `/auth/signup/${step}`), '/auth/liveness', '/auth/id-document']) {
    // A path with a star covers two calls, the request for a code and its check, so its rule has
    // to apply twice.
    await rule({ path, drop: 'answer', times: path.endsWith('*') ? 2 : 1 });
  }
  const signup = await openSignup();
  // The limit turns a wizard that no longer gets ahead into a failed expectation instead of an
  // endless loop.
  for (let deeds = 0; signup.get().step !== 'pending' && deeds < 30; deeds += 1) {
    await DEEDS[signup.get().step]?.(signup);
    // The deed of the next round would undo what can be sent again.
    if (signup.get().faceRecording) await signup.submitEvidence();
  }
  expect(signup.get().step).toBe('pending');
});

test('the details go out trimmed, the date as the server reads it and the handle after the name', async () => {
  await goTo('emailCode');
  // `toEqual` on the whole body also fails on a field too many, so state that is not meant for the
  // server cannot slip in unnoticed.
  expect((await callsOf('/auth/signup/start'))[0].body).toEqual({
    legalName: 'Robin Example',
    email: 'robin@example.com',
    password: 'a-good-password',
    dateOfBirth: '1990-05-17',
    gender: 'trans_man',
    workingName: 'Robin Red',
    username: 'robinred',
    language: 'es',
  });
});

test.each([
  [401, false],
  [403, false],
  [404, false],
  [410, false],
  [500, true],
  [429, true],
])('a resume answered with %i keeps the token: %s', async (status, isKept) => {
  // The server need not know this token, since the rule below answers the resume in its place.
  await app.saveSignupToken('some-token');
  // The body has the form of the API's own errors. The same 403 or 404 with another body is
  // treated differently, as the next test shows.
  await rule({ path: '/auth/signup/resume', status, body: { error: { message: 'No luck.' } } });
  const { step, message, resumeFailed } = (await openSignup()).get();
  expect({ step, message: message?.text, resumeFailed }).toEqual({
    step: 'aboutYou',
    message: isKept ? 'No luck.' : undefined,
    resumeFailed: isKept,
  });
  expect(await app.readSignupToken()).toBe(isKept ? 'some-token' : null);
});

test.each([403, 404])("a gateway's %i does not take a sign-up off the phone", async (status) => {
  await goTo('pending');
  // A page of HTML does not come from the API, so it must not count as word that the sign-up is
  // gone; erasing the token here would lose a sign-up that still exists.
  await rule({ path: '/auth/signup/resume', status, body: '<html>Not here</html>' });
  expect((await openSignup()).get()).toMatchObject({ resumeFailed: true });
  await standIn.ask('DELETE', '/control/rules');
  expect((await openSignup()).get().step).toBe('pending');
});

test('a resume that found no connection can be tried again', async () => {
  (await goTo('mobileCode')).close();
  // With no answer there is no status that could speak against the token, so it stays and
  // `resumeFailed` offers another try.
  await rule({ path: '/auth/signup/resume', drop: true });
  const signup = await openSignup();
  expect(signup.get()).toMatchObject({ step: 'aboutYou', resumeFailed: true });
  await standIn.ask('DELETE', '/control/rules');
  // Runs the same function as `open` without arguments, which first clears the old message and the
  // failure.
  await signup.retryResume();
  expect(signup.get()).toMatchObject({ step: 'welcomeBack', resumeFailed: false, message: null });
});

test('a token of an older version moves into the credential store, and leaving forgets it', async () => {
  await app.storage.set('signup_v2_token', 'old-token');
  expect(await app.readSignupToken()).toBe('old-token');
  expect(await app.storage.get('signup_v2_token')).toBeNull();
  // The old place is empty by now, so this second read proves that the token was written to the
  // new one.
  expect(await app.readSignupToken()).toBe('old-token');
  // The wizard is opened with another token than the stored one; `leave` clears the store all the
  // same.
  await (await openSignup({ accountStatus: 'pending_review' }, 'other')).leave();
  expect(await app.readSignupToken()).toBeNull();
  expect(exits).toBe(1);
});

test.each([
  ['Noor', 'signupV2.handle_taken'],
  ['Kestrava', 'signupV2.handle_reserved'],
  ['1 Robin', 'signupV2.handle_invalid'],
  ['พลอย', 'signupV2.handle_invalid'],
])('the handle of "%s" is refused with %s, at the field that it comes from', async (workingName, key) => {
  const signup = await goTo('nameHandle');
  signup.answer({ workingName });
  await signup.startSignup();
  // The handle is made from the working name while `useWorkingName` is on, so that is the field to
  // mark.
  const message = { key, field: 'workingName' };
  expect(signup.get()).toMatchObject({ step: 'nameHandle', busy: false, message, useWorkingName: true });
  signup.answer({ useWorkingName: false, handleText: 'robin_red' });
  await signup.startSignup();
  // The password is wiped from the state once the start has succeeded.
  expect(signup.get()).toMatchObject({ step: 'emailCode', password: '' });
});

test.each([
  ['another working name', { workingName: 'Noor Red' }, null],
  ['the switch', { useWorkingName: false }, null],
  ['the same handle', { workingName: 'noor' }, { key: 'signupV2.handle_taken' }],
])('after a refused handle, %s leaves the message %j', async (_, answers, message) => {
  const signup = await goTo('nameHandle');
  signup.answer({ workingName: 'Noor' });
  await signup.startSignup();
  signup.answer(answers);
  // "Noor" and "noor" give the same handle, so the refusal still holds and only the mark on the
  // field goes. `answer` sets `field` to undefined, which `toEqual` treats as absent. In the other
  // two rows the handle changes and the message goes with it.
  expect(signup.get().message).toEqual(message);
});

test('a code that could not be asked for says so on its page, and one tap asks once', async () => {
  const signup = await goTo('nameHandle');
  // Only the request for the code is refused. The start itself succeeds, so the wizard moves on
  // and has to show the failure on the next page.
  await rule({ path: '/auth/signup/email/request', status: 429, body: { error: { message: 'Too many codes.' } } });
  await signup.startSignup();
  expect(signup.get()).toMatchObject({
    step: 'emailCode',
    codeRequestFailed: true,
    message: { text: 'Too many codes.' },
  });

  await standIn.ask('DELETE', '/control/rules');
  const token = signup.get().signupToken as string;
  // Both calls begin before either has an answer, like a double tap.
  await Promise.all([signup.requestEmail(token), signup.requestEmail(token)]);
  expect(signup.get()).toMatchObject({ message: null, requestingCode: false, codeRequestFailed: false });
  // One load comes from `startSignup` and one from the pair of taps; three would mean that the
  // second tap got through.
  expect(await callsOf('/turnstile.html')).toHaveLength(2);
  expect(await callsOf('/auth/signup/email/request')).toHaveLength(2);
});

test('after two failed verifications a page with a retry stands in place of the code', async () => {
  const signup = await goTo('nameHandle');
  await standIn.ask('POST', '/control/verification', { answer: 'reason', reason: 'error:300010' });
  await signup.startSignup();
  expect(signup.get()).toMatchObject({ step: 'emailCode', verifyFailedOn: 'email', verifyReason: 'error:300010' });
  expect(await callsOf('/turnstile.html')).toHaveLength(2);
  // Without a token from the verification there is nothing to send along, so no code is asked for
  // at all.
  expect(await callsOf('/auth/signup/email/request')).toHaveLength(0);
  const reports = await callsOf('/auth/signup/turnstile-failure');
  expect(reports.map(({ body }: { body: object }) => body)).toEqual([{ reason: 'error:300010', platform: 'android' }]);

  await standIn.ask('POST', '/control/verification', { answer: 'token' });
  await signup.retryVerify();
  expect(signup.get()).toMatchObject({ verifyFailedOn: null, busy: false });
  expect(await callsOf('/auth/signup/email/request')).toHaveLength(1);
});

test('a confirmed code puts an end to a request for another', async () => {
  const signup = await goTo('emailCode');
  signup.answer({ emailCode: await lastCode() });
  // The delay keeps the verification of the second request open while the first code is being
  // confirmed.
  await rule({ path: '/turnstile.html', delayMs: 100 });
  const request = signup.requestEmail(signup.get().signupToken as string);
  await signup.verifyEmail();
  await standIn.ask('POST', '/control/verification', { answer: 'nothing' });
  // Waiting for the request to finish gives a late failure the chance to show up in the state
  // before it is checked.
  await request;
  expect(signup.get()).toMatchObject({ step: 'mobileCode', verifyFailedOn: null, requestingCode: false });
  expect(await callsOf('/auth/signup/turnstile-failure')).toHaveLength(0);
});

test('a sign-up left while it starts can be resumed, and asks nobody to prove to be a person', async () => {
  const signup = await goTo('nameHandle');
  const start = signup.startSignup();
  // Closing comes before the answer to the start. The token must still be stored, while the
  // request for a code that would follow is skipped.
  signup.close();
  await start;
  expect((await openSignup()).get().step).toBe('welcomeBack');
  expect(await callsOf('/turnstile.html')).toHaveLength(0);
});

test('an address that is corrected while the first one is on its way does not show', async () => {
  const signup = await goTo('nameHandle');
  const start = signup.startSignup();
  signup.backToAboutYou();
  signup.answer({ email: 'other@example.com' });
  await start;
  // The address shown must be the one that the code went to. It comes back as it was typed, with
  // its blanks, not as the trimmed form that was sent.
  expect(signup.get()).toMatchObject({ step: 'emailCode', email: ROBIN.email });
});

test('a sign-up resumed at the e-mail step takes the code that was sent before, and asks for no other', async () => {
  (await goTo('emailCode')).close();
  const signup = await openSignup();
  await signup.carryOn();
  signup.answer({ emailCode: await lastCode() });
  await signup.verifyEmail();
  expect(signup.get().step).toBe('mobileCode');
  // The one request dates from the first visit.
  expect(await callsOf('/auth/signup/email/request')).toHaveLength(1);
});

test.each([
  ['123', 'signupV2.enter_code', 0],
  ['not the code', 'signupV2.code_wrong', 1],
])('the code "%s" stays on its page with %s', async (emailCode, key, calls) => {
  const signup = await goTo('emailCode');
  signup.answer({ emailCode });
  await signup.verifyEmail();
  expect(signup.get()).toMatchObject({ step: 'emailCode', message: { key, field: 'emailCode' } });
  expect(await callsOf('/auth/signup/email/verify')).toHaveLength(calls);
});

test('both files share one progress bar, and a file that has arrived is not sent again', async () => {
  const signup = await goTo('passport');
  const shown: (number | undefined)[] = [];
  signup.subscribe(() => {
    const pct = signup.get().upload?.pct;
    // Subscribers also hear of changes that leave the percentage alone, so only a new value is
    // noted. With an empty list `at(-1)` is undefined, so the time before the upload adds nothing.
    if (pct !== shown.at(-1)) shown.push(pct);
  });
  const { ApiError } = require('#/api/http') as typeof import('#/api/http');
  // Holds for the first call only; a later one would fall back to the mock from `beforeEach`.
  mockUploads.face.mockImplementationOnce(async (_, onProgress) => {
    onProgress(0.5);
    onProgress(1);
    return { evidenceRef: (await upload('/auth/liveness', 'liveness', 'video/mp4')).evidenceRef };
  });
  mockUploads.passport.mockImplementationOnce(async (_, onProgress) => {
    onProgress(0.5);
    throw new ApiError(0, 'The upload stopped.');
  });

  signup.takePassport();
  capture(PHOTO);
  expect(opened.map(({ route }) => route)).toEqual(['DocumentCapture', 'LivenessCapture']);
  capture(VIDEO);
  await idle(signup);
  // The figures fit shares of 65 for the recording and 35 for the photo: half the recording is
  // 32.5, shown as 33, all of it 65, and half the photo adds 17.5 to make 82.5, shown as 83. The
  // bar then goes away.
  expect(shown).toEqual([0, 33, 65, 83, undefined]);
  expect(signup.get()).toMatchObject({ step: 'face', message: { key: 'signupV2.send_failed' } });
  // Both files must stay on the phone after a failure, as the next try may need them.
  expect(mockDeleted).toEqual([]);

  shown.length = 0;
  await signup.submitEvidence();
  // This time the passport goes through the plain mock, which reports no progress, so the bar
  // shows only its start and its end.
  expect(shown).toEqual([0, undefined]);
  expect(mockUploads.face).toHaveBeenCalledTimes(1);
  expect(signup.get().step).toBe('rules');
  expect(mockDeleted).toEqual([PHOTO.uri, VIDEO.uri]);
});

test('pictures that are taken again, or left behind, are deleted', async () => {
  const signup = await goTo('passport');
  // Rejects every upload in this test, so the evidence never arrives and the files remain the
  // wizard's to delete.
  mockUploads.face.mockRejectedValue(new Error('no'));
  signup.takePassport();
  capture(PHOTO);
  signup.takePassport();
  capture({ ...PHOTO, uri: 'file:///better.jpg' });
  expect(mockDeleted).toEqual([PHOTO.uri]);
  signup.takeFace();
  capture(VIDEO);
  await idle(signup);
  signup.takeFace();
  capture({ ...VIDEO, uri: 'file:///better.mp4' });
  await idle(signup);
  expect(mockDeleted).toEqual([PHOTO.uri, VIDEO.uri]);
  signup.close();
  // Closing deletes the two files still held, and the full list shows that none is deleted twice.
  expect(mockDeleted).toEqual([PHOTO.uri, VIDEO.uri, 'file:///better.jpg', 'file:///better.mp4']);
});

test.each([
  [['liveness'], 'face', 1, 0],
  [['id_document'], 'passport', 1, 1],
  [['liveness', 'id_document'], 'passport', 1, 1],
])('after a refusal of %j the way back begins at %s', async (failedSteps, first, faces, passports) => {
  const { signupToken } = (await goTo('pending')).get();
  // Forgets the calls of the first round but keeps the implementations, so the counts below cover
  // the second round alone.
  for (const mock of Object.values(mockUploads)) mock.mockClear();
  await standIn.ask('POST', '/control/account', {
    username: 'robinred',
    status: 'rejected',
    reason: 'Dark',
    failedSteps,
  });

  const signup = await openSignup();
  expect(signup.get()).toMatchObject({ step: 'notApproved', rejectReason: 'Dark', failedSteps, signupToken });
  opened = [];
  // Despite its name this leads to the passport first if the document was refused. The table shows
  // that a refused document asks for a new recording too, while a refused recording leaves the
  // passport as it is.
  signup.goToFace();
  expect(signup.get().step).toBe(first);
  while (signup.get().step !== 'pending') await DEEDS[signup.get().step]?.(signup);
  expect(mockUploads.face).toHaveBeenCalledTimes(faces);
  expect(mockUploads.passport).toHaveBeenCalledTimes(passports);
});

test('a passport that a reviewer has refused does not count, although it is on record', async () => {
  // `evidence_ref` alone would suggest that the passport is done; `failedSteps` has to outweigh
  // it.
  const progress = { email_confirmed: true, phone_confirmed: true, evidence_ref: 'dark' };
  const signup = await openSignup(
    { accountStatus: 'rejected', progress, failedSteps: ['id_document', 'liveness'] },
    't',
  );
  signup.goToFace();
  expect(signup.get().step).toBe('passport');
});

test('changed terms are loaded and accepted at the next tap', async () => {
  const signup = await goTo('rules');
  // Changed only after the wizard has reached the page, so what it is about to accept is out of
  // date.
  await standIn.ask('POST', '/control/terms', { terms_of_use: '2027-01' });
  signup.toggleAgreed();
  await signup.acceptRules();
  expect(signup.get()).toMatchObject({ step: 'rules', agreed: true, message: { key: 'signupV2.terms_changed' } });
  // No second `toggleAgreed`: the agreement has stayed on, and another switch would turn it off.
  await signup.acceptRules();
  expect(signup.get().step).toBe('pending');
});

/*
 * Runs the sign-up, review, sign-in and password reset against a real server over HTTP. One server
 * serves all the tests and is reset before each, so they share no accounts, codes or clock changes
 * they made. The helpers play the app: `start` opens a sign-up and returns its steps, which a test
 * calls in the order it wants to examine. Control calls stand in for what happens outside the app,
 * such as reading a code, moving the clock or deciding a review.
 */
import { startForTest, type TestServer } from '../testing.ts';

const MINUTE = 60_000;

let standIn: TestServer;
beforeAll(async () => {
  standIn = await startForTest();
});
beforeEach(() => standIn.ask('POST', '/control/reset'));
afterAll(() => standIn.server.close());

const ROBIN = {
  workingName: 'Robin',
  username: 'robin',
  email: 'robin@example.com',
  password: 'a-good-password',
  dateOfBirth: '1990-05-17',
  legalName: 'Robin Example',
  gender: 'trans_man',
  language: 'es',
};

/**
 * Moves the server's clock instead of waiting: at(11) sends an offset of 660,000 ms.
 */
const at = (minutes: number) => standIn.ask('POST', '/control/clock', { offsetMs: minutes * MINUTE });
const login = (body = {}) =>
  standIn.ask('POST', '/auth/login', { email: ROBIN.email, password: ROBIN.password, ...body });
/**
 * The list has the latest code last, so this has to be read after the request whose code is
 * wanted.
 */
const lastCode = async () => (await standIn.ask('GET', '/control/codes')).body.at(-1).code;

async function turnstileToken() {
  const page = await (await fetch(`${standIn.server.url}/turnstile.html`)).text();
  // The token sits in JSON that is itself inside a quoted string, so its quotes are escaped. The
  // match starts after the escaped quote that opens the value and stops at the next backslash.
  return /token\\":\\"([^\\]+)/.exec(page)?.[1];
}

/**
 * The challenge is needed for the liveness upload only and goes along unused with the document.
 * The file name matters, since a part without one isn't taken as a file.
 */
async function upload(path: string, part: string, type: string) {
  const form = new FormData();
  form.append(part, new Blob(['bytes'], { type }), 'file');
  form.append('challenge', '["left"]');
  const response = await fetch(standIn.server.url + path, { method: 'POST', body: form });
  return (await response.json()).evidenceRef as string;
}
const uploadPassport = () => upload('/auth/id-document', 'photoId', 'image/jpeg');
const uploadFace = () => upload('/auth/liveness', 'liveness', 'video/mp4');

/** One sign-up, step by step. */
async function start(change = {}) {
  // Each change overrides one of Robin's details, so a test names only what differs.
  const { body } = await standIn.ask('POST', '/auth/signup/start', { ...ROBIN, ...change });
  const as = standIn.askAs(undefined, { 'x-signup-token': body.signupToken });
  const post = (step: string, sent?: unknown) => as('POST', `/auth/signup/${step}`, sent);
  return {
    token: body.signupToken,
    post,
    // Fetches a new human-verification token for each request, because a token is accepted once.
    async confirm() {
      await post('email/request', { turnstileToken: await turnstileToken() });
      await post('email/verify', { code: await lastCode() });
      await post('phone/request', { phone: '+447700900123', turnstileToken: await turnstileToken() });
      await post('phone/verify', { code: await lastCode() });
    },
    // With a reference given, no new document is uploaded and the old reference is sent again. The
    // face is uploaded anew each time.
    async prove(evidenceRef?: string) {
      const refs = { evidenceRef: evidenceRef ?? (await uploadPassport()), livenessRef: await uploadFace() };
      return post('evidence', { method: 'photo_id', ...refs });
    },
    async accept() {
      // Asks for the current versions rather than repeating them here, and turns each pair such as
      // terms_of_use and 2026-03 into an object with `document` and `version`.
      const { body: versions } = await standIn.ask('GET', '/auth/signup/terms-versions');
      return post('terms/accept', {
        documents: Object.entries(versions).map(([document, version]) => ({ document, version })),
      });
    },
  };
}

it('leads a stranger to an account, also when they stop on the way', async () => {
  const signup = await start();
  // No account exists yet, so the sign-in finds the unfinished sign-up and returns its token in
  // place of an access token.
  const stopped = await login();
  expect(stopped.body).toMatchObject({ resume: true, signupToken: signup.token, accountStatus: 'signup_incomplete' });
  expect(stopped.body.accessToken).toBeUndefined();

  await signup.confirm();
  expect((await signup.post('finalize')).body.error.code).toBe('SIGNUP_INCOMPLETE');
  await signup.prove();
  await signup.accept();
  // Accepted, and not sent in yet.
  expect((await login()).body).toMatchObject({
    accountStatus: 'signup_incomplete',
    progress: { email_confirmed: true, liveness_ref: expect.any(String), terms_accepted: true },
  });

  await signup.post('finalize');
  // The second call finds the sign-up under review already and succeeds without doing anything.
  expect((await signup.post('finalize')).status).toBe(204);
  expect((await login()).body.error.code).toBe('APPLICATION_PENDING');
  await standIn.ask('POST', '/control/account', { username: 'robin', status: 'approved' });
  expect((await login()).body).toMatchObject({
    accessToken: expect.any(String),
    user: { username: 'robin' },
    dobRequired: false,
  });
});

it('takes a code for ten minutes, once, and not by guessing', async () => {
  const signup = await start();
  const request = async () => signup.post('email/request', { turnstileToken: await turnstileToken() });
  const verify = async (code: string) => (await signup.post('email/verify', { code })).body.email_verified;

  await request();
  const late = await lastCode();
  // One minute past the ten for which a code lives.
  await at(11);
  expect(await verify(late)).toBe(false);
  await request();
  const guessed = await lastCode();
  // Five wrong tries use up the code, so that even the right one is refused on the line after.
  for (let tries = 0; tries < 5; tries++) expect(await verify('not it')).toBe(false);
  expect(await verify(guessed)).toBe(false);
  await request();
  expect(await verify(await lastCode())).toBe(true);
});

it('sends a code only to somebody verified as human, once per verification', async () => {
  const signup = await start();
  const request = async (token?: string) => (await signup.post('email/request', { turnstileToken: token })).status;
  const token = await turnstileToken();
  // The calls run one after another in this order: no token, an invented one, a fresh one, and the
  // same one again after it was used.
  expect([await request(), await request('made up'), await request(token), await request(token)]).toEqual([
    400, 403, 204, 403,
  ]);
  // Sign-in and sign-up share the record of used tokens, so a token spent on a code can't be spent
  // again here.
  expect((await login({ turnstileToken: token })).status).toBe(403);

  // The reason contains a closing script tag. Exactly one may be found in the page, its own, or
  // the text of the reason would have ended the script early.
  await standIn.ask('POST', '/control/verification', { answer: 'reason', reason: '</script>' });
  const page = await (await fetch(`${standIn.server.url}/turnstile.html`)).text();
  expect(page.match(/<\/script>/g)).toHaveLength(1);
});

it('lets somebody redo only what the review has failed', async () => {
  const signup = await start();
  await signup.confirm();
  await signup.prove();
  await signup.accept();
  await signup.post('finalize');
  await standIn.ask('POST', '/control/account', {
    username: 'robin',
    status: 'rejected',
    reason: 'Blurred',
    failedSteps: ['liveness'],
  });

  const { body } = await login();
  expect(body).toMatchObject({ resume: true, accountStatus: 'rejected', reason: 'Blurred', failedSteps: ['liveness'] });
  // Still rejected at this point: nothing has been redone, so sending it in again is refused.
  expect((await signup.post('finalize')).status).toBe(409);
  // The review failed only the liveness step, so the document's reference is still in the progress
  // and is accepted a second time.
  await signup.prove(body.progress.evidence_ref);
  // Needed although the terms weren't at fault, because a rejection withdraws the acceptance.
  await signup.accept();
  expect((await signup.post('finalize')).status).toBe(204);
  expect((await login()).body.error.code).toBe('APPLICATION_PENDING');
});

it('gives a handle to whoever finishes first', async () => {
  const first = await start();
  // Both ask for the handle 'robin' and both may start, since starting reserves nothing. Only the
  // address differs, so the refusal at the end can only be about the handle.
  const second = await start({ email: 'other@example.com' });
  for (const signup of [second, first]) {
    await signup.confirm();
    await signup.prove();
    await signup.accept();
  }
  expect((await second.post('finalize')).status).toBe(204);
  expect((await first.post('finalize')).body.error.code).toBe('USERNAME_TAKEN');
});

// Each row spoils one detail of an otherwise good form. The birth date 17 years back on 1 January
// belongs to somebody who is 17 all year, so the row holds on any day. The empty last row passes
// all the checks on the person and fails for want of uploads.
it.each([
  [{ username: 'noor' }, 'USERNAME_TAKEN'],
  [{ username: 'kestrava' }, 'USERNAME_RESERVED'],
  [{ username: '_robin' }, 'USERNAME_INVALID'],
  [{ dateOfBirth: '1990-13-01' }, 'DOB_INVALID'],
  [{ dateOfBirth: `${new Date().getUTCFullYear() - 17}-01-01` }, 'UNDER_18'],
  [{ email: 'noor@example.com' }, 'EMAIL_IN_USE'],
  [{}, 'ID_REQUIRED'],
])('the older form refuses %j', async (change, code) => {
  const body = { ...ROBIN, termsAccepted: true, marketingConsent: false, method: 'photo_id', ...change };
  expect((await standIn.ask('POST', '/auth/register', body)).body.error.code).toBe(code);
});

it('takes the older form with both uploads, and can refuse it later', async () => {
  const refs = { evidenceRef: await uploadPassport(), livenessRef: await uploadFace() };
  const body = { ...ROBIN, termsAccepted: true, marketingConsent: true, method: 'photo_id', ...refs };
  // The second round repeats the same call, as an app does when the answer was lost, and must get
  // the same answer instead of a taken handle.
  for (let sent = 0; sent < 2; sent += 1) {
    expect((await standIn.ask('POST', '/auth/register', body)).body).toEqual({ status: 'pending' });
  }
  await standIn.ask('POST', '/control/account', {
    username: 'robin',
    status: 'rejected',
    failedSteps: ['id_document'],
  });
  // This account never confirmed an address by code. The review opened a sign-up for it in which
  // the confirmations count as done.
  expect((await login()).body).toMatchObject({
    resume: true,
    accountStatus: 'rejected',
    progress: { email_confirmed: true },
  });
});

it('sets a new password by a link that works once and signs every phone out', async () => {
  const { accessToken } = await standIn.signIn('noor');
  const lines: string[] = [];
  // The link appears nowhere but in the log, so the log is caught to get at the token.
  const log = jest.spyOn(standIn.server.world, 'log').mockImplementation((line) => lines.push(line));
  // Both addresses get the same status, but only the first has an account and so adds a line with
  // a link.
  for (const email of ['noor@example.com', 'nobody@example.com']) {
    expect((await standIn.ask('POST', '/auth/forgot-password', { email })).status).toBe(204);
  }
  log.mockRestore();
  const token = /token=(.+)/.exec(lines.join())?.[1];
  const reset = async () =>
    (await standIn.ask('POST', '/auth/reset-password', { token, password: 'something-new' })).status;
  // The second call carries the same token, which the first one has used up.
  expect([await reset(), await reset()]).toEqual([204, 410]);
  // The access token from before the reset no longer works, although it was never signed out by
  // its owner.
  expect((await standIn.askAs(accessToken)('GET', '/users/me')).status).toBe(401);
  expect((await login({ email: 'noor@example.com', password: 'something-new' })).status).toBe(200);
});

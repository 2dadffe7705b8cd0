/*
 * Walks through sign-up in the app's own pages, from the welcome screen until the application is
 * with the reviewers or approved. The helpers each cover one stretch and leave the phone where the
 * next can begin, so their order in a test matters. Codes, approvals and failing calls come from
 * the shared stage. The tests cover the plain path, calls that lose their answers, a sign-up
 * broken off and resumed, and the older form used when the wizard is switched off.
 */
import { test } from 'node:test';
import type { Locator, Page } from 'playwright-core';
import {
  assertAccessible,
  button,
  field,
  heading,
  loseAnswers,
  type Phone,
  pressBack,
  putAway,
  setTestStage,
  tab,
} from './harness.ts';

/**
 * Sign-up and login must use the same pair, because logIn has to find the account that the sign-up
 * made.
 */
const ROBIN = { email: 'robin@example.com', password: 'a-good-password' };

const stage = setTestStage();

const openPhone = (): Promise<Phone> => stage.openPhone({ launch: { camera: 'scripted' } });
const press = (page: Page, name: string) => button(page, name).click();
const type = (page: Page, name: string, text: string) => field(page, name).fill(text);

/** Waits for the page and checks its accessibility. */
async function arrive(page: Page, title: string) {
  // Without this wait the check could run on the page that is just being left.
  await heading(page, title).waitFor();
  await assertAccessible(page, title);
}

async function typeLastCode(page: Page, name: string) {
  // The field appears once the code has been sent.
  await field(page, name).waitFor();
  // A sign-up asks for an email code and then a mobile code, so the list can hold older ones; the
  // last entry is taken. An empty list gives an empty text, and the step then fails at the page
  // that should follow.
  const answer = await fetch(`${stage.standIn.url}/control/codes`);
  const codes = (await answer.json()) as { code: string }[];
  await type(page, name, codes.at(-1)?.code ?? '');
  await press(page, 'Confirm');
}

/**
 * The first press opens the form and the last one submits it. The outcome is left to the caller,
 * since one test expects a refusal.
 */
async function logIn(page: Page) {
  await press(page, 'Log in');
  await type(page, 'Email address', ROBIN.email);
  await type(page, 'Password', ROBIN.password);
  await press(page, 'Log in');
}

/**
 * Ends with the email code requested but not typed, so that a test can break off here or go on
 * with typeLastCode.
 */
async function giveDetails(page: Page) {
  await press(page, 'Create account');
  await arrive(page, 'About you');
  await type(page, 'Full legal name', 'Robin Example');
  await type(page, 'Email', ROBIN.email);
  await type(page, 'Password', ROBIN.password);
  await type(page, 'Date of birth', '1990 05 17');
  await press(page, 'Trans man');
  await press(page, 'Continue');
  await arrive(page, 'How you appear');
  // The phone's back button leads to the page before, with all its answers.
  await pressBack(page);
  await press(page, 'Continue');
  await type(page, 'Working name', 'Robin');
  await press(page, 'Continue');
  await arrive(page, 'Check your email');
}

async function confirmMobile(page: Page) {
  await arrive(page, 'Your mobile number');
  await type(page, 'Mobile', '07700 900123');
  await press(page, 'Send code');
  await typeLastCode(page, 'Code we texted you');
}

async function takePassport(page: Page) {
  await arrive(page, 'Photo of your passport');
  await press(page, 'Take photo');
  await press(page, 'Use this photo');
}

/**
 * Does not wait for an answer after sending: the callers expect either the thanks or an error.
 */
async function acceptRules(page: Page) {
  await arrive(page, 'Terms, privacy and Dar Ozor');
  await press(page, 'Scroll to the end to continue');
  await page.getByRole('checkbox').click();
  await press(page, 'Send for review');
}

/** Turns the head as the screen asks, three times. */
async function turnHead(page: Page) {
  const ways = { left: { yaw: -40 }, right: { yaw: 40 }, up: { pitch: 40 }, down: { pitch: -40 } };
  await press(page, 'Start');
  for (const turn of [1, 2, 3]) {
    // The number of the turn has to change first, or the prompt of the turn before could be read
    // again.
    await page.getByLabel(`Turn ${turn} of 3`).waitFor();
    const prompt = (await heading(page, /your head slowly/).textContent()) ?? '';
    // A prompt ending in "left" yields yaw -40, which replaces the zero in the face below while
    // pitch stays 0. A prompt with no known direction yields undefined, and the face keeps looking
    // straight ahead.
    const way = Object.entries(ways).find(([direction]) => prompt.endsWith(direction))?.[1];
    await page.evaluate(
      (face) => {
        window.phone.camera.faces = [face];
      },
      { left: 0.25, top: 0.2, right: 0.75, bottom: 0.8, yaw: 0, pitch: 0, ...way },
    );
  }
}

test('a stranger signs up, waits for approval, is approved, signs in and lands on the launcher', async () => {
  // On a slow connection the button can be pressed before the app knows which form to open.
  await stage.control('rules', { path: '/app-version', delayMs: 4000, times: 1 });
  // Opened only after the delay is set, so that the app's first request for its version meets it.
  const { page } = await openPhone();
  await giveDetails(page);
  await typeLastCode(page, 'Code');
  await confirmMobile(page);
  await takePassport(page);
  await turnHead(page);
  await acceptRules(page);
  await arrive(page, 'Thanks, Robin');
  await press(page, 'Sign out');

  await stage.control('account', { username: 'robin', status: 'approved' });
  await logIn(page);
  await tab(page, 'Apps').waitFor();
});

test('a sign-up in which each call loses its answer once ends on the launcher', async () => {
  const { page } = await openPhone();
  // The first two lists get the sign-up prefix, so 'email/verify' becomes
  // /auth/signup/email/verify; the others are full paths. Each path loses an answer only once, so
  // a repeated call gets through.
  const steps = ['start', 'email/request', 'email/verify', 'phone/request', 'phone/verify', 'evidence'];
  const last = ['terms-versions', 'terms/accept', 'finalize'];
  const others = ['/auth/liveness', '/auth/id-document', '/auth/login', '/devices', '/users/me', '/launcher/*'];
  for (const path of [...[...steps, ...last].map((step) => `/auth/signup/${step}`), ...others]) {
    await loseAnswers(page, path, { times: 1 });
  }
  /** Presses a button again until it has led on. */
  const insist = async (name: string, next: Locator) => {
    // isVisible answers at once without waiting, so the click's 500 ms limit sets the pace: a
    // button that stays blocked is tried for about 15 seconds. A failed click is ignored because
    // the next look at the page decides.
    for (let tries = 0; tries < 30 && !(await next.isVisible()); tries += 1) {
      // The page may change, or the button be at work.
      await button(page, name)
        .click({ timeout: 500 })
        .catch(() => {});
    }
    // The loop also ends when its tries run out; this wait then fails the test if the next page
    // never comes.
    await next.waitFor();
  };

  // The form is filled in here and not by giveDetails, which presses Continue once and would be
  // stuck after a lost answer.
  await press(page, 'Create account');
  await type(page, 'Full legal name', 'Robin Example');
  await type(page, 'Email', ROBIN.email);
  await type(page, 'Password', ROBIN.password);
  await type(page, 'Date of birth', '1990 05 17');
  await press(page, 'Trans man');
  await press(page, 'Continue');
  await type(page, 'Working name', 'Robin');
  await insist('Continue', heading(page, 'Check your email'));
  await typeLastCode(page, 'Code');
  // typeLastCode has already pressed Confirm once. This presses again only while the next page is
  // missing.
  await insist('Confirm', heading(page, 'Your mobile number'));
  await type(page, 'Mobile', '07700 900123');
  await insist('Send code', field(page, 'Code we texted you'));
  await typeLastCode(page, 'Code we texted you');
  await insist('Confirm', heading(page, 'Photo of your passport'));
  await takePassport(page);
  await turnHead(page);
  // In the other wizard tests the terms follow turnHead without a press. Here insist presses
  // Continue for as long as they have not appeared.
  await heading(page, 'Face check done').waitFor();
  await insist('Continue', heading(page, 'Terms, privacy and Dar Ozor'));
  await press(page, 'Scroll to the end to continue');
  await page.getByRole('checkbox').click();
  await insist('Send for review', heading(page, 'Thanks, Robin'));
  await press(page, 'Sign out');
  await stage.control('account', { username: 'robin', status: 'approved' });
  await logIn(page);
  await insist('Log in', tab(page, 'Apps'));
});

test('a sign-up broken off at each step goes on where it stopped, on this phone and on another', async () => {
  const [{ page }, other] = await Promise.all([openPhone(), openPhone()]);
  const carryOn = async (by: Page, title: string) => {
    // The page for signing in has the same title.
    await button(by, 'Carry on').waitFor();
    await arrive(by, 'Welcome back');
    await press(by, 'Carry on');
    await arrive(by, title);
  };
  // The title is that of the page where the sign-up resumes, which can be an earlier one than the
  // page just left.
  const leaveAndReturn = async (title: string) => {
    await pressBack(page);
    await press(page, 'Create account');
    await carryOn(page, title);
  };

  await giveDetails(page);
  // Reloading discards what the running page holds in memory, so the sign-up can resume only from
  // what was kept elsewhere.
  await page.reload();
  await press(page, 'Create account');
  await carryOn(page, 'Check your email');
  await typeLastCode(page, 'Code');
  await arrive(page, 'Your mobile number');
  await leaveAndReturn('Your mobile number');
  await confirmMobile(page);
  await arrive(page, 'Photo of your passport');
  await leaveAndReturn('Photo of your passport');
  await takePassport(page);
  await heading(page, 'Quick face check').waitFor();
  await pressBack(page);
  // The camera's page has the same title.
  await page.getByText('Three short moves so we know it is really you.').waitFor();
  await arrive(page, 'Quick face check');
  // The photo has not been sent yet, and does not stay on a phone whose owner has left.
  await leaveAndReturn('Photo of your passport');
  await takePassport(page);
  await turnHead(page);
  await arrive(page, 'Terms, privacy and Dar Ozor');
  // Only the first finalize call fails. The second comes from the other phone and goes through.
  await stage.control('rules', { path: '/auth/signup/finalize', status: 500, times: 1 });
  await acceptRules(page);
  await page.getByText('Request failed (500)').waitFor();
  await leaveAndReturn('Terms, privacy and Dar Ozor');

  // This phone has taken no part in the sign-up so far, so the step it resumes at must come from
  // the account.
  await logIn(other.page);
  await carryOn(other.page, 'Terms, privacy and Dar Ozor');
  await acceptRules(other.page);
  await arrive(other.page, 'Thanks');
});

test('a wrong password can be replaced; without the wizard the older form leads to the reviewers', async () => {
  // Set before the phone is opened, so that the app finds the wizard switched off from the start.
  await stage.control('release', { signupV2Enabled: false });
  const { page } = await openPhone();
  await logIn(page);
  await page.getByText('The email address or password is not right.').waitFor();
  await arrive(page, 'Welcome back');
  await press(page, 'Forgot password?');
  await arrive(page, 'Reset your password');
  // No address is typed on this page; the message below names the one entered at login, so it must
  // have been carried over.
  await press(page, 'Send reset link');
  await page.getByText(`If an account exists for ${ROBIN.email}`).waitFor();

  await press(page, 'Back to login');
  await press(page, 'Back to welcome screen');
  await press(page, 'Create account');
  await arrive(page, 'Create your account');
  await type(page, 'Choose a handle', 'Noor');
  await page.getByText('That handle is taken. Try another.').waitFor();
  await type(page, 'Your name', 'Robin');
  // fill replaces the whole text, so the taken handle is gone before the form is sent.
  await type(page, 'Choose a handle', 'Robin');
  await type(page, 'Email address', ROBIN.email);
  await type(page, 'Password', ROBIN.password);
  // This form is given the date with hyphens, while the wizard's field is given it with spaces.
  await type(page, 'Date of birth', '1990-05-17');
  await press(page, 'Trans man');
  await press(page, 'Continue');
  await arrive(page, 'Verify your identity');
  await press(page, 'Tap to take or choose a photo');
  await press(page, 'Use this photo');
  await press(page, 'Record the liveness check');
  await turnHead(page);
  await button(page, 'Liveness check recorded. Tap to redo.').waitFor();
  await press(page, 'Continue');
  await arrive(page, 'Almost there');
  await page.getByRole('checkbox', { name: 'I agree' }).click();
  await press(page, 'Submit ID for verification');
  await arrive(page, 'Application submitted');

  // The page stays while she looks at other apps. The phone's back button leads to the way in.
  await putAway(page);
  // The heading is already there, so waiting for it alone would pass at once. The pause gives the
  // page time to change if it wrongly would.
  await page.waitForTimeout(500);
  await heading(page, 'Application submitted').waitFor();
  await pressBack(page);
  await button(page, 'Create account').waitFor();
});

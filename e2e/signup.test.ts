import assert from 'node:assert/strict';
import { after, before, beforeEach, test } from 'node:test';
import type { Page } from 'playwright-core';
import { accessibilityFaults, type Phone, type Stage, setStage } from './harness.ts';

const ROBIN = { email: 'robin@example.com', password: 'a-good-password' };

let stage: Stage;
before(async () => {
  stage = await setStage();
});
after(() => stage.close());
beforeEach(() => stage.control('reset'));

const openPhone = (): Promise<Phone> => stage.openPhone({ launch: { camera: 'scripted' } });
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();
const type = (page: Page, name: string, text: string) => page.getByRole('textbox', { name, exact: true }).fill(text);

/** The road has come to this page, and everybody can find their way on it. */
async function arrive(page: Page, title: string) {
  await page.getByRole('heading', { name: title, exact: true }).waitFor();
  assert.deepEqual(await accessibilityFaults(page), [], title);
}

async function typeLastCode(page: Page, name: string) {
  // The field appears once the code has been sent.
  await page.getByRole('textbox', { name, exact: true }).waitFor();
  const answer = await fetch(`${stage.standIn.url}/control/codes`);
  const codes = (await answer.json()) as { code: string }[];
  await type(page, name, codes.at(-1)?.code ?? '');
  await press(page, 'Confirm');
}

async function logIn(page: Page) {
  await press(page, 'Log in');
  await type(page, 'Email address', ROBIN.email);
  await type(page, 'Password', ROBIN.password);
  await press(page, 'Log in');
}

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
  await type(page, 'Working name', 'Robin');
  await press(page, 'Continue');
  await arrive(page, 'Check your email');
}

/** Turns the head as the screen asks, three times. */
async function turnHead(page: Page) {
  const ways = { left: { yaw: -40 }, right: { yaw: 40 }, up: { pitch: 40 }, down: { pitch: -40 } };
  await press(page, 'Start');
  for (const turn of [1, 2, 3]) {
    await page.getByLabel(`Turn ${turn} of 3`).waitFor();
    const prompt = (await page.getByRole('heading', { name: 'your head slowly' }).textContent()) ?? '';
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
  const { page, complaints } = await openPhone();
  await giveDetails(page);
  await typeLastCode(page, 'Code');
  await arrive(page, 'Your mobile number');
  await type(page, 'Mobile', '07700 900123');
  await press(page, 'Send code');
  await typeLastCode(page, 'Code we texted you');

  await arrive(page, 'Photo of your passport');
  await press(page, 'Take photo');
  await press(page, 'Use this photo');
  await turnHead(page);

  await arrive(page, 'Terms, privacy and Dar Ozor');
  await press(page, 'Scroll to the end to continue');
  await page.getByRole('checkbox').click();
  await press(page, 'Send for review');
  await arrive(page, 'Thanks, Robin');
  await press(page, 'Sign out');

  await stage.control('account', { username: 'robin', status: 'approved' });
  await logIn(page);
  await page.getByRole('button', { name: 'Caveo' }).first().waitFor();
  assert.deepEqual(complaints, []);
});

test('a sign-up broken off goes on where it stopped, on this phone and on another', async () => {
  const { page, complaints } = await openPhone();
  await giveDetails(page);
  await page.reload();
  await press(page, 'Create account');
  await arrive(page, 'Welcome back');
  await press(page, 'Carry on');
  await arrive(page, 'Check your email');
  await typeLastCode(page, 'Code');
  await arrive(page, 'Your mobile number');

  const other = await openPhone();
  await logIn(other.page);
  await arrive(other.page, 'Welcome back');
  await press(other.page, 'Carry on');
  await arrive(other.page, 'Your mobile number');
  assert.deepEqual([...complaints, ...other.complaints], []);
});

test('a wrong password can be replaced; without the wizard the older form opens', async () => {
  await stage.control('release', { signupV2Enabled: false });
  const { page, complaints } = await openPhone();
  await logIn(page);
  await page.getByText('The email address or password is not right.').waitFor();
  await arrive(page, 'Welcome back');
  await press(page, 'Forgot password?');
  await arrive(page, 'Reset your password');
  await press(page, 'Send reset link');
  await page.getByText(`If an account exists for ${ROBIN.email}`).waitFor();

  await press(page, 'Back to login');
  await press(page, 'Back to welcome screen');
  await press(page, 'Create account');
  await arrive(page, 'Create your account');
  await type(page, 'Choose a handle', 'Noor');
  await page.getByText('That handle is taken. Try another.').waitFor();
  assert.deepEqual(complaints, []);
});

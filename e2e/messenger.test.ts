import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Page } from 'playwright-core';
import {
  assertAccessible,
  button,
  field,
  type Phone,
  type PhoneOptions,
  pressBack,
  setTestStage,
  tab,
} from './harness.ts';

const stage = setTestStage();

/** The pages below stay in the document, hence the last one. */
const shows = (page: Page, text: string | RegExp) => page.getByText(text).last().waitFor();
const back = (page: Page) => button(page, 'Back').click();

async function open(username: string, options?: PhoneOptions): Promise<Phone> {
  const phone = await stage.openPhoneOf(username, { width: 360, ...options });
  await tab(phone.page, 'Messages').click();
  await button(phone.page, 'New').waitFor();
  return phone;
}

async function write(page: Page, text: string) {
  await field(page, /^(Message|One-time message)/)
    .last()
    .fill(text);
  await button(page, 'Send').click();
}

/** From the messenger's home to a conversation with the owner of this handle. */
async function find(page: Page, handle: string) {
  await button(page, 'New').click();
  await button(page, 'Enter a handle').click();
  await field(page, 'exact handle').fill(handle);
  await page.keyboard.press('Enter');
  await button(page, 'Message them').click();
}

async function accept(page: Page) {
  await button(page, /^Accept, /).waitFor();
  await button(page, /^Accept, /).click();
}

/** Two people who have accepted each other, with the conversation open on both phones. */
async function openPair() {
  const [noor, theo] = await Promise.all([open('noor'), open('theo')]);
  await find(noor.page, 'theo');
  await write(noor.page, 'Hello Theo');
  await accept(theo.page);
  await write(theo.page, 'Hello Noor');
  await shows(noor.page, 'Hello Noor');
  return { noor, theo };
}

test('a stranger writes by code; what is sent while her phone is off arrives later', async () => {
  const theo = await open('theo');
  await button(theo.page, 'New').click();
  await button(theo.page, 'Show my code').last().click();
  await theo.context.grantPermissions(['clipboard-read', 'clipboard-write']);
  await button(theo.page, 'Copy link').click();
  await button(theo.page, 'OK').click();
  const link = await theo.page.evaluate(() => navigator.clipboard.readText());
  await back(theo.page);

  const noor = await open('noor', { launch: { camera: 'scripted' } });
  await button(noor.page, 'New').click();
  await button(noor.page, 'Scan a code').click();
  await noor.page.waitForTimeout(1000);
  await noor.page.evaluate((text) => window.phone.camera.showCode(text), link);
  await button(noor.page, 'Message them').click();
  const address = theo.page.url();
  await theo.page.goto('about:blank');
  await write(noor.page, 'Are you working tonight?');
  await write(noor.page, 'Somebody asks for you');
  await shows(noor.page, 'Sent');

  await theo.page.goto(address);
  await tab(theo.page, /Messages$/).click();
  await shows(theo.page, 'Waiting on you');
  await accept(theo.page);
  await shows(theo.page, 'Are you working tonight?');
  await shows(theo.page, 'Somebody asks for you');
  await shows(noor.page, 'Read');
});

test('photos, voice notes and one-time messages', async () => {
  const { noor, theo } = await openPair();
  const chooser = noor.page.waitForEvent('filechooser');
  await button(noor.page, 'Add to message').click();
  await button(noor.page, 'Photo').click();
  const picture = await noor.page.screenshot();
  await (await chooser).setFiles({ name: 'door.png', mimeType: 'image/png', buffer: picture });
  await button(theo.page, 'Photo').click();
  await theo.page.getByRole('dialog', { name: 'Photo' }).waitFor();
  await button(theo.page, 'Close').click();

  const microphone = await button(noor.page, 'Voice note').boundingBox();
  assert(microphone);
  await noor.page.mouse.move(microphone.x + 20, microphone.y + 20);
  await noor.page.mouse.down();
  await shows(noor.page, 'Slide to cancel');
  await noor.page.waitForTimeout(1500);
  await noor.page.mouse.up();
  await button(theo.page, /^Voice note, 0:0/).click();
  await assertAccessible(theo.page);

  // A recording that goes on without the finger ends with the app's time in front, and can still be sent.
  await noor.page.mouse.down();
  await noor.page.waitForTimeout(1200);
  await noor.page.mouse.move(microphone.x + 20, microphone.y - 80);
  await noor.page.mouse.up();
  await noor.page.evaluate(() => window.phone.background());
  const length = await noor.page.getByRole('timer').textContent();
  await noor.page.waitForTimeout(2000);
  await noor.page.evaluate(() => window.phone.foreground());
  assert.equal(await noor.page.getByRole('timer').textContent(), length);
  await button(noor.page, 'Send').click();
  await button(theo.page, /^Voice note, 0:0/)
    .nth(1)
    .waitFor();

  await button(noor.page, 'Add to message').click();
  await button(noor.page, /^One-time/).click();
  // A touch of the microphone by mistake sends nothing, and leaves the setting for what comes next.
  await noor.page.mouse.move(microphone.x + 20, microphone.y + 20);
  await noor.page.mouse.down();
  await noor.page.mouse.up();
  await field(noor.page, /^One-time message/).waitFor();
  await write(noor.page, 'The door code is 4711');
  await button(theo.page, /opens once/).click();
  await shows(theo.page, 'The door code is 4711');
  await button(theo.page, 'Done').click();
  await shows(theo.page, 'Opened, no longer available');
  assert.equal(await theo.page.getByText('The door code is 4711').count(), 0);
});

test('a thread that was scrolled up stays there, and leads back to what is new', async () => {
  const { noor, theo } = await openPair();
  const { page } = noor;
  for (let line = 1; line <= 25; line += 1) await write(theo.page, `Line ${line}`);
  await shows(page, /^Line 25$/);
  await page.mouse.move(180, 300);
  await page.mouse.wheel(0, -600);
  await button(page, 'Newest messages').waitFor();
  const middle = page.getByText(/^Line 10$/).last();
  const before = await middle.boundingBox();
  await write(theo.page, 'One more');
  await button(page, 'New messages').waitFor();
  assert.deepEqual(await middle.boundingBox(), before);
  await button(page, 'New messages').click();
  await button(page, 'New messages').waitFor({ state: 'detached' });
  const newest = await page.getByText('One more').last().boundingBox();
  assert(newest && newest.y < 844);
});

test('two people compare safety words and call each other, with a third in a group', async () => {
  const { noor, theo } = await openPair();
  const words = async ({ page }: Phone, handle: string) => {
    await button(page, handle).click();
    await button(page, /^Check it's them/).click();
    await button(page, "They match, it's them").waitFor();
    const shown = await page.getByText(/^[a-z]{3,}$/).allTextContents();
    await button(page, "They match, it's them").click();
    await back(page);
    return shown;
  };
  const [own, theirs] = [await words(noor, '@theo'), await words(theo, '@noor')];
  assert.equal(own.length, 9);
  assert.deepEqual(own, theirs);

  await button(noor.page, 'Voice call').click();
  await button(theo.page, 'Accept').click();
  await noor.page.getByRole('timer').waitFor();
  await theo.page.getByRole('timer').waitFor();
  await button(noor.page, 'End').click();
  await shows(noor.page, /^Outgoing call/);

  const ploy = await open('ploy');
  await back(noor.page);
  await back(noor.page);
  await find(noor.page, 'ploy');
  await write(noor.page, 'Join us');
  await accept(ploy.page);
  await write(ploy.page, 'Gladly');
  await shows(noor.page, 'Gladly');
  await back(noor.page);
  await back(noor.page);
  await button(noor.page, 'New').click();
  await button(noor.page, 'New group').click();
  await field(noor.page, 'Group name').fill('Night shift');
  await noor.page.getByRole('checkbox', { name: '@theo' }).click();
  await noor.page.getByRole('checkbox', { name: '@ploy' }).click();
  await button(noor.page, 'Create group').click();
  await back(theo.page);
  await back(ploy.page);
  await button(theo.page, 'Join, @noor').click();
  await button(ploy.page, 'Join, @noor').click();
  await write(noor.page, 'Who is in tonight?');
  await button(theo.page, /^Group.*Who is in tonight/).click();
  await button(ploy.page, /^Group.*Who is in tonight/).click();
  await write(ploy.page, 'I am');
  await shows(theo.page, /^I am$/);

  // A group call rings over whatever page the others look at.
  await back(ploy.page);
  await tab(ploy.page, 'Apps').click();
  await button(noor.page, 'Group call').click();
  await button(theo.page, 'Join').click();
  await button(ploy.page, 'Join').click();
  await shows(noor.page, '3 on the call');
  for (const { page } of [noor, theo, ploy]) await button(page, 'Leave').click();
});

test('a draft stays, and the back button takes what lies on top', async () => {
  const { noor, theo } = await openPair();
  const { page } = noor;
  const message = field(page, 'Message').last();
  await message.fill('Half a sentence');
  await button(page, 'Add to message').click();
  // What is open keeps its place above the pages while the app is in the background.
  await page.evaluate(() => {
    window.phone.background();
    window.phone.foreground();
    window.phone.back();
  });
  await page.getByRole('dialog', { name: 'Add to message' }).waitFor({ state: 'detached' });
  await tab(page, 'Messages').waitFor({ state: 'detached' });

  await button(theo.page, 'Voice call').click();
  await button(page, 'Accept').waitFor();
  await pressBack(page);
  await button(page, 'Accept').click();
  await page.getByRole('timer').waitFor();
  await pressBack(page);
  // The call goes on above the launcher, and a tap on it leads back.
  await button(page, 'Check in on me').waitFor();
  await button(page, /^\d:\d\d$/).click();
  await button(page, 'End').click();
  await tab(page, 'Messages').click();
  await button(page, /^@theo/).click();
  assert.equal(await message.inputValue(), 'Half a sentence');
  assert.equal(await page.getByText('Waiting on you').count(), 0);
});

test('who is reported and blocked is heard no more', async () => {
  const { noor, theo } = await openPair();
  await button(noor.page, '@theo').click();
  await stage.control('rules', { path: '/messenger/messages/report', status: 503, times: 2 });
  const sendReport = async () => {
    await button(noor.page, 'Report @theo').click();
    await noor.page.getByRole('radio', { name: 'Threats, harassment or stalking' }).click();
    await assertAccessible(noor.page);
    await button(noor.page, 'Send report').click();
    await shows(noor.page, 'No one blocked');
  };
  // Until a report was taken, the conversation is there, which is the evidence.
  await sendReport();
  await back(noor.page);
  await button(noor.page, 'Message').click();
  await shows(noor.page, 'Hello Noor');
  await button(noor.page, '@theo').click();
  // The form stays as it was filled in.
  await sendReport();
  await tab(noor.page, 'Apps').click();
  await tab(noor.page, 'Messages').click();
  await noor.page.getByRole('radio', { name: 'Threats, harassment or stalking', checked: true }).waitFor();
  await button(noor.page, 'Attach messages').click();
  await noor.page.getByRole('checkbox').first().click();
  await button(noor.page, 'Attach 1 messages').click();
  await button(noor.page, 'Try again').click();
  await shows(noor.page, 'Nothing here yet');
  await write(theo.page, 'Answer me');
  await theo.page.waitForTimeout(1500);
  assert.equal(await noor.page.getByText('Answer me').count(), 0);

  // An answer could not reach her: nobody can be called or written to until the block has ended.
  await find(noor.page, 'theo');
  await button(noor.page, '@theo').click();
  assert(await button(noor.page, 'Call').isDisabled());
  await button(noor.page, 'Unblock').click();
  await button(noor.page, 'Block @theo').click();
  await button(noor.page.getByRole('alertdialog'), 'Block').click();
  await find(noor.page, 'theo');
  await button(noor.page, 'Unblock').waitFor();
  assert.equal(await field(noor.page, 'Message').count(), 0);
  await button(noor.page, 'Unblock').click();
  await field(noor.page, 'Message').waitFor();
});

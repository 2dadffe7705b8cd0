import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Page } from 'playwright-core';
import {
  assertAccessible,
  button,
  field,
  heading,
  openRoute,
  type Phone,
  type PhoneOptions,
  passFirstStart,
  pressBack,
  putAway,
  setTestStage,
  tab,
} from './harness.ts';

const stage = setTestStage();

/** Opens Caveo from the launcher and accepts its rules. */
async function openCaveo(username: string, options: PhoneOptions = {}): Promise<Phone> {
  const phone = await stage.openPhoneOf(username, options);
  const { page } = phone;
  await button(page, /^Caveo/).click();
  await button(page, /^(I understand|เข้าใจแล้ว)$/).click();
  return phone;
}

/** Fills in the red form, which has its subject already, and sends it. */
async function fileRedFlag(page: Page) {
  for (const name of ['Violence', 'Aggressive', 'A weapon was involved', 'Verbally abusive']) {
    await page.getByRole('checkbox', { name }).click();
  }
  await field(page, 'What happened?').fill('He was late. '.repeat(7));
  await button(page, 'Submit report').click();
  await heading(page, 'Report submitted').waitFor();
}

/** A small picture as the phone's picker hands it out. */
const PICTURE = {
  mime: 'image/png',
  base64: 'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
};

test('a flagged number is found and its card shared', async () => {
  const phone = await openCaveo('marisol');
  const { page } = phone;
  await page.getByPlaceholder('+44 7700 900000').fill('07700 900123');
  await button(page, 'Search phone').click();

  await page.getByText('High risk: do not engage').waitFor();
  await assertAccessible(page);
  await button(page, 'Share a warning card').click();
  const sheet = page.getByRole('dialog', { name: 'Share a warning card' });
  await sheet.getByRole('img').waitFor();
  await assertAccessible(page);
  await button(sheet, 'Share').click();
  await sheet.waitFor({ state: 'detached' });

  const shared = await page.evaluate(() => window.phone.calls.filter(({ module }) => module === 'ShareCard'));
  assert.equal(shared.length, 1);
  assert.equal(Buffer.from(String(shared[0]?.args[0]), 'base64').subarray(1, 4).toString(), 'PNG');

  await button(page, 'Back').click();
  await button(page, /07700 900123.*5 reports/s).waitFor();
});

test('a red flag with three photos, filed in Thai, reads right to a colleague in English', async () => {
  const ploy = await openCaveo('ploy', { locale: 'th-TH' });
  const { page } = ploy;
  // The back end refuses it in English.
  await field(page, 'หมายเลข').fill('12');
  await button(page, 'ค้นหาหมายเลข').click();
  await page.getByText(/^กรุณากรอกหมายเลขโทรศัพท์ให้ถูกต้อง/).waitFor();
  await tab(page, 'Red flag').click();
  await field(page, 'หมายเลข').fill('07700 900998');
  await page.getByRole('checkbox', { name: 'ปล้น' }).click();
  await page.getByRole('checkbox', { name: 'ไม่จ่าย' }).click();
  const submit = button(page, 'ส่งรายงาน');
  await submit.click();
  await page.getByText('เลือกสรุปสั้น ๆ อย่างน้อยสองข้อ').waitFor();
  await page.getByRole('checkbox', { name: 'เอาเงินสดไป' }).click();
  await page.getByRole('checkbox', { name: 'อื่น ๆ' }).last().click();
  await field(page, 'เกิดอะไรขึ้น?').fill('เขาเอาเงินไป');
  await submit.click();
  await page.getByText('กรุณาเขียนอย่างน้อย 20 คำ').waitFor();
  const account = 'เขาขอน้ำดื่มหนึ่งแก้ว พอฉันเดินเข้าไปในครัว เขาก็เปิดลิ้นชักแล้วหยิบเงินทั้งหมดออกไป จากนั้นก็รีบวิ่งหนีลงบันได';
  await field(page, 'เกิดอะไรขึ้น?').fill(account);
  await page.getByPlaceholder('วัน/เดือน/ปี ค.ศ.').pressSequentially('05032026');

  await page.evaluate((picture) => {
    window.phone.answer('MediaPicker.pickImage', picture);
    window.phone.answer('MediaPicker.pickImages', [picture, picture]);
  }, PICTURE);
  for (const source of ['Take photo', 'Choose from gallery']) {
    await button(page, /แตะเพื่อเพิ่ม/).click();
    await button(page, source).click();
  }
  await page.getByText(/3\/5/).waitFor();
  await assertAccessible(page);
  await submit.click();
  await heading(page, 'ส่งรายงานแล้ว').waitFor();

  const marisol = await openCaveo('marisol');
  await marisol.page.getByPlaceholder('+44 7700 900000').fill('+44 7700 900998');
  await button(marisol.page, 'Search phone').click();
  await marisol.page.getByText('Robbery / Theft', { exact: true }).waitFor();
  await marisol.page.getByText('05 Mar 2026').waitFor();
  await marisol.page.getByText('3 photos attached').waitFor();
  const told = `Also: Refused to Pay / Payment Issue\n• Took cash\n• Other\n${account}`;
  assert.equal(await marisol.page.getByText('Also:').textContent(), told);
});

test('a half-written flag outlives a change of tabs, shows what is missing at its fields, and warns once it is sent', async () => {
  const phone = await openCaveo('marisol');
  const { page } = phone;
  const account = field(page, 'What happened?');
  await page.getByPlaceholder('+44 7700 900000').fill('07700 900999');
  await button(page, 'Search phone').click();
  await page.getByText('Not on Caveo').waitFor();
  await button(page, 'File a red flag').click();
  await account.fill('He was late.');
  await tab(page, 'Green flag').click();
  await tab(page, 'Red flag').click();
  assert.equal(await account.inputValue(), 'He was late.');

  // The first field that is wrong comes into sight.
  await button(page, 'Submit report').click();
  const missing = page.getByText('Please select exactly two categories.');
  await missing.waitFor();
  assert.equal(await page.getByText('Please write at least 20 words').count(), 0);
  await page.waitForFunction((text) => {
    const top = document.evaluate(text, document, null, 9).singleNodeValue as HTMLElement | null;
    return (top?.getBoundingClientRect().top ?? -1) > 0;
  }, '//*[text()="Please select exactly two categories."]');
  for (const name of ['Violence', 'Aggressive', 'A weapon was involved', 'Verbally abusive']) {
    await page.getByRole('checkbox', { name }).click();
  }
  assert.equal(await missing.count(), 0);
  await account.fill('He was late. '.repeat(7));
  await page.getByPlaceholder('DD/MM/YYYY').fill('01/01/2099');
  await button(page, 'Submit report').click();
  await page.getByText('The date is in the future.').waitFor();
  await page.locator('input:focus[placeholder="DD/MM/YYYY"]').waitFor();
  await page.getByPlaceholder('DD/MM/YYYY').fill('');
  assert.equal(await page.getByText('The date is in the future.').count(), 0);

  // A message lies over the form when it turns out that the flag was not sent.
  await stage.control('rules', { path: '/caveo/reports', method: 'POST', status: 500, delayMs: 1000, times: 1 });
  await button(page, 'Submit report').click();
  // What she added now would be gone with the flag.
  await page.locator('textarea[readonly]').waitFor();
  const message = { event_type: 'messages.new_message', thread_id: 'u-noor' };
  await page.evaluate((data) => window.phone.push(data, { opened: true }), message);
  await page.getByText('Red flag: Request failed (500)').waitFor();
  await pressBack(page);
  await openRoute(page, 'ReportForm');
  await page.getByText(/^Request failed/).waitFor();
  await button(page, 'Submit report').click();
  await heading(page, 'Report submitted').waitFor();
  await button(page, 'Done').click();
  assert.equal(await account.inputValue(), '');
});

test('a text with three numbers, shared into the locked app, leads after the PIN to their verdicts', async () => {
  const { page } = await stage.openPhone({ isFirstStart: true });
  await passFirstStart(page, 'marisol');
  await button(page, /^Caveo/).waitFor();
  await page.evaluate(() => {
    const now = Date.now;
    window.phone.background();
    Date.now = () => now() + 180000;
    window.phone.share('Tonight? 07700 900123 8pm, or 020 7946 0999. Not +44 7700 900345!');
    window.phone.foreground();
  });
  await heading(page, 'Enter your PIN').waitFor();
  await page.waitForTimeout(500);
  await page.getByLabel('PIN').pressSequentially('2580');

  await heading(page, '2 of 3 numbers have red flags').waitFor();
  await button(page, /07700 900123.*5 reports/s).waitFor();
  await button(page, /07700 900345.*4 reports/s).waitFor();
  await button(page, /020 7946 0999.*Nothing reported/s).waitFor();

  // A check that fails leaves the warnings alone.
  await stage.control('rules', { path: '/lookup/gateway', status: 500, times: 1 });
  await putAway(page);
  await page.getByText('Couldn’t check right now, try again.').waitFor();
  await button(page, /07700 900123.*5 reports/s).waitFor();
  assert.equal(await page.getByText('Nothing reported').count(), 0);
  await button(page, 'Try again').click();
  await button(page, /020 7946 0999.*Nothing reported/s).click();

  // A look at the form leaves the answer alone. Her own flag counts, also from the tab: the search does not go on
  // saying that there is none.
  await button(page, 'I understand').click();
  await page.getByText('Not on Caveo').waitFor();
  await button(page, 'File a red flag').click();
  await field(page, 'What happened?').waitFor();
  await pressBack(page);
  await page.getByText('Not on Caveo').waitFor();
  await tab(page, 'Red flag').click();
  await fileRedFlag(page);
  await pressBack(page);
  await button(page, 'Search phone').waitFor();
  await pressBack(page);
  await heading(page, '3 of 3 numbers have red flags').waitFor();
});

test('the answer about one number never stands for another, however they come in', async () => {
  const phone = await openCaveo('marisol');
  const { page } = phone;
  const ask = (prefill: string) =>
    page.evaluate((number) => window.phone.navigate('Search', { prefill: number }), prefill);
  const danger = page.getByText('High risk: do not engage');
  const nothing = page.getByText('Not on Caveo');
  const back = button(page, 'Back');
  const searches: string[] = [];
  page.on('request', (request) => {
    if (request.url().includes('/search/phone/')) searches.push(request.url().slice(-6));
  });

  // The same number is searched each time it is asked for, unless its own warning is on screen.
  await ask('+447700900123');
  await danger.waitFor();
  await ask('+447700900123');
  for (let times = 0; times < 2; times += 1) {
    const asked = page.waitForResponse(/900999$/);
    await ask('+447700900999');
    await asked;
    await nothing.waitFor();
  }
  assert.deepEqual(searches, ['900123', '900999', '900999']);

  // Opened without a number, the page is empty and shows no earlier answer.
  await page.evaluate(() => window.phone.share('See you at eight'));
  await button(page, 'Open Caveo search').click();
  await button(page, 'Search phone').waitFor();
  assert.equal(await nothing.count(), 0);

  // A text that could not be checked says so, and is checked when asked for.
  await ask('+447700900999');
  await nothing.waitFor();
  await stage.control('rules', { path: '/lookup/gateway', status: 500, times: 1 });
  await page.evaluate(() => window.phone.share('Dan 07700 900123 8pm'));
  await button(page, 'Try again').click();
  await button(page, 'See the reports').waitFor();
  // The same text, shared once more, is checked once more.
  await stage.control('rules', { path: '/lookup/gateway', status: 500, times: 1 });
  await page.evaluate(() => window.phone.share('Dan 07700 900123 8pm'));
  await button(page, 'Try again').click();
  await button(page, 'See the reports').click();
  await danger.waitFor();

  await ask('+447700900999');
  await nothing.waitFor();
  // The next answer is late: meanwhile the old one is gone.
  await stage.control('rules', { path: '/caveo/search/phone/*900123', delayMs: 1500, times: 1 });
  await ask('+447700900123');
  await nothing.waitFor({ state: 'detached' });
  await danger.waitFor();

  // A user name may look like a number; here only the number was reported.
  const nobody = { type: 'username', redFlags: [], greenFlags: [], redFlagCount: 0, greenFlagCount: 0 };
  await stage.control('rules', { path: '/caveo/search/username/*', status: 200, body: nobody, times: 1 });
  await back.click();
  await page.getByRole('radio', { name: 'Username' }).click();
  await page.getByRole('textbox').fill('+447700900123');
  await button(page, 'Search username').click();
  await nothing.waitFor();
  await ask('+447700900123');
  await danger.waitFor();

  // The first of two searches answers last.
  await stage.control('rules', { path: '/caveo/search/phone/*900999', delayMs: 1500, times: 1 });
  await ask('+447700900999');
  await ask('+447700900123');
  await danger.waitFor();
  await page.waitForTimeout(1800);
  assert(await danger.isVisible());

  // A row of the history leaves the text in the field, and chooses its own kind.
  await back.click();
  await page.getByRole('radio', { name: 'Email' }).click();
  await page.getByRole('textbox').fill('sam@example.com');
  await button(page, /447700900999.*Nothing reported/s).click();
  await back.click();
  assert.equal(await page.getByRole('textbox').inputValue(), 'sam@example.com');
  await button(page, 'Search phone').waitFor();

  // One that fails leaves no answer behind.
  await ask('+447700900999');
  await nothing.waitFor();
  await stage.control('rules', {
    path: '/caveo/search/*',
    status: 500,
    body: { error: { message: 'Out of order.' } },
    times: 1,
  });
  await ask('+447700900123');
  await page.getByText('Out of order.').waitFor();
  assert.equal(await nothing.count(), 0);
  // The button then tries the one that has failed again, not whoever stood in the field.
  await stage.control('rules', { path: '/caveo/search/*', status: 500, times: 1 });
  await button(page, /447700900999/).click();
  await page.getByText('Request failed (500)').waitFor();
  assert.equal(await page.getByRole('textbox').inputValue(), '+447700900999');
});

test('whoever texted or called is checked once that is allowed, until it is turned off', async () => {
  const { page } = await openCaveo('marisol');
  const card = button(page, /Check my texts and calls/);
  await card.click();
  await page.evaluate(() => window.phone.answer('PhoneHistory.requestPermissions', { sms: true, callLog: false }));
  await button(page, 'Turn on').click();
  await page.getByText(/needs access to both/).waitFor();
  await assertAccessible(page);
  await button(page, 'Turn on').click();

  const found = page.getByText('1 number has red flags out of 4 that texted or called you.');
  await found.waitFor();
  await assertAccessible(page);
  // Each visit checks them anew, unless she has taken back the access to one of the two.
  const failure = page.getByText('Couldn’t check right now, try again.');
  await page.evaluate(() => window.phone.answer('PhoneHistory.hasPermissions', { sms: false, callLog: true }));
  await openRoute(page, 'Faq');
  await pressBack(page);
  await failure.waitFor();
  await openRoute(page, 'Faq');
  await pressBack(page);
  await found.waitFor();
  const back = button(page, 'Back');
  await Promise.all([page.waitForResponse('**/lookup/gateway'), back.click()]);
  await card.getByText('1 number has red flags').waitFor();

  // A failed check says so; the next one does not show "no texts or calls" while it runs.
  await stage.control('rules', { path: '/lookup/gateway', status: 500, times: 1 });
  await card.click();
  await failure.waitFor();
  await stage.control('rules', { path: '/lookup/gateway', delayMs: 2500, times: 1 });
  await button(page, 'Try again').click();
  await page.getByRole('progressbar').waitFor();
  assert.equal(await page.getByText('No texts or calls in the last 30 days.').count(), 0);
  await found.waitFor();
  await back.click();
  await card.getByText('1 number has red flags').waitFor();
  await card.click();
  await page.getByRole('switch').click();
  await card.getByText('Off').waitFor();
});

test('a member adds to a report of hers and asks for its withdrawal', async () => {
  const { page } = await openCaveo('marisol');
  await stage.control('rules', { path: '/caveo/users/me', status: 500, times: 1 });
  await tab(page, 'My Caveo').click();
  await page.getByText('Request failed (500)').waitFor();
  await button(page, 'Try again').click();
  await button(page, /\d Red flags filed/).click();
  await button(page, /••••/).first().click();
  await field(page, 'Add update').fill('He was here again.');
  await button(page, 'Add update').click();
  await page.getByText('He was here again.').waitFor();
  await assertAccessible(page);

  await button(page, 'Request withdrawal').click();
  const sheet = page.getByRole('dialog', { name: 'Request withdrawal' });
  assert(await button(sheet, 'Send request').isDisabled());
  await sheet.getByRole('textbox').pressSequentially('It was his brother.');
  await assertAccessible(page);
  // The sheet does not cover a page that comes to the front, such as a colleague's alarm.
  await openRoute(page, 'Faq');
  await sheet.waitFor({ state: 'detached' });
  await pressBack(page);
  await button(sheet, 'Send request').click();
  await button(page, 'OK').click();
  assert(await button(page, 'Withdrawal requested').isDisabled());
});

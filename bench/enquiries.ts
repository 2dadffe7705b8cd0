/*
 * Times scrolling in an inbox and in one of its threads, each at two lengths, with the same
 * timeScrolling as the boards. The back end is filled first; then a signed-in phone goes to the
 * inbox and from there into the conversation whose button begins with Regular.
 */
import { setStage } from '../e2e/harness.ts';
import { timeScrolling } from './boards.ts';

/** A provider's inbox and one of its threads, which both come whole, with ten rows and with a thousand. */
export async function benchEnquiries() {
  const stage = await setStage();
  console.log('\nScrolling the enquiries of a listing, on the same slow phone');
  for (const size of [10, 1000]) {
    await stage.control('reset');
    await stage.control('escorts/fill', { username: 'marisol', conversations: size, messages: size });
    const { page, context } = await stage.openPhone({ signedInAs: { username: 'marisol' } });
    await page.getByRole('tab', { name: 'Apps' }).waitFor();
    await page.evaluate(() => window.phone.navigate('EscortsEnquiries'));
    const regular = page.getByRole('button', { name: /^Regular/ });
    await regular.waitFor();
    console.log(`  ${String(size).padStart(5)} enquiries: ${await timeScrolling(page)}`);
    // The inbox is opened anew, since the timing has moved the list about.
    await page.evaluate(() => window.phone.back());
    await page.evaluate(() => window.phone.navigate('EscortsEnquiries'));
    await regular.click();
    await page.getByRole('textbox', { name: 'Reply…' }).waitFor();
    // The dot keeps Message 10 and its like from matching.
    await page
      .getByText(/^Message 1\./)
      .last()
      .waitFor();
    console.log(`  ${String(size).padStart(5)} messages: ${await timeScrolling(page)}`);
    await context.close();
  }
  await stage.close();
}

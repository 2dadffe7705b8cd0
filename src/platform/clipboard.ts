import { setStringAsync } from 'expo-clipboard';

/** Puts a text on the clipboard, for other apps, too. */
export async function copyText(text: string): Promise<void> {
  if (!(await setStringAsync(text))) throw new Error('The clipboard did not take the text.');
}

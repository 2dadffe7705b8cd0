import { config } from '#/base/config';
import { ignoreFailure, inBackground } from '#/base/inBackground';
import { openLink } from '#/platform/links';
import { shareText } from '#/platform/share';

export const WEBSITE_URL = config.websiteUrl;
/** The address as people see it: without the scheme. */
export const WEBSITE_DISPLAY = WEBSITE_URL.replace(/^https?:\/\//, '');
export const PRIVACY_POLICY_URL = `${WEBSITE_URL}/privacy.html`;
export const TERMS_URL = `${WEBSITE_URL}/terms.html`;
export const SUPPORT_EMAIL = config.supportEmail;
export const FEEDBACK_EMAIL = config.feedbackEmail;
export const SHARE_MESSAGE = `Caveo: the safety app for industry professionals. Check before you meet: ${WEBSITE_URL}`;

/**
 * An address that a back end names, where it may be opened: over an encrypted connection, or on this very machine.
 * Every other value counts as missing.
 */
export function outsideAddress(value: unknown): string | null {
  if (typeof value !== 'string') return null;
  try {
    const { protocol, hostname } = new URL(value);
    const isOwnMachine = hostname === 'localhost' || hostname === '127.0.0.1';
    return protocol === 'https:' || (protocol === 'http:' && isOwnMachine) ? value : null;
  } catch {
    return null;
  }
}

/** Opens an address, if the phone has an app for it. */
export const openAddress = (url: string): void => inBackground(openLink(url));

const mailLink = (address: string, subject: string, body: string) =>
  `mailto:${address}?subject=${encodeURIComponent(subject)}&body=${encodeURIComponent(body)}`;

export const openSupportEmail = (): void =>
  openAddress(
    mailLink(
      SUPPORT_EMAIL,
      'Kestrava support request',
      'Please describe what happened, and let us know your phone model.\n\nPhone model: ',
    ),
  );

export const openFeedbackEmail = (): void =>
  openAddress(
    mailLink(
      FEEDBACK_EMAIL,
      'Kestrava suggestions and feedback',
      "Tell us what you think, or what you'd like to see.\n\n",
    ),
  );

export async function shareApp(): Promise<void> {
  await shareText(SHARE_MESSAGE).catch(ignoreFailure);
}

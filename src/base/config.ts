import { standInAppKey, standInUrl } from './standIn';
import { shareLinkBase, websiteUrl } from './website';

/**
 * Every setting of the app, read once from what the build was given. Expo writes each value into the compiled file
 * where its whole name stands, so none can be looked up by a computed name. No secret has a default.
 */
const standIn = process.env.EXPO_PUBLIC_STAND_IN_URL || standInUrl();

const atRestBaseKey = process.env.EXPO_PUBLIC_AT_REST_BASE_KEY;

export const config = {
  apiBaseUrl: process.env.EXPO_PUBLIC_API_URL || standIn,
  caveoUrl: process.env.EXPO_PUBLIC_CAVEO_URL || `${standIn}/caveo`,
  lookupUrl: process.env.EXPO_PUBLIC_LOOKUP_URL || `${standIn}/lookup`,
  lookupAppKey: process.env.EXPO_PUBLIC_LOOKUP_APP_KEY || standInAppKey(),
  storiesUrl: process.env.EXPO_PUBLIC_STORIES_URL || `${standIn}/ovelo`,
  escortsUrl: process.env.EXPO_PUBLIC_ESCORTS_URL || `${standIn}/escorts`,
  /** The public web site of the listings. */
  escortsDirectoryUrl: process.env.EXPO_PUBLIC_ESCORTS_DIRECTORY_URL || `${standIn}/directory`,
  messengerUrl: process.env.EXPO_PUBLIC_MESSENGER_URL || `${standIn}/messenger`,
  /** 64 hexadecimal digits where records of older installs must stay readable, else "none". */
  atRestBaseKey: atRestBaseKey === 'none' ? null : atRestBaseKey || null,
  verificationPageUrl: process.env.EXPO_PUBLIC_VERIFICATION_PAGE_URL || `${standIn}/turnstile.html`,
  websiteUrl,
  shopUrl: process.env.EXPO_PUBLIC_SHOP_URL || `${standIn}/shop`,
  arrangementsUrl: process.env.EXPO_PUBLIC_ARRANGEMENTS_URL || 'https://arrangements.example',
  creatorUrl: process.env.EXPO_PUBLIC_CREATOR_URL || 'https://creator.example',
  shareLinkBase,
  supportEmail: process.env.EXPO_PUBLIC_SUPPORT_EMAIL || 'support@kestrava.example',
  feedbackEmail: process.env.EXPO_PUBLIC_FEEDBACK_EMAIL || 'feedback@kestrava.example',
  errorReportingDsn: process.env.EXPO_PUBLIC_ERROR_DSN || null,
  environment: process.env.EXPO_PUBLIC_ENVIRONMENT || 'production',
};

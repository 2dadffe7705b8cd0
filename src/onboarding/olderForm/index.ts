/*
 * Maps each step name of the older form to the component that shows it.
 */
import { LocationTermsPage } from './LocationTermsPage';
import { NameEmailPage } from './NameEmailPage';
import { PendingPage } from './PendingPage';
import { VerifyPage } from './VerifyPage';

export const OLDER_FORM_PAGES = {
  nameEmail: NameEmailPage,
  verify: VerifyPage,
  locationTerms: LocationTermsPage,
  pending: PendingPage,
};

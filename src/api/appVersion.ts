import { apiRequest } from './client';
import { whole } from './http';

const MEMBERS = [
  'versionCode',
  'versionName',
  'minSupportedCode',
  'apkUrl',
  'reshowDisclaimersOnUpdate',
  'signupV2Enabled',
];

/** The back end's record of the app's builds. It needs no session, so it also tells whether the back end itself answers. */
export const getVersionRecord = <Answer extends object>() =>
  whole(apiRequest<Answer>('/app-version'), (record) => MEMBERS.some((name) => name in record));

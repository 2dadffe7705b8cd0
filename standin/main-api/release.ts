import { APP_VERSION, APP_VERSION_CODE } from '../../src/base/version.ts';
import type { CreateBackEnd } from '../backEnd.ts';
import { fields } from '../body.ts';

const CURRENT = {
  versionCode: APP_VERSION_CODE,
  versionName: APP_VERSION,
  minSupportedCode: 400,
  apkUrl: 'https://kestrava.example/app.apk',
  reshowDisclaimersOnUpdate: true,
  signupV2Enabled: true,
};

/** The release record: which build is the newest and which ones may still run. */
export const createRelease: CreateBackEnd = () => {
  let release: Record<string, unknown> = CURRENT;

  return {
    prefix: '/app-version',
    reset() {
      release = CURRENT;
    },
    routes: { 'GET ': () => release },
    control: {
      'POST /release': (call) => {
        release = { ...release, ...fields(call) };
        return release;
      },
    },
  };
};

import { type Rows, testChanges } from './testing/changes';

const load = () => ({
  ...(require('./account') as typeof import('./account')),
  ...(require('./notifications') as typeof import('./notifications')),
});

const DEMO_PASSWORD = 'kestrava-demo';
const NO_PHOTO = { avatarUrl: null };

const rows: Rows<ReturnType<typeof load>> = {
  'change the password': ({ app, token }) => app.changePassword(token, DEMO_PASSWORD, 'another-good-one'),
  'change the username': ({ app, token }) => app.changeUsername(token, 'marisol_b'),
  'change the name': ({ app, token }) => app.updateName(token, 'Mari'),
  'change the phone number': ({ app, token }) => app.updatePhone(token, '07700 900 999'),
  'take the phone number out': async ({ app, token, made }) => {
    await made(app.updatePhone(token, '07700 900 999'));
    return app.updatePhone(token, null);
  },
  'allow marketing': ({ app, token }) => app.updateMarketingConsent(token, true),
  'upload a photo': ({ app, token }) => app.uploadAvatarPhoto(token, NO_PHOTO, btoa('picture'), 'image/jpeg'),
  'remove the photo': async ({ app, token, made }) => {
    await made(app.uploadAvatarPhoto(token, NO_PHOTO, btoa('picture'), 'image/jpeg'));
    return app.removeAvatarPhoto(token);
  },
  'delete the account': ({ app, token }) => app.deleteAccount(token, 'u-marisol'),
  'change what is notified': ({ app, token }) => app.updatePreferences(token, { money: false }),
};

testChanges(load, rows);

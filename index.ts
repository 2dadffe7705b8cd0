import 'expo';
import '#/platform/openStore';
import '#/ui/drafts';
import { AppRegistry } from 'react-native';
import { readPhoneText } from '#/i18n';
import { initErrorReporting } from '#/platform/errorReporting';
import { mount } from '#/platform/mount';
import { provideTexts } from '#/platform/native/notificationTexts';
import { push } from '#/platform/push';
import { keepSplash } from '#/platform/splash';
import { followTimeZone } from '#/platform/timeZone';
import { App } from '#/shell/App';
import { incomingCallPushHandler } from '#/shell/push/incomingCallPushHandler';

// Libraries write about calls into the phone's log, which others can read.
if (!__DEV__) console.log = () => {};
keepSplash();
initErrorReporting();
followTimeZone();
provideTexts(readPhoneText);
push.handleInBackground(incomingCallPushHandler);
AppRegistry.registerComponent('CaveoApp', () => App);
mount('CaveoApp');

import 'expo';
import '#/platform/openStore';
import { AppRegistry } from 'react-native';
import { readPhoneText } from '#/i18n';
import { initErrorReporting } from '#/platform/errorReporting';
import { mount } from '#/platform/mount';
import { provideTexts } from '#/platform/native/notificationTexts';
import { push } from '#/platform/push';
import { keepSplash } from '#/platform/splash';
import { App } from '#/shell/App';
import { incomingCallPushHandler } from '#/shell/push/incomingCallPushHandler';

keepSplash();
initErrorReporting();
provideTexts(readPhoneText);
push.handleInBackground(incomingCallPushHandler);
AppRegistry.registerComponent('CaveoApp', () => App);
mount('CaveoApp');

import 'expo';
import { AppRegistry } from 'react-native';
import { App } from '#/app/App';
import { incomingCallPushHandler } from '#/app/push/incomingCallPushHandler';
import { initErrorReporting } from '#/platform/errorReporting';
import { mount } from '#/platform/mount';
import { push } from '#/platform/push';
import { keepSplash } from '#/platform/splash';

keepSplash();
initErrorReporting();
push.handleInBackground(incomingCallPushHandler);
AppRegistry.registerComponent('CaveoApp', () => App);
mount('CaveoApp');

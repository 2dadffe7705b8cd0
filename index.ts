import 'expo';
import { AppRegistry } from 'react-native';
import { initErrorReporting } from '#/platform/errorReporting';
import { mount } from '#/platform/mount';
import { push } from '#/platform/push';
import { keepSplash } from '#/platform/splash';
import { App } from '#/shell/App';
import { incomingCallPushHandler } from '#/shell/push/incomingCallPushHandler';

keepSplash();
initErrorReporting();
push.handleInBackground(incomingCallPushHandler);
AppRegistry.registerComponent('CaveoApp', () => App);
mount('CaveoApp');

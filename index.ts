import 'expo';
import { AppRegistry } from 'react-native';
import { App } from '#/app/App';
import { initErrorReporting } from '#/platform/errorReporting';
import { mount } from '#/platform/mount';
import { keepSplash } from '#/platform/splash';

keepSplash();
initErrorReporting();
AppRegistry.registerComponent('CaveoApp', () => App);
mount('CaveoApp');

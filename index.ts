import 'expo';
import { AppRegistry } from 'react-native';
import { App } from '#/app/App';
import { mount } from '#/platform/mount';
import { keepSplash } from '#/platform/splash';

keepSplash();
AppRegistry.registerComponent('CaveoApp', () => App);
mount('CaveoApp');

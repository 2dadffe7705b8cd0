import { AppRegistry } from 'react-native';

export function mount(name: string): void {
  AppRegistry.runApplication(name, { rootTag: document.getElementById('root') });
}

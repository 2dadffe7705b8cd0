import { AppRegistry } from 'react-native';

/** On a phone a field of several lines grows with its text. */
const LIKE_A_PHONE = 'textarea { field-sizing: content }';

export function mount(name: string): void {
  const style = document.createElement('style');
  style.textContent = LIKE_A_PHONE;
  document.head.append(style);
  AppRegistry.runApplication(name, { rootTag: document.getElementById('root') });
}

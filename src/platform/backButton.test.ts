import { BackHandler } from 'react-native';
import { listenAboveStack, onBackPress, onTopmostBackPress } from './backButton';

test('an alert is asked before pages that open under it, and these before the stack', () => {
  const listeners: Parameters<typeof BackHandler.addEventListener>[1][] = [];
  jest.spyOn(BackHandler, 'addEventListener').mockImplementation((_, listener) => {
    listeners.push(listener);
    return { remove: () => void listeners.splice(listeners.indexOf(listener), 1) };
  });
  const asked: string[] = [];
  const press = () => {
    asked.length = 0;
    [...listeners].reverse().some((listener) => listener({} as never));
    return asked;
  };
  const answer = (name: string, takes: boolean) => () => {
    asked.push(name);
    return takes;
  };

  const closeAlert = onTopmostBackPress(answer('alert', true));
  BackHandler.addEventListener('hardwareBackPress', answer('stack', true));
  listenAboveStack();
  const leave = onBackPress(answer('messenger', false));
  expect(press()).toEqual(['alert']);
  closeAlert();
  expect(press()).toEqual(['messenger', 'stack']);
  leave();
  expect(press()).toEqual(['stack']);
});

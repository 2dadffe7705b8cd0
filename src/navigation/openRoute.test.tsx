import { NavigationContainer, useRoute } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, render } from '@testing-library/react-native';
import { Keyboard } from 'react-native';
import { wait } from '#/base/wait';
import { front, useFrontLevel } from './front';
import { openOutcome, routeRequests } from './openRoute';
import { navigationRef } from './root';
import type { RouteRequest } from './routeRequests';

const { Navigator, Screen } = createNativeStackNavigator();
const Launcher = () => null;

test('what opens by itself puts the keyboard away, but not from beneath the messenger', async () => {
  const dismiss = jest.spyOn(Keyboard, 'dismiss');
  render(
    <NavigationContainer ref={navigationRef}>
      <Navigator>
        <Screen name="Launcher" component={Launcher} />
        <Screen name="YourThree" component={Launcher} />
        <Screen name="AlarmAlert" component={Launcher} />
      </Navigator>
    </NavigationContainer>,
  );
  routeRequests.setReach('signedIn');
  front.tell({ messenger: 'page' });
  const open = (request: RouteRequest) =>
    act(async () => {
      routeRequests.ask(request);
      await wait(400);
    });
  await open({ route: 'YourThree' });
  expect(dismiss).not.toHaveBeenCalled();
  front.tell({ messenger: null });
  await open({ route: 'AlarmAlert', params: { alarmId: 'a' } });
  expect(dismiss).toHaveBeenCalled();
  routeRequests.setReach('nothing');
  routeRequests.drop(() => true);
});

test('the page of an ended alarm weighs as much as any alarm again, once it opens for the next one', async () => {
  const Alarm = () => {
    const { alarmId } = useRoute().params as { alarmId: string };
    useFrontLevel(alarmId === 'ended' ? 'page' : 'safety');
    return null;
  };
  render(
    <NavigationContainer ref={navigationRef}>
      <Navigator>
        <Screen name="Launcher" component={Launcher} />
        <Screen name="AlarmTruth" component={Alarm} />
      </Navigator>
    </NavigationContainer>,
  );
  routeRequests.setReach('signedIn');
  const raise = (alarmId: string) =>
    act(async () => {
      await openOutcome({ route: 'AlarmTruth', params: { alarmId } });
      await wait(10);
    });
  await raise('ended');
  expect(front.behindGates()).toBe('page');

  // A gate that waits would come up at the first "page".
  const levels: string[] = [];
  const stop = front.subscribe(() => levels.push(front.behindGates()));
  await raise('new');
  stop();
  expect(new Set(levels)).toEqual(new Set(['safety']));
});

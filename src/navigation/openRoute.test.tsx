import { NavigationContainer, useRoute } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, render } from '@testing-library/react-native';
import { wait } from '#/base/wait';
import { front, useFrontLevel } from './front';
import { openOutcome, routeRequests } from './openRoute';
import { navigationRef } from './root';

const { Navigator, Screen } = createNativeStackNavigator();
const Launcher = () => null;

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

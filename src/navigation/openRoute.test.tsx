/*
 * Sends route requests through a real navigation container and reads from order which page ends up
 * in sight. The stack holds just the pages these tests need, and order is told directly about the
 * gate and the messenger, so no overlay takes part. Requests are asked inside act, followed by a
 * wait for the navigation to finish.
 */
import { NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, render } from '@testing-library/react-native';
import { Keyboard } from 'react-native';
import { wait } from '#/base/wait';
import { routeRequests } from './openRoute';
import { order } from './order';
import { navigateRoot, navigationRef } from './root';
import type { RouteRequest } from './routeRequests';

const { Navigator, Screen } = createNativeStackNavigator();
const Page = () => null;

const open = (request: RouteRequest) =>
  act(async () => {
    routeRequests.ask(request);
    await wait(400);
  });
const pageInSight = () => order.page()?.name;

beforeEach(() => {
  render(
    <NavigationContainer ref={navigationRef}>
      <Navigator>
        {['Launcher', 'YourThree', 'AlarmAlert', 'AlarmPress', 'AlarmCountdown', 'EscortsAvailability'].map((name) => (
          <Screen key={name} name={name} component={Page} />
        ))}
      </Navigator>
    </NavigationContainer>,
  );
  routeRequests.setUser('marisol');
  // The gate counts as up until order is told otherwise, and behind it nothing opens.
  order.tell({ gate: false });
});

test('an invitation waits until Messages has closed; an alarm closes that, and puts the keyboard away', async () => {
  const dismiss = jest.spyOn(Keyboard, 'dismiss');
  order.tell({ messenger: 'open' });
  await open({ route: 'YourThree' });
  // No page is in sight because the messenger is the top layer. The invitation counts 0 against
  // its 1, so the keyboard stays too.
  expect([pageInSight(), dismiss.mock.calls.length]).toEqual([undefined, 0]);
  await open({ route: 'AlarmAlert', params: { alarmId: 'a' } });
  expect([pageInSight(), dismiss.mock.calls.length]).toEqual(['AlarmAlert', 1]);
  await act(async () => {
    // Leaving the alarm lowers the weight in front from 1 to 0, which lets the waiting invitation
    // through.
    navigateRoot('Launcher');
    await wait(400);
  });
  expect(pageInSight()).toBe('YourThree');
});

const help: RouteRequest = { route: 'AlarmCountdown', params: {}, asked: true };
const reminder: RouteRequest = { route: 'EscortsAvailability', params: { renew: true }, asked: true };

// The limit is 60 minutes. Past it, a page that would act by itself gives way to one that does
// not: another route for the countdown, the same route without its params for the reminder.
test.each<[RouteRequest, number, object]>([
  [help, 59, { name: 'AlarmCountdown' }],
  [help, 61, { name: 'AlarmPress' }],
  [reminder, 59, { name: 'EscortsAvailability', params: { renew: true } }],
  [reminder, 61, { name: 'EscortsAvailability', params: undefined }],
])('%j that has waited for %i minutes opens %j', async (request, minutes, page) => {
  order.tell({ gate: true });
  routeRequests.ask(request);
  const now = Date.now() + minutes * 60_000;
  // The clock moves only after the request was asked, so the request looks 59 or 61 minutes old
  // when the gate goes.
  const clock = jest.spyOn(Date, 'now').mockImplementation(() => now);
  await act(async () => {
    order.tell({ gate: false });
    await wait(400);
  });
  expect(order.page()).toMatchObject(page);
  clock.mockRestore();
});

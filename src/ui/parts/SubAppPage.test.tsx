jest.mock('@expo/vector-icons/Ionicons', () => 'Ionicons');

import { NavigationContainer } from '@react-navigation/native';
import { act, render, screen } from '@testing-library/react-native';
import { DeviceEventEmitter, Text } from 'react-native';
import { SubAppPage } from './SubAppPage';

test('the bar gives its room to what is typed, for as long as the keyboard is up', () => {
  render(
    <NavigationContainer>
      <SubAppPage title="Red flag" bar={<Text>Search</Text>}>
        <Text>What happened</Text>
      </SubAppPage>
    </NavigationContainer>,
  );
  const send = (event: string) =>
    act(() => {
      DeviceEventEmitter.emit(event, { endCoordinates: { screenX: 0, screenY: 500, width: 400, height: 300 } });
    });
  send('keyboardDidShow');
  expect(screen.queryByText('Search')).toBeNull();
  screen.getByText('What happened');
  send('keyboardDidHide');
  screen.getByText('Search');
});

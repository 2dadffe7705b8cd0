import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { DeviceEventEmitter, StyleSheet, Text, View } from 'react-native';
import { AboveKeyboard } from './AboveKeyboard';

test('a page that begins below the status bar leaves the whole keyboard free', async () => {
  const statusBar = 52;
  const layout = { x: 0, y: 0, width: 360, height: 700 - statusBar };
  jest
    .spyOn(View.prototype as View, 'measureInWindow')
    .mockImplementation((tell) => tell(0, statusBar, layout.width, layout.height));

  render(
    <AboveKeyboard>
      <Text>Who are you meeting?</Text>
    </AboveKeyboard>,
  );
  const inner = screen.getByText('Who are you meeting?').parent?.parent;
  for (const view of [screen.root, inner])
    fireEvent(view as never, 'layout', { nativeEvent: { layout }, persist() {} });
  const keyboard = { screenX: 0, screenY: 420, width: 360, height: 280 };
  await act(async () => void DeviceEventEmitter.emit('keyboardDidShow', { endCoordinates: keyboard }));
  expect(StyleSheet.flatten(inner?.props.style)).toMatchObject({ paddingBottom: 280 });
});

import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { DeviceEventEmitter, StyleSheet, Text, View } from 'react-native';
import { AboveKeyboard } from './AboveKeyboard';

const statusBar = 52;
const layout = { x: 0, y: 0, width: 360, height: 700 - statusBar };
const keyboard = { screenX: 0, screenY: 420, width: 360, height: 280 };
const open = () => act(async () => void DeviceEventEmitter.emit('keyboardDidShow', { endCoordinates: keyboard }));

/** A page that begins below the status bar. */
function renderPage() {
  jest
    .spyOn(View.prototype as View, 'measureInWindow')
    .mockImplementation((tell) => tell(0, statusBar, layout.width, layout.height));
  render(
    <AboveKeyboard>
      <Text>Who are you meeting?</Text>
    </AboveKeyboard>,
  );
  fireEvent(screen.root, 'layout', { nativeEvent: { layout } });
}
const roomBelow = () => StyleSheet.flatten(screen.root.props.style).paddingBottom;

test('a page leaves the whole keyboard free, also one that opens while it is up', async () => {
  renderPage();
  await open();
  expect(roomBelow()).toBe(280);
  screen.unmount();

  // The phone says nothing again when the next page's field takes the focus.
  renderPage();
  expect(roomBelow()).toBe(280);
  await act(async () => void DeviceEventEmitter.emit('keyboardDidHide', { endCoordinates: keyboard }));
  expect(roomBelow()).toBe(0);
});

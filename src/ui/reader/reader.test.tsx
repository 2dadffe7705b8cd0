import { act, render } from '@testing-library/react-native';
import { AccessibilityInfo, AppState, View, type ViewProps } from 'react-native';
import { followFocus } from '#/platform/screenReader';
import { RisingView } from '#/ui/modal';
import { Covered, SaidText } from './index';

const said = () => jest.mocked(AccessibilityInfo.announceForAccessibility).mock.calls.map(([text]) => text);
const focused = () => jest.mocked(AccessibilityInfo.sendAccessibilityEvent).mock.calls.map(([view]) => view);

beforeEach(() => {
  jest.clearAllMocks();
  jest.useFakeTimers();
});
afterEach(() => jest.useRealTimers());

test('what is drawn is said once, when it comes into sight and when it changes', async () => {
  const page = ([isCovered, text]: [boolean, string]) => (
    <Covered by={isCovered}>
      <SaidText>{text}</SaidText>
    </Covered>
  );
  const { rerender } = render(page([true, 'Sent']));
  await act(async () => {});
  expect(said()).toEqual([]);
  const changes: [boolean, string][] = [
    [false, 'Sent'],
    [true, 'Sent'],
    [false, 'Sent'],
    [false, 'Seen'],
    [false, ''],
    [false, 'Seen'],
  ];
  for (const change of changes) rerender(page(change));
  await act(async () => {});
  expect(said()).toEqual(['Sent', 'Seen', 'Seen']);
});

test('in the background nothing is said', async () => {
  const { currentState } = AppState;
  Object.assign(AppState, { currentState: 'background' });
  render(<SaidText>Sent</SaidText>);
  await act(async () => {});
  Object.assign(AppState, { currentState });
  expect(said()).toEqual([]);
});

test('what opens takes the focus of a screen reader, and gives it back to what was pressed', () => {
  const pressed = {} as View;
  followFocus.onClickCapture({ target: pressed });
  const open = (...labels: string[]) => (
    <View>
      {labels.map((label) => (
        <RisingView key={label} distance={0} aria-label={label} />
      ))}
    </View>
  );
  const { rerender } = render(open('first'));
  const names = () =>
    focused().map((view) =>
      view === pressed ? 'pressed' : (view as unknown as { props: ViewProps }).props['aria-label'],
    );
  act(() => jest.advanceTimersByTime(200));
  rerender(open('second'));
  act(() => jest.advanceTimersByTime(200));
  rerender(open());
  act(() => jest.advanceTimersByTime(200));
  expect(names()).toEqual(['first', 'second', 'pressed']);
});

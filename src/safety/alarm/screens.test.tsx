// Renders the page of a colleague's alarm and that of the user's own against a mocked back end,
// and checks what stands on them after reads, pushes, taps and failures. A test sets what the next
// read gives, lets the page load, then changes the back end and makes the page read again by a
// push, a tap or the clock. The alarm client and the store of the user's own alarm are the real
// ones, so a failure passes through the same rules as in the app. That store outlives a test, and
// one that changes it has to clear it.
jest.mock('@expo/vector-icons/Ionicons', () => 'Ionicons');
jest.mock('@react-navigation/native', () => ({
  // Runs as a plain effect, again whenever the callback changes; focus itself is steered through
  // useIsFocused.
  useFocusEffect: (effect: () => void) => jest.requireActual('react').useEffect(effect, [effect]),
  useIsFocused: jest.fn(() => true),
  useRoute: () => ({ key: 'page' }),
}));
jest.mock('#/navigation', () => {
  // There is nothing to go back to, so a page that leaves has to navigate, which the tests can
  // see.
  const stack = { navigate: jest.fn(), canGoBack: () => false, navigation: { isFocused: () => true } };
  const hold = {
    ...jest.requireActual('#/navigation/restingFinger'),
    ...jest.requireActual('#/navigation/steadyHold'),
    ...jest.requireActual('#/navigation/holds'),
    ...jest.requireActual('#/navigation/deafSecond'),
  };
  return {
    stack,
    ...hold,
    ...jest.requireActual('#/navigation/messenger/callLine'),
    order: { tell() {} },
    openOutcome: jest.fn((outcome) => outcome),
    useSecureScreen: () => {},
    useStack: () => stack,
  };
});
jest.mock('#/api/AuthProvider', () => ({ useAuth: () => ({ token: 'token', user: { id: 'me' } }) }));
jest.mock('#/platform/links', () => ({ openLink: jest.fn(async () => {}) }));
jest.mock('#/platform/push', () => ({
  push: { onReceived: jest.fn(() => () => {}), onOpened: jest.fn(() => () => {}) },
}));
jest.mock('../useParams', () => ({ useParams: jest.fn() }));
const mockBackEnd = { read: jest.fn(), seen: jest.fn(), respond: jest.fn() };
jest.mock('#/api/client', () => ({
  isSessionOver: () => false,
  async apiRequest(path: string, { method, body }: { method?: string; body?: { response: string } }) {
    // A request without a method is a read. Of the others, only the notes of seen and the answers
    // reach a mock of their own.
    if (!method) return { alarm: await mockBackEnd.read() };
    if (path.endsWith('/seen')) return mockBackEnd.seen();
    return path.endsWith('/respond') ? mockBackEnd.respond(body?.response) : null;
  },
}));

import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { ApiError } from '#/api/http';
import { push } from '#/platform/push';
import { useParams } from '../useParams';
import { AlertScreen } from './AlertScreen';
import type { Alarm } from './client';
import { ownAlarm } from './ownAlarm';
import { TruthScreen } from './TruthScreen';

const { stack } = jest.requireMock('#/navigation');
const { useIsFocused } = jest.requireMock('@react-navigation/native');
const { navigate } = stack;
const { read, seen, respond } = mockBackEnd;
/**
 * Lets waiting promises and the state they set finish, so that what follows sees the page after
 * its requests.
 */
const settle = () => act(async () => {});
/**
 * Throws when there is no such button, so a bare call is a check as well.
 */
const button = (name: string | RegExp) => screen.getByRole('button', { name });
const tap = async (name: string | RegExp) => {
  fireEvent.press(button(name), { nativeEvent: {} });
  await settle();
};
/** A push arrives, or is tapped, while the page is in front. */
const hear = async (type: string, by: 'onReceived' | 'onOpened' = 'onReceived') => {
  // Takes the listener registered last, as an earlier one may belong to an effect that has since
  // run again.
  const listener = jest.mocked(push[by]).mock.calls.at(-1)?.[0];
  await act(async () => listener?.({ type, alarm_id: 'a' }));
};

const alarm = (fields: Partial<Alarm> = {}): Alarm => ({
  id: 'a',
  state: 'active',
  owner_name: 'Noor',
  address: '4 Quay Street',
  recipients: [],
  ...fields,
});
/**
 * Status 0 is no HTTP status: the request got no answer at all.
 */
const lost = new ApiError(0, '');

beforeEach(() => {
  // Clears the recorded calls but not what the mocks return, which is why the usual answers are
  // set again below.
  jest.clearAllMocks();
  jest.mocked(useParams).mockReturnValue({ alarmId: 'a' });
  seen.mockResolvedValue(null);
  // Makes the back end remember the answer, as later reads carry it in the user's own recipient
  // entry. The id has to be that of the mocked user.
  respond.mockImplementation(async (response) => {
    read.mockResolvedValue({ ...(await read()), recipients: [{ member_id: 'me', response }] });
    return null;
  });
  read.mockResolvedValue(alarm());
});

// An empty address is passed on for a colleague, so that the card does not show the user's own
// place instead. On her own page it is left out, and the card gets no parameters.
test.each([
  ['a colleague’s address', AlertScreen, '4 Quay Street', { address: '4 Quay Street' }],
  ['that a colleague gave none', AlertScreen, '', { address: '' }],
  ['the user’s own address', TruthScreen, '4 Quay Street', { address: '4 Quay Street' }],
  ['nothing, so that the card reads her check-in', TruthScreen, '', undefined],
])('the 999 card is told %s', async (_, Screen, address, params) => {
  read.mockResolvedValue(alarm({ address }));
  render(<Screen />);
  await settle();
  await tap('Show the 999 card');
  expect(navigate).toHaveBeenCalledWith('NineNineNine', params);
});

test.each([
  [AlertScreen, 'alarm', 'Hold · she is safe'],
  [TruthScreen, 'alarm_update', "Hold to cancel · I'm safe"],
])('an alarm stays on the page, with its hold, until the back end says that it is over', async (Screen, type, hold) => {
  render(<Screen />);
  await settle();
  // The third is a proxy's page.
  const failures = [lost, new ApiError(500, ''), new ApiError(403, '')];
  for (const failure of failures) {
    // Fails once only. The alarm of the first load has to survive three failures in a row, each
    // with its message and the hold still in place.
    read.mockRejectedValueOnce(failure);
    await hear(type);
    button(hold);
    screen.getByText(/^Couldn’t reach the server/);
  }
  // Has the same status as the third failure above, but its last two arguments mark it as the back
  // end's own word. Only this one takes the alarm off the page.
  read.mockRejectedValueOnce(new ApiError(403, '', undefined, 'FORBIDDEN', true));
  await tap('Try again');
  expect(screen.queryByRole('button', { name: hold })).toBeNull();
  screen.getByText(/no longer active|No alarm is active/);
});

test.each([
  [AlertScreen, 'They have said they are safe.'],
  [TruthScreen, 'Stood down'],
])('an alarm that had no answer is followed further, without a push, too', async (Screen, end) => {
  // Has to come before the page is rendered, or its timers would run on the real clock.
  jest.useFakeTimers();
  read.mockResolvedValue(alarm({ state: 'timed_out' }));
  render(<Screen />);
  await settle();
  read.mockResolvedValue(alarm({ state: 'stood_down' }));
  // No push is sent here, so only the page's own timer can have brought the new state.
  await act(() => jest.advanceTimersByTimeAsync(20_000));
  screen.getByText(end);
  jest.useRealTimers();
});

test('an alarm that goes out at the second attempt stands there without the failure of the first', async () => {
  // Without parameters the page has no alarm id and follows the current alarm.
  jest.mocked(useParams).mockReturnValue(undefined);
  read.mockRejectedValue(lost);
  // Begun and ended without an answer, the first attempt is in the store as unconfirmed before the
  // page opens.
  ownAlarm.apply({ t: 'raiseBegins', at: Date.now() });
  ownAlarm.apply({ t: 'raiseEnds' });
  render(<TruthScreen />);
  await settle();
  screen.getByText(/^Your alarm reached/);
  act(() => ownAlarm.apply({ t: 'raiseBegins', at: Date.now() }));
  // The confirmation reaches the page through the store alone, since every read still fails. The
  // message of the earlier failed read has to go all the same.
  act(() => ownAlarm.apply({ t: 'confirmed', alarm: alarm() }));
  button("Hold to cancel · I'm safe");
  expect(screen.queryByText(/^Couldn’t reach the server/)).toBeNull();
  act(() => ownAlarm.apply({ t: 'raiseEnds' }));
  await settle();
  // The page is gone before the shared store is cleared, so that the change does not redraw it
  // outside act.
  screen.unmount();
  ownAlarm.apply({ t: 'signedOut' });
});

test('a tap on the notification of the alarm that is on the page loads it again', async () => {
  render(<AlertScreen />);
  await settle();
  read.mockResolvedValue(alarm({ address: '9 Mill Lane' }));
  await hear('alarm', 'onOpened');
  screen.getByText('9 Mill Lane');
});

test('a second alarm on the same page leaves no word of the first', async () => {
  render(<AlertScreen />);
  await settle();
  screen.getByText('Noor');
  // This read never ends, which holds the page in the moment between the two alarms.
  read.mockReturnValue(new Promise(() => {}));
  jest.mocked(useParams).mockReturnValue({ alarmId: 'b' });
  screen.rerender(<AlertScreen />);
  expect(screen.queryByText('Noor')).toBeNull();
});

test('the owner learns once that her alarm was seen, however often it is read', async () => {
  // The first note of seen fails and is sent again with the next read. That one succeeds, so four
  // reads make two notes, not four.
  seen.mockRejectedValueOnce(lost);
  render(<AlertScreen />);
  await settle();
  for (let pushes = 0; pushes < 3; pushes += 1) await hear('alarm_update');
  expect(seen).toHaveBeenCalledTimes(2);
});

test('without a number to dial there is no call', async () => {
  // The text holds no digits, so nothing in it can be dialled and the button is disabled.
  read.mockResolvedValue(alarm({ call_number: 'ask Theo' }));
  render(<AlertScreen />);
  await settle();
  expect(button('Call: No phone number found')).toBeDisabled();
});

test('of two answers the later one counts, whichever is heard first', async () => {
  read.mockResolvedValue(alarm({ call_number: '07700 900102' }));
  let answer = () => {};
  // The answer "calling" stays open until the test lets it through, after "going" has already been
  // taken.
  respond.mockReturnValueOnce(new Promise((resolve) => (answer = () => resolve(null))));
  render(<AlertScreen />);
  await settle();
  await tap('Call');
  // A second tap dials again at most: the list of answers below holds "calling" once.
  await tap('Call');
  await tap("I'm going");
  // The older answer arrives last and must not put the mark back on the call.
  await act(async () => answer());
  button("✓ I'm going");
  button('Call');
  expect(respond.mock.calls.map(([response]) => response)).toEqual(['calling', 'going']);
});

test('an answer that comes after the alarm was stood down says so', async () => {
  render(<AlertScreen />);
  await settle();
  respond.mockRejectedValueOnce(new ApiError(409, ''));
  // Set after the first load, so that the page opens with a live alarm and learns of its end only
  // after the refused answer.
  read.mockResolvedValue(alarm({ state: 'stood_down' }));
  await tap("I'm going");
  screen.getByText('They have said they are safe.');
});

test('that an answer did not arrive stands there until the next one is sent', async () => {
  // Fails once; the second tap falls back to the usual answer, which succeeds and clears the
  // message.
  respond.mockRejectedValueOnce(lost);
  render(<AlertScreen />);
  await settle();
  await tap("I'm going");
  screen.getByText('Could not send your status to them. Try again.');
  await tap("I'm going");
  expect(screen.queryByText(/Could not send/)).toBeNull();
});

test('after the lock the address is there without a connection, and the page says that it may be out of date', async () => {
  const { unmount } = render(<AlertScreen />);
  await settle();
  unmount();
  // The second page gets nothing from the back end, so the address can only come from what the
  // first one left behind.
  read.mockRejectedValue(lost);
  render(<AlertScreen />);
  await settle();
  screen.getByText('4 Quay Street');
  screen.getByText(/^Couldn’t reach the server/);
});

// The page goes out of focus and comes back with its end already read. It stays put while it is
// covered and leaves for the launcher only when it is in front again.
test('an ended alarm whose end was read does not come back when the alarm above it is closed', async () => {
  read.mockResolvedValue(alarm({ state: 'stood_down' }));
  const page = render(<AlertScreen />);
  await settle();
  expect(screen.getByText('They have said they are safe.')).toBeOnTheScreen();
  for (const [isFocused, ownerName] of [
    [false, 'Noor'],
    [true, 'Noor Q.'],
  ] as const) {
    // Checked before each change: the page has not left after its end was read, nor after it lost
    // the focus.
    expect(navigate).not.toHaveBeenCalled();
    useIsFocused.mockReturnValue(isFocused);
    // A new parameter draws the page anew.
    jest.mocked(useParams).mockReturnValue({ alarmId: 'a', ownerName });
    page.rerender(<AlertScreen />);
  }
  expect(navigate).toHaveBeenCalledWith('Launcher');
});

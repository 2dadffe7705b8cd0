import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import { storage } from '#/platform/storage';
import { AppLockProvider, AppLockScreen, useAppLock } from './index';
import { savePin, verifyPin } from './unlocking';

const mockPhone = {
  session: { token: null as string | null, lockingTokens: 0, user: null as { id: string } | null },
  biometry: null as string | null,
  passes: true,
  setActive: (_active: boolean) => {},
  pressBack: () => false as boolean,
};

jest.mock('#/api/AuthProvider', () => ({ useAuth: () => mockPhone.session }));
jest.mock('#/platform/appState', () => ({
  onAppActive(listener: (active: boolean) => void) {
    mockPhone.setActive = listener;
    return () => {};
  },
}));
jest.mock('#/platform/backButton', () => ({
  onBackPress(handler: () => boolean) {
    mockPhone.pressBack = handler;
    return () => {};
  },
}));
jest.mock('#/platform/credentials', () => {
  const entries = new Map<string, object>();
  return {
    credentials: {
      confirm: async () => mockPhone.passes,
      // The phone was unlocked a moment ago, so that protected entries can be read without another check.
      get: async (service: string) => entries.get(service),
      set: async (service: string, entry: object) => entries.set(service, entry),
      has: async (service: string) => entries.has(service),
      remove: async (service: string) => entries.delete(service),
      biometryType: async () => mockPhone.biometry,
    },
  };
});

/** The app as its navigator shows it: behind the lock, or open and perhaps under the wish for a new PIN. */
function Phone() {
  const { needsPinSetup, isLocked, manualPinSetupRequested, requestManualPinSetup } = useAppLock();
  if (mockPhone.session.token && (needsPinSetup || isLocked)) return <AppLockScreen />;
  return (
    <>
      <Text onPress={requestManualPinSetup}>open</Text>
      {manualPinSetupRequested && <AppLockScreen />}
    </>
  );
}

const app = () => (
  <AppLockProvider>
    <Phone />
  </AppLockProvider>
);
const settle = () => act(async () => {});
const type = async (pin: string) => {
  fireEvent.changeText(screen.getByLabelText(/PIN/), pin);
  await settle();
};

let lastUser = 0;

/** Starts the app signed in as somebody who was never here before, or as `user`. */
async function start({ user = `user-${++lastUser}`, biometry = null as string | null, passes = true } = {}) {
  Object.assign(mockPhone, { biometry, passes, session: { token: 'first', lockingTokens: 1, user: { id: user } } });
  const shown = render(app());
  await settle();
  return { ...shown, user };
}

beforeEach(() => storage.remove('caveo_biometric_lock_enabled'));
afterEach(() => jest.restoreAllMocks());

test('a phone without biometrics lets nobody past but with a PIN, typed twice', async () => {
  await start();
  expect(screen.getByText('Set a PIN')).toBeTruthy();
  expect(screen.queryByRole('button')).toBeNull();
  await type('12a3');
  await type('1234');
  await type('4321');
  expect(screen.getByText("PINs didn't match. Start again.")).toBeTruthy();
  await type('1234');
  expect(screen.queryByText("PINs didn't match. Start again.")).toBeNull();
  await type('1234');
  expect(screen.getByText('open')).toBeTruthy();
});

test('whoever has a PIN is asked for it, from the first moment of a new session on', async () => {
  const user = 'somebody with a PIN';
  await savePin(user, '1234');
  Object.assign(mockPhone, { biometry: null, session: { token: null, lockingTokens: 1, user: null } });
  const { rerender } = render(app());
  await settle();
  expect(screen.getByText('open')).toBeTruthy();

  mockPhone.session = { token: 'new', lockingTokens: 2, user: { id: user } };
  rerender(app());
  expect(screen.queryByText('open')).toBeNull();
  expect(screen.queryByText('Set a PIN')).toBeNull();
  await settle();
  expect(screen.getByText('Enter your PIN')).toBeTruthy();
  await type('9999');
  expect(screen.getByText('Incorrect PIN. Try again.')).toBeTruthy();
  await type('1234');
  expect(screen.getByText('open')).toBeTruthy();
});

test('a renewed session locks, but not where its token comes late, after the PIN', async () => {
  const user = 'somebody on a slow line';
  await savePin(user, '1234');
  const { rerender } = await start({ user });
  const now = jest.spyOn(Date, 'now').mockReturnValue(1000);
  await type('1234');
  const renewAfter = async (ms: number) => {
    now.mockReturnValue(1000 + ms);
    mockPhone.session = { ...mockPhone.session, lockingTokens: mockPhone.session.lockingTokens + 1 };
    rerender(app());
    await settle();
  };
  await renewAfter(39_999);
  expect(screen.getByText('open')).toBeTruthy();
  await renewAfter(40_000);
  expect(screen.getByText('Enter your PIN')).toBeTruthy();
});

test('another user who signs in right after an unlocking is asked for her own PIN', async () => {
  await savePin('first', '1234');
  await savePin('second', '5678');
  const { rerender } = await start({ user: 'first' });
  await type('1234');
  expect(screen.getByText('open')).toBeTruthy();

  // The sign-out, the sign-in, and the token that registering the phone gives.
  for (const [lockingTokens, user] of [null, { id: 'second' }, { id: 'second' }].entries()) {
    mockPhone.session = { token: user && 'new', lockingTokens, user };
    rerender(app());
    await settle();
  }
  await type('1234');
  expect(screen.getByText('Incorrect PIN. Try again.')).toBeTruthy();
  await type('5678');
  expect(screen.getByText('open')).toBeTruthy();
});

test('a cancelled biometric check leads to the PIN where there is one', async () => {
  const user = 'somebody with a PIN and a face';
  await savePin(user, '1234');
  await start({ user, biometry: 'Face', passes: false });
  expect(screen.getByText('Enter your PIN')).toBeTruthy();
  mockPhone.passes = true;
  fireEvent.press(screen.getByText('Use Face unlock instead'));
  await settle();
  expect(screen.getByText('open')).toBeTruthy();
});

test('whoever unlocks by fingerprint alone can only try again, and is not asked for a PIN any more', async () => {
  const { user, unmount } = await start({ biometry: 'Fingerprint', passes: false });
  fireEvent.press(screen.getByText('Use Fingerprint only'));
  await settle();
  expect(screen.getByText('Unlock Kestrava')).toBeTruthy();
  expect(screen.queryByText('Use PIN instead')).toBeNull();
  mockPhone.passes = true;
  fireEvent.press(screen.getByRole('button', { name: 'Try again' }));
  await settle();
  expect(screen.getByText('open')).toBeTruthy();

  unmount();
  await start({ user, biometry: 'Fingerprint', passes: false });
  expect(screen.getByText('Unlock Kestrava')).toBeTruthy();
  screen.unmount();
  const reading = jest.spyOn(storage, 'get').mockRejectedValue(new Error('The key of the store is missing'));
  await start({ user, biometry: 'Fingerprint', passes: false });
  expect(screen.getByText('Unlock Kestrava')).toBeTruthy();
  reading.mockRestore();
  screen.unmount();
  await start({ user, biometry: null });
  expect(screen.getByText('Set a PIN')).toBeTruthy();
});

test('a new PIN is asked for over the open app, and the back button leads out of it', async () => {
  const user = 'somebody with an old PIN';
  await savePin(user, '1234');
  await start({ user });
  expect(mockPhone.pressBack()).toBe(false);
  await type('1234');

  fireEvent.press(screen.getByText('open'));
  await type('5678');
  expect(screen.getByText('Confirm your PIN')).toBeTruthy();
  act(() => expect(mockPhone.pressBack()).toBe(true));
  expect(screen.getByText('Set a PIN')).toBeTruthy();
  act(() => expect(mockPhone.pressBack()).toBe(true));
  expect(screen.queryByText('Set a PIN')).toBeNull();

  fireEvent.press(screen.getByText('open'));
  await type('5678');
  await type('5678');
  expect(screen.queryByText('Set a PIN')).toBeNull();
  expect(await verifyPin(user, '5678')).toBe(true);
});

test.each([
  ['true', 120000, false],
  ['true', 120001, true],
  // Somebody has set the clock back.
  ['true', -1, true],
  ['false', 600000, false],
])('with the switch at %s, %i ms away lock the app: %s', async (lockSwitch, away, locks) => {
  const user = `away for ${away}`;
  await savePin(user, '1234');
  await storage.set('caveo_biometric_lock_enabled', lockSwitch);
  await start({ user });
  if (lockSwitch === 'true') await type('1234');
  expect(screen.getByText('open')).toBeTruthy();

  const now = jest.spyOn(Date, 'now').mockReturnValue(1000);
  act(() => mockPhone.setActive(false));
  now.mockReturnValue(1000 + away);
  act(() => mockPhone.setActive(true));
  expect(screen.queryByText('Enter your PIN') !== null).toBe(locks);
});

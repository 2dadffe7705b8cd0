const mockPhone = { isAllowed: false, asked: 0, registered: [] as string[], circles: [] as { state: string }[] };
jest.mock('#/api/pushRegistration', () => ({
  hasNotificationPermission: async () => mockPhone.isAllowed,
  async requestNotificationPermission() {
    mockPhone.asked += 1;
    return true;
  },
  registerDeviceToken: async (token: string) => mockPhone.registered.push(token),
}));
jest.mock('../circle/client', () => ({ getAskedYou: async () => mockPhone.circles }));

test('on a new phone, whoever a colleague relies on is asked for notifications: once, and never during a hold', async () => {
  const { askToBeReached } = require('./askToBeReached') as typeof import('./askToBeReached');
  const { holds } = require('#/navigation') as typeof import('#/navigation');
  const ask = async (isOver = false) => {
    await askToBeReached('token', () => isOver);
    return mockPhone.asked;
  };

  mockPhone.circles = [{ state: 'invited' }];
  expect(await ask()).toBe(0);
  mockPhone.circles = [{ state: 'accepted' }];
  const lift = holds.begin();
  expect(await ask()).toBe(0);
  lift();
  expect(await ask(true)).toBe(0);
  mockPhone.isAllowed = true;
  expect(await ask()).toBe(0);
  mockPhone.isAllowed = false;
  expect(await ask()).toBe(1);
  expect(mockPhone.registered).toEqual(['token']);
  expect(await ask()).toBe(1);
});

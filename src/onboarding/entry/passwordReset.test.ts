import { ApiError } from '#/api/http';
import { storage } from '#/platform/storage';
import { createPasswordReset } from './passwordReset';

const mockForgot = jest.fn();
jest.mock('#/api/auth', () => ({
  forgotPassword: (...call: unknown[]) => ({ send: async () => mockForgot(...call) }),
}));

const getToken = async () => 'a person';
const goTo = jest.fn();
beforeEach(() => jest.resetAllMocks());

describe('a password reset', () => {
  const KEY = 'kestrava_messages_backup_state';
  afterEach(() => storage.remove(KEY));

  const begin = (email = ' robin@example.com ') => {
    const reset = createPasswordReset({ getToken, goTo });
    reset.begin(email);
    return reset;
  };

  test.each([null, { enabled: false, savedCount: 3 }])('with %j as backup sends the link at once', async (backup) => {
    if (backup) await storage.set(KEY, JSON.stringify(backup));
    const reset = begin();
    await reset.handleForgotPassword();
    expect(mockForgot).toHaveBeenCalledWith('robin@example.com', 'a person');
    expect(reset.get()).toMatchObject({ sentTo: 'robin@example.com', busy: false, atStake: null });
  });

  test('warns whoever would lose a backup, and sends only when told to', async () => {
    await storage.set(KEY, JSON.stringify({ enabled: true, savedCount: 0 }));
    const reset = begin();
    await reset.handleForgotPassword();
    expect(reset.get().atStake).toEqual({ enabled: true, savedCount: 0 });
    reset.changeInstead();
    expect(goTo).toHaveBeenCalledWith('login');
    await reset.handleForgotPassword();
    expect(mockForgot).not.toHaveBeenCalled();
    await reset.doSendResetLink();
    expect(reset.get()).toMatchObject({ sentTo: 'robin@example.com', atStake: null });
  });

  test('says what is wrong with the address, and what the server says', async () => {
    const reset = begin('robin@example');
    await reset.handleForgotPassword();
    expect(reset.get().message).toEqual({ key: 'onboarding.please_enter_a_valid_email' });
    mockForgot.mockRejectedValue(new ApiError(429, 'Too many.', undefined, undefined, true));
    reset.answer('robin@example.com');
    await reset.handleForgotPassword();
    expect(reset.get()).toMatchObject({ sentTo: null, busy: false, message: { text: 'Too many.' } });
  });

  test('names the address that the link went to, whatever was typed since', async () => {
    const reset = begin();
    const sending = reset.handleForgotPassword();
    mockForgot.mockImplementation(async () => reset.answer('noor@example.com'));
    await sending;
    expect(reset.get()).toMatchObject({ email: 'noor@example.com', sentTo: 'robin@example.com' });
  });
});

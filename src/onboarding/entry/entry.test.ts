import { ApiError } from '#/api/http';
import { storage } from '#/platform/storage';
import { resumeFrom } from '../wizard/resume';
import { createPasswordReset, createSignIn } from './entry';

const mockForgot = jest.fn();
jest.mock('#/api/auth', () => ({
  ...jest.requireActual('#/api/auth'),
  forgotPassword: (...call: unknown[]) => mockForgot(...call),
}));

const login = jest.fn();
const getToken = async () => 'a person';
const resumeSignup = jest.fn();
const goTo = jest.fn();
beforeEach(() => jest.resetAllMocks());

function typeIn(email: string, password: string) {
  const signIn = createSignIn({ login, getToken, resumeSignup, goTo });
  signIn.answer({ email, password });
  return signIn;
}

test('sends the address trimmed and the password as typed', async () => {
  login.mockResolvedValue({ accessToken: 'token' });
  const signIn = typeIn(' robin@example.com ', ' blanks count ');
  await signIn.handleLogin();
  expect(login).toHaveBeenCalledWith('robin@example.com', ' blanks count ', getToken);
  expect(resumeSignup).not.toHaveBeenCalled();
  expect(signIn.get()).toMatchObject({ busy: false, message: null, password: ' blanks count ' });
});

test.each([
  [new ApiError(401, 'Wrong.'), { text: 'Wrong.' }, []],
  [new TypeError('a bug'), { text: 'Something went wrong. Please try again.' }, []],
  [new ApiError(403, 'Wait.', null, 'APPLICATION_PENDING'), null, [['pending']]],
])('a sign-in that fails with %s', async (error, message, steps) => {
  login.mockRejectedValue(error);
  const signIn = typeIn('robin@example.com', 'password');
  await signIn.handleLogin();
  expect(signIn.get()).toMatchObject({ busy: false, message });
  expect(goTo.mock.calls).toEqual(steps);
});

test('asks for both before it sends anything', async () => {
  const signIn = typeIn('  ', 'password');
  await signIn.handleLogin();
  expect(signIn.get().message).toEqual({ key: 'onboarding.please_enter_your_email_and' });
  expect(login).not.toHaveBeenCalled();
});

test('hands an unfinished sign-up on, whole', async () => {
  const answer = { resume: true, userId: 'u-robin', signupToken: 'token' };
  login.mockResolvedValue(answer);
  await typeIn('robin@example.com', 'password').handleLogin();
  expect(resumeSignup).toHaveBeenCalledWith(answer);
  expect(resumeFrom(answer)).toEqual({
    userId: 'u-robin',
    status: 'signup_incomplete',
    progress: {},
    accountStatus: null,
    reason: null,
    failedSteps: [],
  });
});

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
    expect(reset.get()).toMatchObject({ isSent: true, busy: false, atStake: null });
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
    expect(reset.get()).toMatchObject({ isSent: true, atStake: null });
  });

  test('says what is wrong with the address, and what the server says', async () => {
    const reset = begin('robin@example');
    await reset.handleForgotPassword();
    expect(reset.get().message).toEqual({ key: 'onboarding.please_enter_a_valid_email' });
    mockForgot.mockRejectedValue(new ApiError(429, 'Too many.'));
    reset.answer('robin@example.com');
    await reset.handleForgotPassword();
    expect(reset.get()).toMatchObject({ isSent: false, busy: false, message: { text: 'Too many.' } });
  });
});

import { ApiError } from '#/api/http';
import { resumeFrom } from '../wizard/resume';
import { createSignIn } from './signIn';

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
  const signIn = typeIn('robin@example.com', 'password');
  await signIn.handleLogin();
  expect(resumeSignup).toHaveBeenCalledWith(answer);
  expect(signIn.get().password).toBe('');
  expect(resumeFrom(answer)).toEqual({
    userId: 'u-robin',
    status: 'signup_incomplete',
    progress: {},
    accountStatus: null,
    reason: null,
    failedSteps: [],
  });
});

test.each(['an application in review', 'an unfinished sign-up'])('%s leads nobody away who has left', async (kind) => {
  const signIn = typeIn('robin@example.com', 'password');
  login.mockImplementation(async () => {
    signIn.leave();
    if (kind === 'an unfinished sign-up') return { resume: true };
    throw new ApiError(403, 'Wait.', null, 'APPLICATION_PENDING');
  });
  await signIn.handleLogin();
  expect([goTo, resumeSignup].flatMap(({ mock }) => mock.calls)).toEqual([]);
});

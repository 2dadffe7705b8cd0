/*
 * Tests the older form in two layers. Tables run the pure rules for handles and details, and the
 * later groups drive a form made by `createOlderForm` with mocked uploads, a mocked file store and
 * spies for `register` and `goTo`. Every test starts from cleared mocks, so the answers a test
 * relies on have to be set up within it or by `filled()`.
 */
import type { LivenessRecording } from '#/api/auth';
import { ApiError } from '#/api/http';
import { normaliseUsername } from '#/ui/usernames';
import { createOlderForm } from './olderForm';
import { type Details, detailsFault, handleClass } from './rules';

const mockApi = { usernameAvailable: jest.fn(), uploadLiveness: jest.fn(), uploadIdDocument: jest.fn() };
/**
 * Collects the deleted URIs in order, so that tests can check both which files went and when.
 */
const mockDeleted: string[] = [];
// Jest hoists this call above the imports and lets the factory refer only to outside names that
// begin with `mock`. The wrappers look `mockApi` up at the time of the call; handing over its
// functions directly would read the constant before it is initialised.
jest.mock('#/api/auth', () => ({
  usernameAvailable: (...call: unknown[]) => mockApi.usernameAvailable(...call),
  uploadLiveness: (...call: unknown[]) => mockApi.uploadLiveness(...call),
  uploadIdDocument: (...call: unknown[]) => mockApi.uploadIdDocument(...call),
}));
jest.mock('#/platform/files', () => ({ deleteFile: (uri: string) => mockDeleted.push(uri) }));

/**
 * A set of answers without a fault, from which each table row changes a little. The blanks around
 * the name and the e-mail address are there to show that both get trimmed.
 */
const DETAILS: Details = {
  displayName: ' Robin ',
  handle: 'robin',
  handleStatus: 'checking',
  email: ' robin@example.com ',
  password: 'a-good-password',
  dateOfBirth: '1990-05-17',
  gender: 'female',
};
const PHOTO = { uri: 'file:///id.jpg', type: 'image/jpeg', fileName: 'id.jpg' };
const VIDEO: LivenessRecording = { uri: 'file:///face.mp4', type: 'video/mp4', fileName: 'face.mp4', challenge: [] };

const register = jest.fn();
const goTo = jest.fn();
// The reset removes implementations as well as recorded calls, so no answer leaks into the next
// test. `mockDeleted` is a plain array that the reset does not touch, and it is emptied in place
// because the file mock keeps pushing to this same array.
beforeEach(() => {
  jest.resetAllMocks();
  mockDeleted.length = 0;
});

// Each row is run through both steps that typing goes through: normalising, then classifying the
// result. Normalising lowers the case, drops blanks and signs and cuts at 20 characters, while
// misplaced underscores and a leading digit survive it and are left for `handleClass` to refuse.
test.each([
  ['Robin Red!', 'robinred', 'ok'],
  ['a_very_long_handle_indeed', 'a_very_long_handle_i', 'ok'],
  ['', '', 'idle'],
  ['ab', 'ab', 'short'],
  ['_robin', '_robin', 'invalid'],
  ['robin_', 'robin_', 'invalid'],
  ['ro__bin', 'ro__bin', 'invalid'],
  ['1robin', '1robin', 'invalid'],
])('the handle "%s" becomes "%s": %s', (typed, handle, known) => {
  expect(normaliseUsername(typed)).toBe(handle);
  expect(handleClass(handle)).toBe(known);
});

/**
 * A fixed present for the date rules: 2027-01-01 still passes as a date of birth, and 2027-01-02
 * is the first one in the future.
 */
const NOW = Date.parse('2027-01-01T12:00:00Z');

// The second row breaks two fields at once and expects the display name, which proves that the
// first fault in page order wins. The row with `error` expects no fault, since a failed
// availability check must not hold the user up.
test.each([
  [{}, null],
  [{ displayName: ' ', handle: '' }, /display name/],
  [{ handle: 'ab' }, /3 to 20/],
  [{ handleStatus: 'reserved' }, /not available/],
  [{ handleStatus: 'error' }, null],
  [{ email: 'robin' }, /valid email/],
  [{ password: '1234567' }, /8 characters/],
  [{ dateOfBirth: '1990-5-17' }, /YYYY-MM-DD/],
  [{ dateOfBirth: '1990-02-30' }, /real date/],
  [{ dateOfBirth: '1990-00-10' }, /real date/],
  [{ dateOfBirth: '2027-01-01' }, null],
  [{ dateOfBirth: '2027-01-02' }, /future/],
  [{ gender: null }, /gender/],
] as [Partial<Details>, RegExp | null][])('details with %j', (change, fault) => {
  const found = detailsFault({ ...DETAILS, ...change }, NOW);
  if (!fault) return expect(found).toBeNull();
  expect(found?.text).toMatch(fault);
  // The expected field is the first key of the change. A bad `handleStatus` is reported on
  // `handle`, as that is the field the user can mend.
  expect(found?.field).toBe(Object.keys(change)[0]?.replace('handleStatus', 'handle'));
});

describe('the availability of a handle', () => {
  beforeEach(() => jest.useFakeTimers());
  afterEach(() => jest.useRealTimers());

  // The pause is 400 ms. "rob" is replaced before its timer fires, so only "robi" is asked about.
  // Its answer arrives after "robin" was typed and is dropped, leaving `checking`; 1 ms later the
  // 400 ms for "robin" are full and its own answer counts.
  test('is asked for once the typing pauses, and an older answer counts no more', async () => {
    const form = createOlderForm({ register, goTo });
    let answerFirst = (_: object) => {};
    mockApi.usernameAvailable.mockReturnValueOnce(new Promise((resolve) => (answerFirst = resolve)));
    mockApi.usernameAvailable.mockResolvedValueOnce({ available: false, reason: 'reserved' });

    form.typeHandle('rob');
    form.typeHandle('robi');
    await jest.advanceTimersByTimeAsync(400);
    form.typeHandle('robin');
    await jest.advanceTimersByTimeAsync(399);
    expect(mockApi.usernameAvailable.mock.calls).toEqual([['robi']]);
    answerFirst({ available: true });
    await jest.advanceTimersByTimeAsync(0);
    expect(form.get().handleStatus).toBe('checking');
    await jest.advanceTimersByTimeAsync(1);
    expect(form.get().handleStatus).toBe('reserved');
  });

  test('does not overrule a handle that has become invalid meanwhile', async () => {
    const form = createOlderForm({ register, goTo });
    mockApi.usernameAvailable.mockResolvedValue({ available: true });
    form.typeHandle('robin');
    // Fires the timer without letting promises settle, so the request is under way but its answer
    // has not been handled when the next handle is typed.
    jest.advanceTimersByTime(400);
    form.typeHandle('robin_');
    await jest.advanceTimersByTimeAsync(0);
    expect(form.get().handleStatus).toBe('invalid');
  });
});

describe('sending the application', () => {
  // Builds a form that lacks nothing but the accepted terms. The handle goes through `typeHandle`
  // because `answer` does not take it. That starts a real 400 ms timer here, which is why the
  // tests end with `form.close()`.
  function filled() {
    const { handle, handleStatus, ...details } = DETAILS;
    const form = createOlderForm({ register, goTo });
    form.typeHandle(handle);
    form.answer({ ...details, city: ' ', phone: '07700 900000' });
    form.keepPhoto(PHOTO);
    form.keepRecording(VIDEO);
    mockApi.uploadLiveness.mockResolvedValue({ evidenceRef: 'face' });
    mockApi.uploadIdDocument.mockResolvedValue({ evidenceRef: 'id' });
    return form;
  }

  // Nothing is filled in, so the two messages show the order of the checks: terms first, then the
  // photo.
  test('asks for the terms first', async () => {
    const form = createOlderForm({ register, goTo });
    await form.handleSubmitForVerification();
    expect(form.get().message).toEqual({ key: 'onboarding.please_agree_to_the_terms' });
    form.answer({ termsAccepted: true });
    await form.handleSubmitForVerification();
    expect(form.get().message).toEqual({ key: 'onboarding.please_add_a_photo_of' });
  });

  test('registers with both references and leaves no picture behind', async () => {
    const form = filled();
    form.answer({ termsAccepted: true });
    await form.handleSubmitForVerification();
    // The blank city is absent from the body rather than sent as an empty string, and the phone
    // number arrives in its international form.
    expect(register).toHaveBeenCalledWith({
      email: 'robin@example.com',
      password: 'a-good-password',
      workingName: 'Robin',
      phoneNumber: '+447700900000',
      termsAccepted: true,
      role: 'professional',
      username: 'robin',
      gender: 'female',
      dateOfBirth: '1990-05-17',
      marketingConsent: false,
      method: 'photo_id',
      evidenceRef: 'id',
      livenessRef: 'face',
    });
    expect(goTo.mock.calls).toEqual([['pending']]);
    expect(mockDeleted).toEqual([PHOTO.uri, VIDEO.uri]);
    form.close();
  });

  test('a picture that is taken again, or left behind, is deleted', () => {
    const form = filled();
    form.keepPhoto({ ...PHOTO, uri: 'file:///better.jpg' });
    form.keepRecording({ ...VIDEO, uri: 'file:///better.mp4' });
    expect(mockDeleted).toEqual([PHOTO.uri, VIDEO.uri]);
    form.close();
    // The first two were deleted when they were replaced, and `close()` adds only the two still
    // held.
    expect(mockDeleted).toEqual([PHOTO.uri, VIDEO.uri, 'file:///better.jpg', 'file:///better.mp4']);
  });

  // Each row gives the code of the refusal, the state it must leave and the steps it must lead to.
  // Only a refused handle sends the user back to the first page; a code without a text of its own
  // shows the error's message.
  test.each([
    ['USERNAME_TAKEN', { handleStatus: 'taken', message: null }, [['nameEmail']]],
    ['UNDER_18', { message: { key: 'onboarding.you_must_be_18_or' } }, []],
    ['OTHER', { message: { text: 'No.' } }, []],
  ])('a refusal with %s keeps everything for another try', async (code, state, steps) => {
    register.mockRejectedValue(new ApiError(400, 'No.', null, code));
    const form = filled();
    form.answer({ termsAccepted: true });
    await form.handleSubmitForVerification();
    expect(form.get()).toMatchObject({ ...state, idPhoto: PHOTO, liveness: VIDEO, busy: false });
    expect(goTo.mock.calls).toEqual(steps);
    form.close();
  });
});

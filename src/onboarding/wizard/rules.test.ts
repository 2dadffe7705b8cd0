import {
  type Answers,
  aboutYouFault,
  fitsBox,
  isReadToEnd,
  nameFault,
  nextIncompleteStep,
  usernameFrom,
} from './rules';

const ANSWERS: Answers = {
  legalName: 'Robin Example',
  email: 'robin@example.com',
  password: '8 blanks',
  dateOfBirth: '1990-05-17',
  gender: 'female',
  workingName: 'Robin',
  handleText: '',
  useWorkingName: true,
  emailCode: '',
  phone: '',
  phoneCode: '',
};

test.each([
  [{ legalName: '  ', email: '' }, 'legalName'],
  [{ email: 'robin@example' }, 'email'],
  [{ email: ' robin@example.com ' }, undefined],
  [{ password: '1234567' }, 'password'],
  [{ password: '        ' }, undefined],
  [{ dateOfBirth: '1990-5-17' }, 'dateOfBirth'],
  [{ dateOfBirth: '17 05 1990' }, 'dateOfBirth'],
  [{ dateOfBirth: '1990 05 17 ' }, undefined],
  [{ dateOfBirth: '1990 - 05 - 17' }, undefined],
  // The server judges the date itself.
  [{ dateOfBirth: '1990-13-17' }, undefined],
  [{ dateOfBirth: '2533-05-17' }, 'dateOfBirth'],
  [{ gender: null }, 'gender'],
])('about you with %j is stopped at %s', (change, field) => {
  expect(aboutYouFault({ ...ANSWERS, ...change })?.field).toBe(field);
});

test.each([
  [{ workingName: ' Robin Red! ' }, 'robinred', undefined],
  [{ workingName: 'ร็อบิน' }, '', 'workingName'],
  [{ workingName: '7th Heaven' }, '7thheaven', 'workingName'],
  [{ workingName: 'Robin_' }, 'robin_', 'workingName'],
  [{ useWorkingName: false, handleText: ' Robin_Red ' }, 'robin_red', undefined],
  [{ useWorkingName: false, handleText: 'robin red' }, 'robin red', 'handleText'],
  [{ useWorkingName: false, handleText: 'robin__red' }, 'robin__red', 'handleText'],
  [{ useWorkingName: false, handleText: 'robin', workingName: ' ' }, 'robin', 'workingName'],
])('%j gives the handle "%s", wrong at %s', (change, username, field) => {
  expect(usernameFrom({ ...ANSWERS, ...change })).toBe(username);
  expect(nameFault({ ...ANSWERS, ...change })?.field).toBe(field);
});

test('the first thing that is not done comes next', () => {
  const done = ['email_confirmed', 'phone_confirmed', 'evidence_ref', 'liveness_ref', 'terms_accepted'];
  const steps = [0, 1, 2, 3, 4, 5].map((count) =>
    nextIncompleteStep(Object.fromEntries(done.slice(0, count).map((name) => [name, 'yes']))),
  );
  expect(steps).toEqual(['emailCode', 'mobileCode', 'passport', 'face', 'rules', 'rules']);
});

test('the terms are read when their end has been in sight', () => {
  expect([isReadToEnd(280, 95, 400), isReadToEnd(280, 96, 400)]).toEqual([false, true]);
  expect([fitsBox(0, 0), fitsBox(280, 284), fitsBox(280, 285)]).toEqual([false, true, false]);
});

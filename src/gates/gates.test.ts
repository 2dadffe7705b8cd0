jest.mock('#/api/client', () => ({ apiRequest: jest.fn() }));

import { apiRequest } from '#/api/client';
import { storage } from '#/platform/storage';
import { dateOfBirthFault } from '#/ui/dateOfBirth';
import { WEBSITE_URL } from '#/ui/links';
import { isAcceptanceCurrent, loadAcceptance } from './acceptance';
import { type Gate, gateFor } from './gate';
import { type AppRelease, getAppRelease, updateAddress, updateStatus } from './release';

test('gates come up one at a time, in their order', () => {
  const state = {
    isLoading: true,
    hasSession: false,
    needsApp: false,
    forceUpdate: true,
    languagePicked: false,
    disclaimerAccepted: false,
    needsPinSetup: true,
    isLocked: true,
    canLockWait: false,
    dobRequired: true,
  };
  const seen: (Gate | null)[] = [gateFor(state)];
  for (const passed of [
    { isLoading: false },
    { forceUpdate: false },
    { languagePicked: true },
    { disclaimerAccepted: true },
    { hasSession: true },
    { needsPinSetup: false },
    { isLocked: false },
    { dobRequired: false },
  ]) {
    seen.push(gateFor(Object.assign(state, passed)));
  }
  expect(seen).toEqual(['splash', 'update', 'language', 'disclaimer', null, 'lock', 'lock', 'dateOfBirth', null]);
  expect(gateFor({ ...state, languagePicked: false })).toBeNull();

  // While an alarm needs the app.
  const emergency = { ...state, needsApp: true, forceUpdate: true, isLocked: true };
  expect(gateFor(emergency)).toBe('lock');
  expect(gateFor({ ...emergency, canLockWait: true })).toBeNull();
  expect(gateFor({ ...emergency, hasSession: false, languagePicked: false, disclaimerAccepted: false })).toBeNull();
});

test.each<[Partial<AppRelease> | null, string]>([
  [null, 'ok'],
  [{ versionCode: 413, minSupportedCode: 413 }, 'ok'],
  [{ versionCode: 414, minSupportedCode: 400 }, 'update'],
  [{ versionCode: 413, minSupportedCode: 414 }, 'force'],
  [{ versionCode: 414 }, 'update'],
  [{ minSupportedCode: 400 }, 'ok'],
])('build 413 under the release record %j: %s', (release, status) => {
  expect(updateStatus(release as AppRelease, 413)).toBe(status);
});

test.each([
  [{ versionCode: 413 }, { apkUrl: null, reshowDisclaimersOnUpdate: true, signupV2Enabled: false }],
  [
    { reshowDisclaimersOnUpdate: false, signupV2Enabled: true },
    { reshowDisclaimersOnUpdate: false, signupV2Enabled: true },
  ],
])('the release record %j is read as %j', async (answer, release) => {
  jest.mocked(apiRequest).mockResolvedValue(answer);
  expect(await getAppRelease()).toMatchObject(release);
});

describe('an acceptance', () => {
  test.each([
    ['none', null, false, false],
    ['in this build', { version: 2, code: 414 }, true, true],
    ['in an older build', { version: 2, code: 413 }, true, false],
    ['in an older build, where that is enough', { version: 2, code: 413 }, false, true],
    ['in an older build, before the record is read', { version: 2, code: 413 }, null, false],
    ['of an older text', { version: 1, code: 414 }, false, false],
    ['of a newer text and build', { version: 3, code: 415 }, true, true],
  ])('%s', (_, acceptance, reshow, isCurrent) => {
    const release = reshow === null ? null : { reshowDisclaimersOnUpdate: reshow };
    expect(isAcceptanceCurrent(acceptance, 2, release, 414)).toBe(isCurrent);
  });

  test.each([
    ['{"version":1,"code":413}', { version: 1, code: 413 }],
    ['{"version":1}', { version: 1, code: 0 }],
    ['{"version":"1","code":413}', null],
    ['null', null],
    ['yes', null],
  ])('stored as %s', async (text, acceptance) => {
    await storage.set('kestrava_welcome_caveo', text);
    expect(await loadAcceptance('kestrava_welcome_caveo')).toEqual(acceptance);
  });
});

test.each([
  ['1991-04-12', null],
  ['2000-02-29', null],
  ['2026-03-01', null],
  ['2026-03-02', 'dobGate.date_of_birth_cant_be'],
  ['2001-02-29', 'dobGate.that_date_of_birth_isnt'],
  ['1991-13-01', 'dobGate.that_date_of_birth_isnt'],
  ['1991-00-10', 'dobGate.that_date_of_birth_isnt'],
  ['1991-04-00', 'dobGate.that_date_of_birth_isnt'],
  ['0050-01-01', null],
  ['1991-4-12', 'dobGate.please_enter_your_date_of'],
  ['12-04-1991', 'dobGate.please_enter_your_date_of'],
  ['1991-04-12x', 'dobGate.please_enter_your_date_of'],
])('the date of birth %s on 1 March 2026: %p', (text, fault) => {
  expect(dateOfBirthFault(text, Date.UTC(2026, 2, 1, 9))).toBe(fault);
});

test.each([
  ['https://kestrava.example/app.apk', 'https://kestrava.example/app.apk'],
  ['market://details?id=kestrava', 'market://details?id=kestrava'],
  ['http://elsewhere.example/app.apk', WEBSITE_URL],
  ['', null],
  [undefined, null],
])('the update at %j is opened at %j', (given, address) => {
  expect(updateAddress(given)).toBe(address);
});

import { openLink } from '#/platform/links';
import { openFeedbackEmail, openSupportEmail, outsideAddress } from './links';

jest.mock('#/platform/links', () => ({ openLink: jest.fn(async () => {}) }));

test.each([
  ['https://kestrava.example/app.apk', true],
  ['http://localhost:8787/app.apk', true],
  ['http://127.0.0.1/app.apk', true],
  ['http://kestrava.example/app.apk', false],
  ['http://localhost@kestrava.example/app.apk', false],
  ['http://localhost.kestrava.example/', false],
  ['javascript:alert(1)//https://kestrava.example', false],
  ['file:///sdcard/app.apk', false],
  ['kestrava.example/app.apk', false],
  ['', false],
  [null, false],
  [{ href: 'https://kestrava.example' }, false],
])('an address that a back end names, %p, may be opened: %p', (address, isOpened) => {
  expect(outsideAddress(address)).toBe(isOpened ? address : null);
});

test('mails travel encoded, with the address and apostrophes as they are', () => {
  openSupportEmail();
  openFeedbackEmail();
  const [[support], [feedback]] = jest.mocked(openLink).mock.calls as [[string], [string]];
  expect(support).toMatch(/^mailto:[^?%]+@[^?%]+\?subject=Kestrava%20support%20request&body=/);
  expect(support).toMatch(/phone%20model\.%0A%0APhone%20model%3A%20$/);
  expect(feedback).toMatch(/what%20you'd%20like%20to%20see\.%0A%0A$/);
});

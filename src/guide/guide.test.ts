import { startForTest, type TestServer } from '../../standin/testing.ts';

let standIn: TestServer;
let guide: typeof import('./client') & typeof import('./guideCache') & typeof import('./languageChoice');
let storage: typeof import('#/platform/storage')['storage'];
beforeAll(async () => {
  standIn = await startForTest();
  process.env.EXPO_PUBLIC_API_URL = standIn.server.url;
  guide = { ...require('./client'), ...require('./guideCache'), ...require('./languageChoice') };
  storage = require('#/platform/storage').storage;
});
afterAll(() => standIn.server.close());

test('the phone keeps one guide: the last one, of this version, if it is not too long', async () => {
  const page = (length: number) => '</html>'.padStart(length, 'x');
  await storage.set('guide.html:en:0.1', 'old');
  await guide.writeGuideHtmlCache('en', page(10));
  await guide.writeGuideHtmlCache('pt', page(guide.GUIDE_CACHE_MAX_CHARS));
  // The line broke.
  await guide.writeGuideHtmlCache('pt', '<html><h1>Guia');
  expect(await storage.names()).toEqual(['guide.html:pt:5.9']);
  expect([await guide.readGuideHtmlCache('en'), (await guide.readGuideHtmlCache('pt'))?.length]).toEqual([
    null,
    1800000,
  ]);

  await guide.writeGuideHtmlCache('pt', page(guide.GUIDE_CACHE_MAX_CHARS + 1));
  expect(await storage.names()).toEqual([]);
});

test('addresses and names reach the player page as data', () => {
  const { playerHtml, setSourceScript } = require('./playerPage') as typeof import('./playerPage');
  const odd = `"</script><script>alert(1)</script>'`;
  expect(playerHtml(odd, odd, '#fff', 0, 0).match(/<\/?script>/g)).toHaveLength(2);

  const heard = jest.fn();
  new Function('window', setSourceScript(odd, odd))({ __setSrc: heard });
  expect(heard).toHaveBeenCalledWith(odd, odd);
});

test('each part of the guide follows the app until it has a language of its own', async () => {
  guide.setGuideLang('pt');
  await storage.set('guide.tourLang', 'fr');
  expect([await guide.getGuideLang('th'), await guide.getTourLang('th')]).toEqual(['pt', 'th']);
});

test('an expired token fails the written guide without a refresh, and who is not verified is refused', async () => {
  const { accessToken } = await standIn.signIn('rafa');
  await expect(guide.getGuideHtml(accessToken, 'en')).rejects.toMatchObject({ status: 403 });
  await standIn.ask('POST', '/control/expire-tokens', { username: 'rafa' });
  await expect(guide.getGuideHtml(accessToken, 'en')).rejects.toMatchObject({
    status: 401,
    message: 'Request failed (401)',
  });
});

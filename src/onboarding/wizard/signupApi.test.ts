/*
 * Lists the calls that change something on the server as rows for the shared `testChanges`. Each
 * row brings a fresh sign-up or set of files to the point where its change is possible and returns
 * that change unsent. The steps before it are carried out with `made`, since later ones need their
 * effect, such as a token or a code that has been sent.
 */
import { type Rows, type Scene, testChanges } from '#/api/testing/changes';

/**
 * Requires the modules inside the function, so they load when it is called and not along with this
 * file.
 */
const load = () => ({
  ...(require('./signupApi') as typeof import('./signupApi')).signupApi,
  register: (require('#/api/auth') as typeof import('#/api/auth')).register,
  url: (require('#/base/config') as typeof import('#/base/config')).config.apiBaseUrl,
});
type SignupScene = Scene<ReturnType<typeof load>>;

const ROBIN = {
  legalName: 'Robin Example',
  email: 'robin@example.com',
  password: 'a-good-password',
  dateOfBirth: '1990-05-17',
  gender: 'trans_man',
  workingName: 'Robin Red',
  username: 'robinred',
  language: 'en',
};

/** What the verification page would post, without a page. */
async function personToken(url: string) {
  const page = await (await fetch(`${url}/turnstile.html`)).text();
  return /token\\":\\"([^\\]+)/.exec(page)?.[1] ?? '';
}

const begin = async ({ app, made }: SignupScene) => (await made(app.start(ROBIN))).signupToken;
const lastCode = async ({ ask }: SignupScene) => (await ask('GET', '/control/codes')).body.at(-1).code as string;

/**
 * The request is carried out first, because `lastCode` can only read a code that has been sent;
 * the check is merely returned.
 */
async function emailCode(scene: SignupScene, token: string) {
  await scene.made(scene.app.emailRequest(token, await personToken(scene.app.url)));
  return scene.app.emailVerify(token, await lastCode(scene));
}

async function phoneCode(scene: SignupScene, token: string) {
  await scene.made(scene.app.phoneRequest(token, '07700900123', await personToken(scene.app.url)));
  return scene.app.phoneVerify(token, await lastCode(scene));
}

async function upload(url: string, part: string, type: string): Promise<string> {
  const form = new FormData();
  form.append(part, new Blob(['bytes'], { type }), 'file');
  form.append('challenge', '[]');
  return (await (await fetch(url, { method: 'POST', body: form })).json()).evidenceRef;
}

/**
 * Uploads two new files at each call, so the references differ from those of any earlier evidence.
 */
const evidence = async ({ app }: SignupScene, token: string) =>
  app.evidence(token, {
    method: 'photo_id',
    evidenceRef: await upload(`${app.url}/auth/id-document`, 'photoId', 'image/jpeg'),
    livenessRef: await upload(`${app.url}/auth/liveness`, 'liveness', 'video/mp4'),
  });

const rows: Rows<ReturnType<typeof load>> = {
  'confirm the e-mail address': async (scene) => emailCode(scene, await begin(scene)),
  'confirm the phone number': async (scene) => phoneCode(scene, await begin(scene)),
  'hand in the evidence': async (scene) => evidence(scene, await begin(scene)),
  'send the older form': async ({ app }) =>
    app.register({
      ...ROBIN,
      role: 'professional',
      termsAccepted: true,
      marketingConsent: false,
      method: 'photo_id',
      evidenceRef: await upload(`${app.url}/auth/id-document`, 'photoId', 'image/jpeg'),
      livenessRef: await upload(`${app.url}/auth/liveness`, 'liveness', 'video/mp4'),
    }),
  'send the sign-up to the reviewers': async (scene) => {
    const { app, made } = scene;
    const token = await begin(scene);
    // One after the other on the same token: each change is made before the next is prepared.
    for (const step of [emailCode, phoneCode, evidence]) await made(await step(scene, token));
    const versions = await app.termsVersions();
    // Turns `{ terms_of_use: 'x' }` into `[{ document: 'terms_of_use', version: 'x' }]`, the form
    // that `termsAccept` takes.
    const documents = Object.entries(versions).map(([document, version]) => ({ document, version }));
    // The stand-in shows that the terms were accepted only once the sign-up has been sent.
    await app.termsAccept(token, documents).send();
    return app.finalize(token);
  },
};

testChanges(load, rows);

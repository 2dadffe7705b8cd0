import { type Rows, type Scene, testChanges } from '#/api/testing/changes';

const load = () => ({
  ...(require('./rest') as typeof import('./rest')).rest,
  ...(require('#/api/launcher') as typeof import('#/api/launcher')),
});
type App = ReturnType<typeof load>;

const enter = async ({ app }: Scene<App>, token: string) =>
  app.redeemHandoff((await app.handoffToken(token, 'messenger')).token);

const rows: Rows<App> = {
  'take the handle out of the search': async (scene) =>
    scene.app.setFindable((await enter(scene, scene.token)).session, false),
  'claim a handle': async (scene) => {
    const { session, userId } = await enter(scene, await scene.tokenOf('rafa'));
    return scene.app.setUsername(session, userId, 'rafa_b');
  },
};

testChanges(load, rows, {
  // This back end promises no words with a refusal: any counts that is no web page.
  without: ["a gateway's record with status 404"],
});

import { type Rows, type Scene, testChanges } from '#/api/testing/changes';

const load = () => ({
  ...(require('./client') as typeof import('./client')),
  ...(require('./photos/media') as typeof import('./photos/media')),
  ...(require('./enquiries/client') as typeof import('./enquiries/client')),
});
type App = ReturnType<typeof load>;

const PHOTO = { base64: '/9j/4AECAw==', mime: 'image/jpeg' };

/** Marisol's listing, as it was before it was sent to the reviewers, who take their time. */
async function draft({ ask }: Scene<App>) {
  await ask('POST', '/control/escorts/review', { decision: 'hold' });
  await ask('POST', '/control/escorts/status', { username: 'marisol', status: 'building' });
}

const firstEnquiry = async ({ app, token }: Scene<App>) => (await app.getConversations(token))[0]?.id ?? '';

const ROWS: Rows<App> = {
  'save the listing': ({ app, token }) => app.saveListing(token, (listing) => ({ ...listing, bio: 'New words.' })),
  'apply for a listing': async ({ app, tokenOf }) =>
    app.startApplication(await tokenOf('noor'), { workingName: 'Noor', category: 'women' }),
  async 'send the listing to review'(scene) {
    await draft(scene);
    return scene.app.submitProfile(scene.token);
  },
  async 'discard the listing'(scene) {
    await draft(scene);
    return scene.app.discardDraft(scene.token);
  },
  'pause the listing': ({ app, token }) => app.setPaused(token, true),
  'save the working hours': ({ app, token }) =>
    app.saveWorkingHours(token, [{ dayOfWeek: 2, startTime: '09:30', endTime: '02:00' }]),
  'show the badge': async ({ app, token }) => app.setLive(token, await app.getLive(token)),
  async 'end the badge'({ app, token, made }) {
    await made(app.setLive(token, undefined));
    return app.endLive(token);
  },

  'add a photo': async ({ app, token }) => app.uploadPhoto(token, PHOTO, await app.getMedia(token)),
  'delete a photo': async ({ app, token }) => app.deleteMedia(token, (await app.getMedia(token))[0]?.id ?? ''),

  async 'answer an enquiry'(scene) {
    const { app, token } = scene;
    const id = await firstEnquiry(scene);
    return app.sendConversationMessage(token, id, 'With pleasure.', await app.getConversationMessages(token, id));
  },
  'archive an enquiry': async (scene) => scene.app.archiveConversation(scene.token, await firstEnquiry(scene)),
  'block a member': async (scene) => scene.app.blockConversation(scene.token, await firstEnquiry(scene)),
  async 'unblock a member'(scene) {
    const { app, token, made } = scene;
    const id = await firstEnquiry(scene);
    await made(app.blockConversation(token, id));
    return app.unblockConversation(token, id);
  },
};

testChanges(load, ROWS, { enter: (app, token) => app.getMe(token) });

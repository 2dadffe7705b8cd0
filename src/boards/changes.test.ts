import { testChanges } from '#/api/testing/changes';

const SHOUT = { type: 'ask', headline: 'Who has toured Wales?', offering: null, flags: [] } as const;

const load = () => ({
  ...(require('./stories/client') as typeof import('./stories/client')),
  ...(require('./shout/client') as typeof import('./shout/client')),
});

testChanges(
  load,
  {
    'put up a shout': ({ app, token }) => app.createShout(token, { ...SHOUT, flags: [] }),
    async 'take a shout down'({ app, token, made }) {
      await made(app.createShout(token, { ...SHOUT, flags: [] }));
      return app.takeDownMyShout(token, (await app.getMyShouts(token))[0]?.id ?? '');
    },
    'write a story': ({ app, token }) => app.createPost(token, 'He brought flowers for the cat.'),
    async 'delete a story'({ app, token, made }) {
      await made(app.createPost(token, 'He brought flowers for the cat.'));
      return app.deletePost(token, (await app.getMyPosts(token)).items[0]?.id ?? '');
    },
    'react to a story': async ({ app, token }) =>
      app.setReaction(token, (await app.getFeed(token)).items[0]?.id ?? '', 'strong'),
  },
  { enter: (app, token) => app.getFeed(token) },
);

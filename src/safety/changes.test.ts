/*
 * Runs the shared `testChanges` suite over changes of the alarm, check-in and circle clients.
 * `load` hands it the merged clients, and each entry maps a name to a function that returns the
 * change under test. Where that change needs an alarm or check-in to exist first, the entry passes
 * the preparing change through `made` and uses its result.
 */
import type { Change } from '#/api/outcome';
import { testChanges } from '#/api/testing/changes';

/**
 * The clients are required inside the function, so none is loaded before the call. Should two
 * export the same name, the later spread wins.
 */
const load = () => ({
  ...(require('./alarm/client') as typeof import('./alarm/client')),
  ...(require('./checkin/client') as typeof import('./checkin/client')),
  ...(require('./circle/client') as typeof import('./circle/client')),
});

const PLAN = { client_label: 'M.', address: '4 Quay Street', minutes: 30 };

/** A change of the first entry among those who have asked this person into their three. */
async function ofAsked(
  app: ReturnType<typeof load>,
  session: string | Promise<string>,
  change: (token: string, id: string) => Change,
) {
  const token = await session;
  // An empty list does not throw here: the change is still called, with an empty id.
  return change(token, (await app.getAskedYou(token))[0]?.id ?? '');
}

testChanges(load, {
  'raise an alarm': ({ app, token }) => app.raiseAlarm(token),
  'end an alarm': async ({ app, token, made }) => app.standDownAlarm(token, (await made(app.raiseAlarm(token))).id),
  async 'answer an alarm'({ app, token, tokenOf, made }) {
    // Another session raises the alarm, because an answer comes from a recipient and not from the
    // owner.
    const alarm = await made(app.raiseAlarm(await tokenOf('noor')));
    return app.respondAlarm(token, alarm.id, 'u-marisol', 'going');
  },
  'start a check-in': ({ app, token }) => app.startCheckin(token, PLAN),
  'add time': async ({ app, token, made }) => app.extendCheckin(token, await made(app.startCheckin(token, PLAN)), 15),
  'end a check-in': async ({ app, token, made }) =>
    app.markCheckinSafe(token, (await made(app.startCheckin(token, PLAN))).id),

  'finish the rehearsal': async ({ app, tokenOf }) => app.completeDrill(await tokenOf('imani')),
  'accept an invitation': ({ app, tokenOf }) => ofAsked(app, tokenOf('imani'), app.acceptInvite),
  'decline an invitation': ({ app, tokenOf }) => ofAsked(app, tokenOf('imani'), app.declineInvite),
  'put an invitation off': ({ app, tokenOf }) => ofAsked(app, tokenOf('imani'), app.dismissInvite),
  'leave a circle': ({ app, token }) => ofAsked(app, token, app.dismissInvite),
  'remove a member': async ({ app, token }) => app.removeMember(token, (await app.getCircle(token))[0]?.id ?? ''),
  'invite somebody': async ({ app, tokenOf }) => {
    // One session both reads the circle and invites, since `invite` is given the circle as that
    // user sees it.
    const token = await tokenOf('theo');
    return app.invite(token, 'ploy', await app.getCircle(token));
  },
  'save the number to call': ({ app, token }) => app.setCallNumber(token, '07700 900123'),
});

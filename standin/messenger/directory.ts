import { randomBytes } from 'node:crypto';
import { fields, flagField, textField } from '../body.ts';
import { handleStatus } from '../handles.ts';
import { type Routes, refuse } from '../http.ts';
import type { World } from '../world.ts';
import type { Accounts } from './accounts.ts';
import type { TurnServer } from './turn.ts';

const unknown = () => refuse(404, 'NOT_FOUND', 'Nobody goes by that name.');

/** Signing in, handles, share codes, and who may reach whom. */
export function directoryRoutes({ handoff, people }: World, accounts: Accounts, turn: TurnServer): Routes {
  const statusOf = (handle: string) => {
    const status = handleStatus(handle, people);
    // Messenger handles are apart from the main app's user names.
    if (status === 'invalid' || status === 'reserved') return status;
    return accounts.find(({ username }) => username === handle) ? 'taken' : 'available';
  };

  return {
    'POST /messages/auth/handoff': (call) => {
      const account = accounts.of(handoff.redeem(fields(call).token, 'messenger'));
      const { userId, username, findable, photoShown } = account;
      const photo = people.byId(userId)?.avatarUrl ?? undefined;
      const session = accounts.openSession(userId);
      return { session, userId, username, usernameChosen: username !== undefined, findable, photo, photoShown };
    },

    'GET /messages/username/check': (call) => {
      accounts.caller(call);
      return { status: statusOf(call.query.get('u') ?? '') };
    },
    'POST /messages/username': (call) => {
      const account = accounts.caller(call);
      const handle = textField(call, 'username', 100);
      if (account.username === handle) return { status: 'ok' };
      if (account.username) return refuse(409, 'HANDLE_SET', 'A handle does not change.');
      const status = statusOf(handle);
      if (status !== 'available') return { status };
      account.username = handle;
      return { status: 'ok' };
    },

    'GET /messages/resolve': (call) => {
      accounts.caller(call);
      const handle = (call.query.get('username') ?? '').toLowerCase();
      const found = accounts.find(({ username, findable }) => findable && username === handle) ?? unknown();
      return { userId: found.userId, username: found.username, photo: accounts.photoOf(found) };
    },
    'GET /messages/user/:id': (call) => {
      accounts.caller(call);
      const found = accounts.find(({ userId }) => userId === call.params.id) ?? unknown();
      return { username: found.username, photo: accounts.photoOf(found) };
    },

    'POST /messages/photo': (call) => {
      accounts.caller(call).photoShown = flagField(call, 'shown');
      return {};
    },
    'GET /messages/findable': (call) => ({ findable: accounts.caller(call).findable }),
    'POST /messages/findable': (call) => {
      const account = accounts.caller(call);
      account.findable = flagField(call, 'on');
      return { findable: account.findable };
    },

    'GET /messages/sharecode': (call) => ({ exists: accounts.caller(call).shareCode !== undefined }),
    'POST /messages/sharecode': (call) => {
      const code = randomBytes(9).toString('base64url');
      accounts.caller(call).shareCode = code;
      return { code };
    },
    'POST /messages/sharecode/redeem': (call) => {
      accounts.caller(call);
      const code = textField(call, 'code', 200);
      const { userId, username } = accounts.find(({ shareCode }) => shareCode === code) ?? unknown();
      return { userId, username };
    },

    'POST /messages/block': (call) => {
      accounts.caller(call).blocked.add(textField(call, 'userId'));
      return {};
    },
    'POST /messages/unblock': (call) => {
      accounts.caller(call).blocked.delete(textField(call, 'userId'));
      return {};
    },
    'POST /messages/report': (call) => {
      accounts.caller(call);
      textField(call, 'reportedUserId');
      textField(call, 'reason');
      return {};
    },

    'GET /messages/turn': async (call) => {
      accounts.caller(call);
      return { iceServers: await turn.iceServers() };
    },
  };
}

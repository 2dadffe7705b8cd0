import { numberField, optionalText, textField } from '../body.ts';
import { type Routes, refuse } from '../http.ts';
import type { Accounts } from './accounts.ts';

const LONGEST = 4_000_000;

/** The sealed copy of the people whom somebody has saved. */
export function backupRoutes(accounts: Accounts): Routes {
  return {
    'GET /messages/backup': (call) =>
      accounts.caller(call).backup ?? refuse(404, 'NOT_FOUND', 'There is no backup of this account.'),

    'PUT /messages/backup': (call) => {
      const account = accounts.caller(call);
      const version = numberField(call, 'version', 1, Number.MAX_SAFE_INTEGER);
      if (version !== (account.backup?.version ?? 0) + 1) return refuse(409, 'STALE', 'There is a newer backup.');
      account.backup = {
        ciphertext: textField(call, 'ciphertext', LONGEST),
        wrapped_key: optionalText(call, 'wrapped_key') ?? null,
        wrapped_key_recovery: optionalText(call, 'wrapped_key_recovery') ?? null,
        salt: textField(call, 'salt'),
        kdf_params: textField(call, 'kdf_params'),
        version,
      };
      return { version };
    },

    'DELETE /messages/backup': (call) => {
      accounts.caller(call).backup = undefined;
      return {};
    },
  };
}

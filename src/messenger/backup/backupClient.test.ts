/*
 * Runs the client against a stubbed fetch to show that a status counts only when the body is
 * readable.
 */
import { createBackupClient } from './backupClient';

test('a proxy’s page says neither that there is no copy nor that it is deleted', async () => {
  const { getBackup, putBackup, deleteBackup } = createBackupClient('https://messenger.example');
  const answer = jest.spyOn(globalThis, 'fetch');
  const record = {
    ciphertext: '',
    wrapped_key: null,
    wrapped_key_recovery: null,
    salt: '',
    kdf_params: '',
    version: 1,
  };
  for (const status of [200, 404, 409]) {
    // A response body can be read only once, so each call gets a new one.
    answer.mockImplementation(async () => new Response('<html>Welcome to our hotel</html>', { status }));
    for (const call of [getBackup('s'), putBackup('s', record), deleteBackup('s')]) {
      await expect(call).rejects.toThrow('unreadable');
    }
  }
  // With a JSON body, the same 404 means null for a read and success for a deletion.
  answer.mockImplementation(async () => new Response('{"error":{"code":"NOT_FOUND"}}', { status: 404 }));
  expect(await getBackup('s')).toBeNull();
  await deleteBackup('s');
});

/*
 * Adds an account with a pending backup to a test storage and calls `backUp` twice, first with an
 * intact vault and then with overwritten bytes in its place. Spies stand in for navigation and the
 * alert, so the test can tell which of them a call reached.
 */
import { expect, test, vi } from 'vitest';
import { Navigator } from '#/app/navigation/navigator';
import { dialogs } from '#/platform/dialogs';
import { disk } from '#/platform/disk';
import { AccountRepository } from '#/storage/repositories';
import { openTestStorage } from '#/storage/testing';
import { backUp } from './pending-backup';

// Always answers with the key that the account is added with below, so only the vault can make the
// second call fail.
vi.mock('#/screens/overlays/account-key', () => ({ askForAccountKey: async () => 'key' }));

test('shows the secret numbers, and tells people when their vault is damaged', async () => {
  await openTestStorage();
  const push = vi.spyOn(Navigator, 'push').mockResolvedValue(true);
  const alert = vi.spyOn(dialogs, 'alert').mockImplementation(() => {});
  const access = { accessLevel: 'Full', encryptionLevel: 'Passcode' } as const;
  const additionalInfoString = JSON.stringify({ degenMode: '1.2.3' });
  const record = { address: 'rA', publicKey: 'rA key', ...access, additionalInfoString };
  const account = await AccountRepository.add(record, 'secret', 'key');
  await backUp(account);
  expect(push.mock.lastCall?.[1]).toMatchObject({ initial: { secretNumbers: ['1', '2', '3'] } });

  disk.put('vaults', 'rA key.backup', Uint8Array.of(1, 2, 3));
  await backUp(account);
  expect(push).toHaveBeenCalledOnce();
  expect(alert.mock.lastCall?.[0].message).toBe('Unexpected error occurred.');
});

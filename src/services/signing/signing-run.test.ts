import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Navigator } from '#/app/navigation/navigator';
import { Localize } from '#/base/localize';
import { AccountLib } from '#/ledger/account';
import { TransactionFactory } from '#/ledger/model/factory';
import { submitServiceFee } from '#/ledger/network/next-number';
import { connectApp } from '#/ledger/network/testing';
import type { Account } from '#/storage/models/account';
import type { VaultRequest } from './signature';
import { SigningRun } from './signing-run';
import type { VaultCallbacks } from './vault-session';

const address = 'rG1QQv2nh2gr7RCZ1P8YYcBUKCCN633jCn';
const publicKey = `ED${'00'.repeat(32)}`;
const RegularKey = AccountLib.rawSigning.accountAddress(publicKey);

let sockets: Awaited<ReturnType<typeof connectApp>>['sockets'];
/** `true` if the node loses the next question about the account. */
let losesNext: boolean;
/** What happens when the key is ready. The user then closes the vault, so nothing is signed. */
let whenReady: (request: VaultRequest) => Promise<void>;

beforeEach(async () => {
  await Localize.setLocale('en');
  losesNext = false;
  const answer = () => {
    const isLost = losesNext;
    losesNext = false;
    return isLost ? undefined : { account_data: { Sequence: 7, RegularKey } };
  };
  ({ sockets } = await connectApp({ account_info: answer }));
  whenReady = async () => {};
  vi.spyOn(Navigator, 'showOverlay').mockImplementation(async (_, ...[props]) => {
    const vault = props as VaultRequest & VaultCallbacks;
    void whenReady(vault).then(vault.onDismissed, () => {});
    return true;
  });
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000);

function slide() {
  const transaction = TransactionFactory.getTransaction({ TransactionType: 'Payment', Account: address, Fee: '12' });
  const outcome = vi.fn();
  void new SigningRun({ transaction, source: { address } as Account, checks: [] }).start().then(outcome);
  return outcome;
}

test('the next payment waits for a service fee, however long the node then takes', async () => {
  submitServiceFee(address, '1200', 'AB'.repeat(32));
  await pass(1);
  losesNext = true;
  const outcome = slide();
  await pass(20);
  expect(outcome).not.toHaveBeenCalled();
  await pass(10);
  expect(outcome).toHaveBeenCalledWith({ kind: 'cancelled' });
});

test('after the passcode, one question about the account is enough, and nobody waits long for the fee', async () => {
  const asked = () => sockets[0]?.sent.filter(({ command }) => command === 'account_info').length ?? 0;
  let before = 0;
  whenReady = ({ confirm }) => {
    before = asked();
    return confirm(publicKey);
  };
  const outcome = slide();
  await pass(6);
  expect(asked() - before).toBe(1);
  expect(outcome).toHaveBeenCalledWith({ kind: 'cancelled' });
});

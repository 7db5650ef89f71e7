/*
 * Follows a signing run from its start to its outcome, with a simulated node and without a real
 * vault. `slide` starts a run and records how it ends, and `pass` moves the fake clock. When the
 * run opens the vault, the mocked overlay hands the request to `whenReady`, which each test may
 * replace to confirm a key or to look at the request. Unless that fails, the vault is then closed,
 * so a run without trouble ends as 'cancelled'.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Navigator } from '#/app/navigation/navigator';
import { ErrorMessages } from '#/base/constants';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { AccountLib } from '#/ledger/account';
import { TransactionFactory } from '#/ledger/model/factory';
import { LedgerService } from '#/ledger/network/ledger-service';
import { submitServiceFee } from '#/ledger/network/next-number';
import { connectApp } from '#/ledger/network/testing';
import { disk } from '#/platform/disk';
import type { Account } from '#/storage/models/account';
import type { VaultRequest } from './signature';
import { type SigningCheck, SigningRun } from './signing-run';
import type { VaultCallbacks } from './vault-session';

const address = 'rG1QQv2nh2gr7RCZ1P8YYcBUKCCN633jCn';
const publicKey = `ED${'00'.repeat(32)}`;
/**
 * The node names this address as the account's regular key, so the ledger accepts signatures for
 * `address` by `publicKey`.
 */
const RegularKey = AccountLib.rawSigning.accountAddress(publicKey);

let sockets: Awaited<ReturnType<typeof connectApp>>['sockets'];
/** `true` if the node loses the next question about the account. */
let losesNext: boolean;
/** What happens when the key is ready. The user then closes the vault, so nothing is signed. */
let whenReady: (request: VaultRequest) => Promise<void>;

beforeEach(async () => {
  await Localize.setLocale('en');
  losesNext = false;
  // The flag is cleared as soon as it is read, so one question stays without an answer and the
  // next one gets its answer again.
  const answer = () => {
    const isLost = losesNext;
    losesNext = false;
    return isLost ? undefined : { account_data: { Sequence: 7, RegularKey } };
  };
  ({ sockets } = await connectApp({ account_info: answer }));
  whenReady = async () => {};
  vi.spyOn(Navigator, 'showOverlay').mockImplementation(async (_, ...[props]) => {
    const vault = props as VaultRequest & VaultCallbacks;
    // If `whenReady` rejects, for example because `confirm` does, the vault isn't closed from
    // here. The outcome must then come from the run itself, and it isn't hidden behind a
    // 'cancelled'.
    void whenReady(vault).then(vault.onDismissed, () => {});
    return true;
  });
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000);

function slide(...checks: SigningCheck[]) {
  const transaction = TransactionFactory.getTransaction({ TransactionType: 'Payment', Account: address, Fee: '12' });
  const outcome = vi.fn();
  // The run isn't awaited, because it can only go on while the test moves the clock.
  void new SigningRun({ transaction, source: { address } as Account, checks }).start().then(outcome);
  return outcome;
}

test('the next payment waits for a service fee, however long the node then takes', async () => {
  submitServiceFee(address, '1200', 'AB'.repeat(32));
  await pass(1);
  losesNext = true;
  const outcome = slide();
  // The runs below finish within 6 seconds, so the lack of an outcome after 20 shows that this one
  // is still held up.
  await pass(20);
  expect(outcome).not.toHaveBeenCalled();
  await pass(10);
  expect(outcome).toHaveBeenCalledWith({ kind: 'cancelled' });
});

test('after the passcode, one question about the account is enough, and nobody waits long for the fee', async () => {
  const asked = () => sockets[0]?.sent.filter(({ command }) => command === 'account_info').length ?? 0;
  let before = 0;
  whenReady = ({ confirm }) => {
    // Counting starts when the vault has the key, so questions that were asked before the passcode
    // don't matter.
    before = asked();
    return confirm(publicKey);
  };
  const outcome = slide();
  await pass(6);
  expect(asked() - before).toBe(1);
  expect(outcome).toHaveBeenCalledWith({ kind: 'cancelled' });
});

test('nothing is signed as long as something is not on the disk', async () => {
  vi.spyOn(disk, 'settled').mockRejectedValue(new Error('The disk is full.'));
  const sign = vi.fn();
  // `sign` takes the place of the vault's signature: it is called only if `confirm` resolves.
  whenReady = ({ confirm }) => confirm(publicKey).then(sign);
  const outcome = slide();
  await pass(6);
  expect(sign).not.toHaveBeenCalled();
  expect(outcome).toHaveBeenCalledWith({ kind: 'refused', message: 'The disk is full.', step: 'Signing' });
});

// The message of an ordinary error is shown as it is, and not logged. A `TypeError` is replaced by
// a general message, and its own text goes to the log once.
test.each<[string, unknown, string, number]>([
  ['a reason for people', new Error('Please enter the transaction amount'), 'Please enter the transaction amount', 0],
  ['a failure that nobody has foreseen', new TypeError('x is undefined'), ErrorMessages.unexpectedValidationError, 1],
])('if a check ends with %s, people read words that they understand', async (_, failure, message, logged) => {
  LoggerService.clearLogs();
  // This throws at once instead of returning a promise that rejects, and must still end as an
  // outcome.
  const outcome = slide(() => {
    throw failure;
  });
  await pass(1);
  expect(outcome).toHaveBeenCalledWith({ kind: 'refused', message, step: 'Checking' });
  expect(LoggerService.getLogs().filter(({ data }) => data === 'x is undefined')).toHaveLength(logged);
});

test('a claim on a payment channel is offered to the key of the channel only', async () => {
  vi.spyOn(LedgerService, 'getLedgerEntry').mockResolvedValue({
    id: 1,
    __networkId: 0,
    node: { PublicKey: publicKey },
  });
  const json = { Channel: 'AB'.repeat(32), Amount: '1000000' };
  const transaction = TransactionFactory.getPseudoTransaction(json, 'PaymentChannelAuthorize');
  // The account has full access and the same key as the channel's entry, so the search for the
  // required key succeeds with the account itself.
  const source = { address, accessLevel: 'Full', publicKey } as Account;
  const offered = vi.fn();
  // The key is read while the vault opens, so it must already be set on the transaction by then.
  whenReady = async (vault) => offered(vault.transaction.SigningKey);
  void new SigningRun({ transaction, source, checks: [] }).start();
  await pass(1);
  expect(offered).toHaveBeenCalledWith(publicKey);
});

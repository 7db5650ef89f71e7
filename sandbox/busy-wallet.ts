/**
 * A very full wallet, which shows how many requests the app sends to public nodes. It has 60 accounts. One is an issuer
 * with 5,000 trust lines, and one has thousands of failed transactions, which the app doesn't show.
 */
import { AppService } from '#/app/state/app-service';
import { encodeAccountID } from '#/ledger/codec/address';
import { numberToBytes } from '#/ledger/codec/bytes';
import { BigNumber } from '#/platform/decimal';
import { EventFeed } from '#/screens/events/feed';
import { followWallet } from '#/screens/events/follow-wallet';
import { AccountService } from '#/services/account-service';
import { AccountRepository, CoreRepository } from '#/storage/repositories';
import { accounts } from './fixtures/accounts';
import { accountKey } from './ledger/keys';
import type { LedgerNode } from './ledger/node';
import { signFor } from './ledger/signer';
import { addFailures } from './ledger/testing';
import { TrustLine } from './ledger/trust-line';
import { View } from './ledger/view';

/** The trader's offers fail all day long. */
const { alice, bank: issuer, bob: trader } = accounts;
const lines = 5000;

const addressOf = (number: number) =>
  encodeAccountID(new Uint8Array([...new Uint8Array(16), ...numberToBytes(number, 4)]));
const others = Array.from({ length: 58 }, (_, number) => addressOf(number + 1));

export function fillLedger(node: LedgerNode): void {
  const ledger = node.ledger();
  const view = new View(ledger.entries);
  for (const Account of others) {
    const root = { Account, Balance: '50000000', Flags: 0, OwnerCount: 0, Sequence: 1 };
    view.set(accountKey(Account), { LedgerEntryType: 'AccountRoot', ...root });
  }
  for (let number = 0; number < lines; number += 1) {
    const line = TrustLine.create(view, addressOf(number + 1000), issuer.address, 'USD');
    line.limit = new BigNumber(1_000_000);
    line.balance = new BigNumber(1);
    line.settle();
  }
  view.keep();
  ledger.open = new View(ledger.entries);
  addFailures(ledger, trader.address, 9990);
}

/** Adds all accounts, and selects the issuer. */
export async function addAccounts(): Promise<void> {
  for (const address of [issuer.address, trader.address, ...others]) {
    await AccountRepository.add({ address, accessLevel: 'Readonly', encryptionLevel: 'None', type: 'Regular' });
  }
  show(issuer.address);
}

const show = (address?: string) => CoreRepository.saveSettings({ account: AccountRepository.findOne({ address }) });

export const countKnownAccounts = () => AccountRepository.getAccounts().filter(({ balance }) => balance > 0).length;

/** Returns the amount that the issuer owes to the holders of its token. */
export const findIssue = () =>
  AccountRepository.findOne({ address: issuer.address })?.lines?.find(({ obligation }) => obligation)?.balance;

const dollars = (value: string) => ({ currency: 'USD', issuer: issuer.address, value });

/** Closes a ledger every four seconds. In each, the trader gets coins and tokens. Returns a function that stops it. */
export function startLedgers(node: LedgerNode): () => void {
  const payments = [{ Amount: '1000000' }, { Amount: dollars('0.1'), SendMax: dollars('1') }];
  const closing = setInterval(() => {
    for (const payment of payments) {
      const draft = { TransactionType: 'Payment', Destination: trader.address, ...payment } as const;
      node.ledger().submit(signFor(node.ledger(), alice.seed, draft));
    }
    node.closeLedger();
  }, 4000);
  return () => clearInterval(closing);
}

/** Uses the app for ten minutes: looks at accounts and events, loads more of them, and leaves the app for a while. */
export async function lookAround(pass: (seconds: number) => Promise<unknown>): Promise<void> {
  const feed = new EventFeed();
  const leave = followWallet(feed);
  const goHome = () => {
    feed.disappear();
    void AccountService.updateAccountsDetails([CoreRepository.getDefaultAccount()?.address ?? '']);
  };
  for (let minute = 0; minute < 10; minute += 1) {
    show([issuer.address, trader.address, ...others][minute % 3]);
    goHome();
    await pass(20);
    feed.appear();
    await pass(5);
    feed.needsMore = () => true;
    feed.loadPageIfWanted();
    await pass(5);
    feed.needsMore = () => false;
    goHome();
    await pass(20);
    // The app goes to the background, and connects again when it returns.
    const isLeft = minute % 3 === 2;
    if (isLeft) AppService.emit('appStateChange', 'Inactive', 'Background');
    await pass(10);
    if (isLeft) AppService.emit('appStateChange', 'Active', 'Inactive');
  }
  leave();
}

/**
 * Signs transactions of every type that a shop can request, and checks that people could read all that was signed.
 * Transactions with tokens have their own file, because all tests in one file would take too long.
 */
import { expect, test } from 'vitest';
import { HexEncoding } from '#/base/strings';
import { accounts } from '../sandbox/fixtures/accounts';
import { identity } from '../sandbox/ledger/transactions/examples/identity';
import { money } from '../sandbox/ledger/transactions/examples/money';
import { ownAccount } from '../sandbox/ledger/transactions/examples/own-account';
import { TrustLine } from '../sandbox/ledger/trust-line';
import { View } from '../sandbox/ledger/view';
import { openBrowser } from './support/browser';
import { serveInside } from './support/inside';
import { passcode } from './support/new-user';
import { setForTest } from './support/set-for-test';
import {
  becomeEverybody,
  openRequest,
  shown,
  signExamples,
  unseenFields,
  walletsOnNewLedgers,
} from './support/sign-examples';
import { acceptReview, confirmReview, slideToAccept } from './support/sign-review';

const app = serveInside();
const open = walletsOnNewLedgers(app, openBrowser());

const { alice, bob, bank, fees, scam, shop } = accounts;

// The first entry of each row completes the title, and the second holds the examples, which are
// all signed on the same network.
test.each([
  ['that move money', money],
  ['about accounts', [...ownAccount, ...identity]],
])('transactions %s are signed as people have read them', { timeout: 300_000 }, async (_, examples) => {
  const page = await open({ permissions: ['notifications'] });
  await signExamples(app, page, 'MAINNET', examples);
});

test('the review and the question for the passcode tell who gets how much from a payment channel', async () => {
  const page = await open({ permissions: ['notifications'] });
  await becomeEverybody(page, 'MAINNET');
  const { entries } = app.ledger.node.ledger();
  const isOwn = (entry: object) =>
    Object(entry).LedgerEntryType === 'PayChannel' && Object(entry).Account === alice.address;
  // The id of the channel is the key of its entry, so the search looks at the entry and keeps the
  // key.
  const Channel = [...entries].find(([, entry]) => isOwn(entry))?.[0];
  // The order matters. The first claim takes the balance to 2000000 drops, which is 2 XRP. The
  // second one asks for 2500000, so only the difference of 500000 drops, or 0.5 XRP, is still to
  // be paid.
  for (const [Balance, paid] of [
    ['2000000', '2 XRP'],
    // The balance is the sum of all claims.
    ['2500000', '0.5 XRP'],
  ]) {
    const request_json = { TransactionType: 'PaymentChannelClaim', Account: alice.address, Channel, Balance };
    const { text } = await openRequest(app, page, { request_json });
    expect(text).toContain(shop.address);
    expect(text).toContain(`Send at most\n${paid}`);
    await acceptReview(page);
    // The filter waits for a purpose that already has the name of the shop, so the text isn't read
    // too early.
    const purpose = shown(page, 'purpose').filter({ hasText: shop.name });
    await purpose.waitFor();
    // The text may hold invisible characters that isolate the direction of names and amounts. They
    // are removed, because the comparison is exact.
    expect((await purpose.innerText()).replace(/[\u2068\u2069]/g, '')).toBe(
      `Claim payment channel: Send at most ${paid} · ${shop.name}`,
    );
    // The first claim has to be completed before the next round, whose expected amount builds on
    // the balance that it leaves.
    await confirmReview(page, app.ledger);
  }
});

test('all fields of an unknown transaction type can be read before it is signed', async () => {
  const page = await open({ permissions: ['notifications'] });
  await becomeEverybody(page, 'DEVNET');
  // Opens a request and fails if the text of the review lacks any of its fields. The whole text is
  // given as the message, so a failure shows what people could read.
  const read = async (request_json: object) => {
    const { text } = await openRequest(app, page, { request_json });
    expect(unseenFields(request_json, text), text).toEqual([]);
    return text;
  };
  const Amount = { currency: 'USD', issuer: bank.address, value: '12.5' };
  const Credential = { Issuer: bob.address, CredentialType: 'AB' };
  for (const request of [
    { TransactionType: 'AMMClawback', Holder: bob.address, Amount, SourceTag: 4711 },
    { TransactionType: 'PermissionedDomainSet', AcceptedCredentials: [{ Credential }] },
  ]) {
    await read(request);
    // These requests are declined after reading, and the review has to be gone before the next one
    // is opened.
    await shown(page, 'close-button').click();
    await page.getByRole('button', { name: 'Decline' }).click();
    await shown(page, 'review-transaction-modal').waitFor({ state: 'detached' });
  }

  // The payment inside is a real one, so it must bring the same warning.
  const Memo = { MemoType: 'AB', MemoFormat: 'CD', MemoData: HexEncoding.toHex('A gift').toUpperCase() };
  // The amount of 1900000000 drops is 1,900 XRP, which the review has to show although the payment
  // is nested in another transaction.
  const gift = { TransactionType: 'Payment', Account: alice.address, Destination: scam.address, Amount: '1900000000' };
  const RawTransaction = { ...gift, Fee: '0', Sequence: 9, Flags: 0x40000000, SourceTag: 8, Memos: [{ Memo }] };
  const text = await read({ TransactionType: 'Batch', Flags: 0x10000, RawTransactions: [{ RawTransaction }] });
  expect(text).toContain('1,900 XRP');
  // The slide must lead to the warning about the recipient of the inner payment. The test ends
  // there, before a passcode is typed.
  await slideToAccept(page);
  await shown(page, 'flagged-destination-overlay').waitFor();
});

test('a payment that fails in the ledger is reported as failed, and costs no service fee', async () => {
  const page = await open({ permissions: ['notifications'] });
  await becomeEverybody(page, 'MAINNET');
  // A fee has to be due at all, or the last check would pass without proving anything.
  setForTest(app.backend.state, { serviceFee: '2000' });
  const { node } = app.ledger;
  // Keeps the ledger from closing by itself, so that the test can change it between the acceptance
  // of the payment and its result.
  setForTest(node, { isHalted: true });
  const Amount = { currency: 'USD', issuer: bank.address, value: '5' };
  const payment = { TransactionType: 'Payment', Account: alice.address, Destination: bob.address, Amount };
  const { reports } = await openRequest(app, page, {
    request_json: { ...payment, SendMax: { ...Amount, value: '6' } },
  });
  await acceptReview(page);
  await page.keyboard.type(passcode);
  await page.getByText('Verifying').waitFor();

  // The node has accepted the payment. Now the account loses the money for it.
  const ledger = new View(node.ledger().entries);
  const line = TrustLine.find(ledger, alice.address, bank.address, 'USD');
  if (line) line.balance = line.balance.times(0);
  ledger.keep();
  node.closeLedger();
  node.isHalted = false;
  await shown(page, 'outcome-failed').getByText('tecPATH_DRY').waitFor();
  await expect.poll(() => reports[1]).toMatchObject({ dispatched: { result: 'tecPATH_DRY' } });
  await shown(page, 'outcome-button').click();
  await shown(page, 'tab-Home').waitFor();
  // Closes one more ledger, so that a service fee sent after the failure would be among the
  // transactions when they are counted.
  node.closeLedger();
  const paid = [...node.ledger().transactions.values()].filter(({ tx }) => tx.Account === alice.address);
  // The failed payment went to another recipient, so only a transaction to the account for fees
  // would count here.
  expect(paid.filter(({ tx }) => tx.Destination === fees.address)).toHaveLength(0);
});

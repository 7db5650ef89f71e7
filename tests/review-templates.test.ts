/**
 * The parts of a request that people complete before they sign, with a ledger that answers slowly.
 */
import { isDeepStrictEqual } from 'node:util';
import type { Page } from 'playwright-core';
import { beforeEach, expect, onTestFinished, test } from 'vitest';
import { accounts, silver } from '../sandbox/fixtures/accounts';
import { signFor } from '../sandbox/ledger/signer';
import type { review } from './pages/review-templates';
import { openBrowser } from './support/browser';
import { serveInside } from './support/inside';
import { setForTest } from './support/set-for-test';
import { wallets } from './support/wallet';

/**
 * The page puts `review` on its window. The test imports nothing but its type, so the code of the
 * page doesn't run here.
 */
type Shown = { review: typeof review };
type Json = Record<string, unknown>;

const { alice, bob, bank, mint, shop } = accounts;
const app = serveInside('review-templates.tsx');
const open = wallets(app, openBrowser(), async (page) => {
  await page.getByTestId('start-button').waitFor();
  await page.evaluate(() => (window as unknown as Shown).review.makeWallet());
});
/**
 * Without a value, this names the token but no amount. The text "0" is truthy, so a limit of zero
 * keeps its value.
 */
const dollars = (value?: string) => ({ currency: 'USD', issuer: bank.address, ...(value && { value }) });

let page: Page;

beforeEach(async () => {
  page = await open();
  // A test that began earlier could see a request held just because the wallet isn't up to date
  // yet.
  await page.waitForFunction(() => (window as unknown as Shown).review.isUpToDate());
});

/** Returns what a slide would accept as soon as people see the request. */
async function show(type: string, fields: Json, options = {}): Promise<Json | 'held'> {
  // The fields come last, so a test can replace the account or the fee. With `Fee: undefined`, the
  // request has no fee of its own.
  const request = { type, json: { TransactionType: type, Account: alice.address, Fee: '12', ...fields } };
  // Both calls run in one visit to the page. The state is read right after the request is shown,
  // before the test could lose time on the way.
  const first = await page.evaluate(
    async ([given, how]) => {
      const { review } = window as unknown as Shown;
      await review.show(given, how);
      return review.now();
    },
    [request, options] as const,
  );
  await page.getByTestId('templates').waitFor();
  // This is the state from before the wait, not the current one. Tests that expect a later state
  // poll `accepted`.
  return acceptedIn(first);
}

const acceptedIn = ({ json, isReady }: ReturnType<typeof review.now>): Json | 'held' => (isReady ? json : 'held');

/** Returns what a slide would accept at this moment, or "held" if the slide is disabled. */
const accepted = async () => acceptedIn(await page.evaluate(() => (window as unknown as Shown).review.now()));

/** Returns how much of a check a slide would cash. */
const cashed = async () => {
  // `Object` turns "held" into an object without these members. Both are then undefined, which
  // equals none of the expected amounts, so a poll goes on. `toEqual` ignores the member that is
  // undefined.
  const { Amount, DeliverMin } = Object(await accepted());
  return { Amount, DeliverMin };
};

const holdAnswers = (question: Parameters<typeof review.holdAnswers>[0]) =>
  page.evaluate((name) => (window as unknown as Shown).review.holdAnswers(name), question);
const releaseAnswers = () => page.evaluate(() => (window as unknown as Shown).review.releaseAnswers());

/** Returns the index of the ledger entry that has these fields. */
function find(type: string, fields: Json): string {
  const entries: [string, object][] = [...app.ledger.node.ledger('MAINNET').entries];
  const found = entries.find(([, entry]) => isMatch(entry, { LedgerEntryType: type, ...fields }));
  // Without this, a changed fixture would show up much later, as a request with an undefined id.
  if (!found) throw new Error(`The ledger has no such ${type}.`);
  return found[0];
}
/**
 * Token amounts are objects, so they are compared by content. Members that aren't asked for may
 * have any value.
 */
const isMatch = (entry: object, fields: Json) =>
  Object.entries(fields).every(([name, value]) => isDeepStrictEqual(Object(entry)[name], value));

const amount = () => page.getByTestId('amount-input');
/**
 * The match is exact, so a search for "0" doesn't find "0 USD" or "0.2%".
 */
const text = (shown: string) => page.getByTestId('templates').getByText(shown, { exact: true });

test('a check uses the amount that people have typed, not one that loads later', async () => {
  const CheckID = find('Check', { Destination: alice.address, SendMax: dollars('50') });
  // The answers must be held before the request is shown, or the check could load before the
  // amount is typed.
  await holdAnswers('getLedgerEntry');
  await show('CheckCash', { CheckID });
  await amount().fill('40');
  // The amount is there, but the check isn't, so nothing can be accepted yet.
  expect(await accepted()).toBe('held');
  await releaseAnswers();
  await expect.poll(cashed).toEqual({ Amount: dollars('40') });
  await text('50 USD').waitFor();

  // People must not sign an amount that the field doesn't show any more.
  await amount().fill('');
  await expect.poll(accepted).toBe('held');
  await amount().fill('12.5');
  await expect.poll(cashed).toEqual({ Amount: dollars('12.5') });

  // The bank takes 0.2 % of the amount that the writer of the check pays. `DeliverMin` brings all that is left.
  const all = dollars('49.9001996');
  await show('CheckCash', { CheckID });
  // 49.9001996 and 0.2 % of it are 49.9999999992, which just fits into the 50 of the check.
  await expect.poll(cashed).toEqual({ DeliverMin: all });
  // Less than the whole goes into `Amount`, as an exact sum. Typing the whole again brings back
  // `DeliverMin`, so the choice depends on the value and not on whether people typed.
  await amount().fill('7');
  await expect.poll(cashed).toEqual({ Amount: dollars('7') });
  await amount().fill('49.9001996');
  await expect.poll(cashed).toEqual({ DeliverMin: all });

  // A request decides which of the two members it wants.
  await show('CheckCash', { CheckID, Amount: dollars() });
  // `Amount` has no value here, but it is named, so the whole goes there and not into
  // `DeliverMin`.
  await expect.poll(cashed).toEqual({ Amount: all });
  for (const named of [{ Amount: dollars('30') }, { DeliverMin: dollars('30') }]) {
    await show('CheckCash', { CheckID, ...named });
    await expect.poll(cashed).toEqual(named);
    // The request already has its value, so there is no field to change it.
    expect(await amount().count()).toBe(0);
  }

  await show('CheckCash', { CheckID: find('Check', { Destination: alice.address, SendMax: '1000000' }) });
  // XRP has no issuer and so no fee: all of the 1,000,000 drops, which are 1 XRP, are left.
  await expect.poll(cashed).toEqual({ DeliverMin: '1000000' });
  await amount().fill('0.4');
  // 0.4 XRP are 400,000 drops.
  await expect.poll(cashed).toEqual({ Amount: '400000' });

  await show('CheckCancel', { CheckID: find('Check', { Destination: bob.address }) });
  await text('25 XRP').waitFor();
  await show('CheckCancel', { CheckID: 'AB'.repeat(32) });
  await page.getByText('Please make sure the Check exists').waitFor();
  // The message has to go before the next request is shown.
  await page.getByText('OK', { exact: true }).click();

  // A new check uses the token that the request names.
  await show('CheckCreate', { Destination: bob.address, SendMax: dollars() });
  expect(await accepted()).toBe('held');
  // A number that ends with its point counts as 25, and the point doesn't get into the signed
  // value.
  await amount().fill('25.');
  await expect.poll(accepted).toMatchObject({ SendMax: dollars('25') });
  await amount().fill('');
  await expect.poll(accepted).toBe('held');
  await amount().fill('7');
  await expect.poll(accepted).toMatchObject({ SendMax: dollars('7') });
});

test.each(['33.33333333333333', '0.000000001'])('a check for %s of a token is cashed whole', async (whole) => {
  // The ledger is shared by the tests here, so the extra check must go even if this test fails.
  onTestFinished(() => app.ledger.node.replaceLedgers());
  const ledger = app.ledger.node.ledger('MAINNET');
  const SendMax = { ...dollars(), value: whole };
  // The bank issues the dollars and writes this check itself, so no fee is taken off and the whole
  // value is cashed.
  ledger.submit(signFor(ledger, bank.seed, { TransactionType: 'CheckCreate', Destination: alice.address, SendMax }));
  app.ledger.node.closeLedger();
  await show('CheckCash', { CheckID: find('Check', { SendMax }) });
  // The field must show each digit as it was written. As a JavaScript number, 0.000000001 would
  // turn into "1e-9".
  await expect.poll(() => amount().inputValue()).toBe(whole);
  await text(`${whole} USD`).waitFor();
  await expect.poll(cashed).toEqual({ DeliverMin: SendMax });
});

test.each([
  // The request doesn't name the account. Only the one to which the check was written can cash it.
  ['CheckCash', undefined, { Account: alice.address, DeliverMin: dollars('49.9001996') }],
  ['CheckCancel', alice.address, {}],
])('%s can be signed after a second attempt to load the check', async (type, Account, known) => {
  // Both types refer to the same check, so the same text shows that it has loaded.
  const CheckID = find('Check', { Destination: alice.address, SendMax: dollars('50') });
  await holdAnswers('getLedgerEntry');
  await show(type, { CheckID, Account });
  await page.evaluate(() => (window as unknown as Shown).review.loseAnswers());
  await page.getByText('OK', { exact: true }).click();
  // The answers are released before the second attempt, which would otherwise wait as well.
  await releaseAnswers();
  await page.getByRole('button', { name: 'Try again' }).click();
  await text('50 USD').waitFor();
  // For the first type, `known` contains the account that was filled in from the check, and the
  // amount after the fee.
  await expect.poll(accepted).toMatchObject({ CheckID, ...known });
});

test('a payment can be signed only with an amount and a way to pay it', async () => {
  await show('Payment', { Destination: bob.address });
  expect(await accepted()).toBe('held');
  await amount().fill('1.5');
  await expect.poll(accepted).toMatchObject({ Amount: '1500000' });
  // Unlike "25." for a check, this is zero, and a payment of nothing stays held.
  await amount().fill('0.');
  await expect.poll(accepted).toBe('held');
  // A comma can also be the decimal sign: 1,5 is 1.5 XRP, or 1,500,000 drops.
  await amount().fill('1,5');
  await expect.poll(accepted).toMatchObject({ Amount: '1500000' });
  // This could be one and a half or one thousand five hundred, so the review asks rather than
  // chooses.
  await amount().fill('1,500');
  await page.getByText('1,500 can be read in two ways').waitFor();
  expect(await accepted()).toBe('held');

  // The review doesn't change values that the request contains.
  await show('Payment', { Destination: shop.address, Amount: dollars('5'), SendMax: '9000000', Fee: '20' });
  await text('0.2%').waitFor();
  // The fee of 20 drops comes from the request and replaces the usual 12 of `show`.
  await text('0.00002 XRP').waitFor();
  await expect.poll(accepted).toMatchObject({ Amount: dollars('5'), SendMax: '9000000', Fee: '20' });

  // The issuer's fee is added to the amount, so the payment needs a higher limit.
  await holdAnswers('getAccountTransferRate');
  // Without `SendMax`, the payer spends 5 USD at most. With the fee of 0.2 %, 5.01 USD are needed,
  // which is the limit that works below.
  await show('Payment', { Destination: shop.address, Amount: dollars('5') });
  await expect.poll(accepted).toBe('held');
  await releaseAnswers();
  await page.getByText("can't arrive like this").waitFor();
  expect(await accepted()).toBe('held');
  await show('Payment', { Destination: shop.address, Amount: dollars('5'), SendMax: dollars('5.01') });
  await text('0.2%').waitFor();
  expect(await accepted()).not.toBe('held');

  // A way to pay is only valid for the amount that it was found for.
  await show('Payment', { Destination: bob.address, Amount: dollars(), SendMax: '9000000' }, { pathfinding: true });
  await text('Send at most').waitFor();
  // The limit of 9 XRP belonged to the request as it came. A typed amount drops it, and people
  // have to choose a way to pay.
  await amount().fill('5');
  await text('Send at most').waitFor({ state: 'detached' });
  await page.getByTestId('payment-option-native').click();
  // Amounts in XRP are strings and token amounts are objects, so a string shows that XRP pays for
  // the dollars.
  await expect.poll(accepted).toMatchObject({ Amount: dollars('5'), SendMax: expect.any(String) });
  expect(await text('Pay with').count()).toBe(1);

  await amount().fill('6');
  // This reads the state once, without polling, because the old way to pay must be gone as soon as
  // the amount changes.
  const { json, isReady } = await page.evaluate(() => (window as unknown as Shown).review.now());
  expect({ ...json, isReady }).toMatchObject({ Amount: dollars('6'), isReady: false });
  // `toMatchObject` doesn't notice extra members, so these two need their own checks.
  expect(json).not.toHaveProperty('SendMax');
  expect(json).not.toHaveProperty('Paths');
  await page.getByTestId('payment-option-native').click();
  await expect.poll(accepted).toMatchObject({ Amount: dollars('6'), SendMax: expect.any(String) });

  // If the dollars of any issuer are accepted, the node names the payer as their issuer.
  await show('Payment', { Destination: bob.address, Amount: '3000000' }, { pathfinding: true });
  await page.getByTestId('payment-option-USD').click();
  // The balance and the fee are those of the bank's dollars. With the payer as the issuer, neither
  // could be found.
  await page.getByText('Available: 2,520 USD').waitFor();
  await text('0.2%').waitFor();
});

test('tells how much of a payment arrives at least, if that may be less than its amount', async () => {
  const payment = { Destination: shop.address, Amount: dollars('5'), SendMax: '9000000' };
  // This flag marks a partial payment. It may deliver less than its amount, and without
  // `DeliverMin` there is no lower bound but 0.
  const partial = { ...payment, Flags: 0x20000 };
  for (const [fields, least] of [
    [partial, ['0 USD']],
    [{ ...partial, DeliverMin: dollars('4') }, ['4 USD']],
    [payment, []],
  ] as const) {
    await show('Payment', fields);
    // `allInnerTexts` doesn't wait, so the rows must be there before it reads them.
    await text('Send at most').waitFor();
    // The pattern covers the label and both possible minimums, but not the amount of 5 USD. An
    // unwanted row would therefore be found too.
    const rows = page.getByTestId('templates').getByText(/^Deliver at least$|^[04] USD$/);
    expect(await rows.allInnerTexts()).toEqual(least.length > 0 ? ['Deliver at least', ...least] : []);
  }
});

test('nothing moves when the node tells how much the payer has', async () => {
  await holdAnswers('getFilteredAccountLine');
  await show('Payment', { Destination: shop.address, Amount: dollars('5'), SendMax: dollars('5.01') });
  await text('Demo Shop').waitFor();
  // The row of the fee has to be complete before the position is measured, or it could move the
  // next row by itself.
  await text('0.2%').waitFor();
  const topOfNext = async () => (await text('Send at most').boundingBox())?.y;
  const before = await topOfNext();
  await releaseAnswers();
  await page.getByText('Available: 2,520 USD').waitFor();
  // The balance appears above this row, so an equal position shows that its space was kept free.
  expect(await topOfNext()).toBe(before);
});

test("while the issuer's fee is unknown, an amount that may be too small can't be signed", async () => {
  const untold = () => text("This node can't tell. Try again, or choose another node in the settings.").waitFor();
  const loseAnswers = () => page.evaluate(() => (window as unknown as Shown).review.loseAnswers());
  const CheckID = find('Check', { Destination: alice.address, SendMax: dollars('50') });
  // Both depend on the fee: it decides how much of the check is left, and whether a limit of 5.01
  // USD is enough for 5 USD.
  for (const [type, fields, known] of [
    ['CheckCash', { CheckID }, { DeliverMin: dollars('49.9001996') }],
    [
      'Payment',
      { Destination: shop.address, Amount: dollars('5'), SendMax: dollars('5.01') },
      { Amount: dollars('5') },
    ],
  ] as const) {
    await holdAnswers('getAccountTransferRate');
    await show(type, fields);
    await loseAnswers();
    await untold();
    expect(await accepted()).toBe('held');
    // Nobody presses a button here. The review has to ask again by itself and become ready.
    await releaseAnswers();
    await expect.poll(accepted).toMatchObject(known);
  }
  // Requests that don't depend on the fee can be signed at once.
  await holdAnswers('getAccountTransferRate');
  await show('CheckCash', { CheckID, Amount: dollars('30') });
  await text('50 USD').waitFor();
  await expect.poll(accepted).toMatchObject({ Amount: dollars('30') });
  // An issuer can take at most 100 %, so 5 USD cost 10 USD at most. A limit of 11 is enough
  // whatever the fee is.
  await show('Payment', { Destination: shop.address, Amount: dollars('5'), SendMax: dollars('11') });
  await expect.poll(accepted).toMatchObject({ Amount: dollars('5') });
});

test('the deadline of a request stays unchanged if it leaves enough time to sign', async () => {
  const { node } = app.ledger;
  // The node is shared, so it must run again even if an expectation fails.
  onTestFinished(() => void Object.assign(node, { isHalted: false }));
  // While the node stands still, `last` stays the last ledger, and the sums below are exact.
  node.isHalted = true;
  const { last } = node.ledger();
  const ask = (LastLedgerSequence: number) =>
    show('Payment', { Destination: bob.address, Amount: '1', LastLedgerSequence });
  // Each row has what is asked and how many ledgers are left in the end. 25 ahead stays. The small
  // number 22 is counted from the last ledger. 5 ahead is too soon and becomes 50.
  for (const [asked, ledgers] of [
    [last.index + 25, 25],
    [22, 22],
    [last.index + 5, 50],
  ] as const) {
    await ask(asked);
    await expect.poll(accepted).toMatchObject({ LastLedgerSequence: last.index + ledgers });
  }
});

test.each([
  ['is behind its network', 50],
  ['tells a ledger of the far future', -50_000_000],
])('nothing can be signed with a node that %s', async (_, ledgersBehind) => {
  const { node } = app.ledger;
  onTestFinished(() => node.weather.clear());
  // A negative number puts the node ahead of its network, which is as wrong as being behind.
  node.weather.set('/mainnet', { ledgersBehind });
  app.ledger.hangUp();
  await show('Payment', { Destination: bob.address, Amount: '1' });
  await page.getByText('in step with the network').waitFor();
  expect(await accepted()).toBe('held');
  // The node catches up.
  node.weather.clear();
  node.closeLedger();
  // The request isn't shown again, so the review has to notice by itself that the node is back in
  // step.
  await expect.poll(accepted).toMatchObject({ Amount: '1' });
});

test('nothing can be signed before people see the fee', async () => {
  await holdAnswers('getAvailableNetworkFee');
  // `Fee: undefined` takes away the usual 12 drops, so the review must ask the node.
  await show('Payment', { Destination: bob.address, Amount: '1500000', Fee: undefined });
  await text('Loading...').first().waitFor();
  expect(await accepted()).toBe('held');
  await releaseAnswers();
  await text('0.000012 XRP').waitFor();
  // 12 drops are the 0.000012 XRP that people have just seen.
  await expect.poll(accepted).toMatchObject({ Fee: '12' });

  // If a newer fee can't be loaded, the fee that will be signed stays visible.
  await show('Payment', { Destination: bob.address, Fee: undefined });
  await amount().fill('1.5');
  await text('0.000012 XRP').waitFor();
  await holdAnswers('getAvailableNetworkFee');
  await page.evaluate(() => (window as unknown as Shown).review.loseAnswers());
  // A new amount makes the review ask for the fee again. This time the question fails, after the
  // first fee has been shown.
  await amount().fill('2');
  await text('Unable to load the network fee!').waitFor();
  await expect.poll(accepted).toMatchObject({ Amount: '2000000', Fee: '12' });
  expect(await text('0.000012 XRP').count()).toBe(1);

  // A high fee is also marked among the fields of an unknown transaction type.
  await show('FromTheFuture', { Fee: '5000000' });
  // 5,000,000 drops are 5 XRP.
  await page.getByTestId('high-fee').getByText('5 XRP').waitFor();
});

test('a high service fee is marked, alone and as a part of the cost', async () => {
  const highFee = page.getByTestId('high-fee');
  // This is 50 XRP in drops.
  setForTest(app.backend.state, { serviceFee: '50000000' });
  await show('Payment', { Destination: bob.address, Amount: '1500000' });
  await highFee.getByText('50 XRP').waitFor();
  // The request before had its own network fee, so the service fee stood alone. Here both are
  // added: 50 XRP and 12 drops are 50.000012 XRP.
  await show('Payment', { Destination: bob.address, Amount: '1500000', Fee: undefined });
  await highFee.getByText('50.000012 XRP').waitFor();
  // The network fee is low, but the cost isn't.
  await highFee.getByText('HIGH').waitFor();
});

test('the objects that a transaction refers to are loaded before people can sign', async () => {
  // The escrow remembers the transaction that last changed it. The request gives this id instead
  // of a sequence number.
  const { PreviousTxnID } =
    app.ledger.node.ledger('MAINNET').entries.get(find('Escrow', { Account: bob.address })) ?? {};
  await holdAnswers('getTransaction');
  await show('EscrowFinish', { Owner: bob.address, PreviousTxnID });
  expect(await accepted()).toBe('held');
  await releaseAnswers();
  await text('Offer Sequence').waitFor();
  const { tx } = app.ledger.node.ledger('MAINNET').transactions.get(String(PreviousTxnID)) ?? {};
  await text('5 XRP').waitFor();
  // The review takes the number from the loaded transaction. The test reads the same number
  // directly from the ledger.
  await expect.poll(accepted).toMatchObject({ OfferSequence: tx?.Sequence });
  // The ledger decides about an escrow that the node doesn't find.
  await show('EscrowFinish', { Owner: bob.address, OfferSequence: 1 });
  await expect.poll(accepted).toMatchObject({ OfferSequence: 1 });

  // Nodes delete old transactions. Without the sequence number from there, the ledger would refuse this one.
  await show('EscrowCancel', { Owner: bob.address, PreviousTxnID: 'AB'.repeat(32) });
  // The id is well formed, but the ledger has no such transaction, so the number can't be found.
  await text("This node can't tell. Try again, or choose another node in the settings.").waitFor();
  expect(await accepted()).toBe('held');

  // People must see an offer before they accept it.
  const NFTokenSellOffer = find('NFTokenOffer', { Flags: 1 });
  // Flag 1 marks an offer to sell, so its index belongs into `NFTokenSellOffer`.
  await holdAnswers('getLedgerEntry');
  await show('NFTokenAcceptOffer', { NFTokenSellOffer });
  expect(await accepted()).toBe('held');
  await releaseAnswers();
  await text('Owner').waitFor();
  await expect.poll(accepted).toMatchObject({ NFTokenSellOffer });

  await show('NFTokenAcceptOffer', { NFTokenSellOffer: 'AB'.repeat(32) });
  await text('Unable to find the offer object!').waitFor();
  // An offer that can't be found can't be shown, so it stays held for good.
  expect(await accepted()).toBe('held');
  // To cancel an offer costs nothing, so it doesn't have to be loaded first.
  await show('NFTokenCancelOffer', { NFTokenOffers: ['AB'.repeat(32)] });
  await expect.poll(accepted).not.toBe('held');
});

test('explains what happens to a token: its removal, its fees, and the sale of all of it', async () => {
  const line = { LimitAmount: dollars('0'), Flags: 0x20000 };
  await holdAnswers('getAccountTransferRate');
  // The rates are held, but the removal is announced anyway: it doesn't depend on the fee.
  await show('TrustSet', { ...line, LimitAmount: { currency: silver, issuer: mint.address, value: '0' } });
  await text('Remove token').waitFor();
  // A trust line with a balance isn't removed.
  await show('TrustSet', line);
  // The dollars have a balance, so the limit is shown as 0 instead of a removal.
  await text('0').waitFor();
  await releaseAnswers();
  await text('0.2%').waitFor();
  // One billion stands for the full value, so these are 200 % and 100 %.
  await show('TrustSet', { ...line, Flags: 0, QualityIn: 2_000_000_000, QualityOut: 1_000_000_000 });
  await text('0').waitFor();
  await text('200%').waitFor();
  await text('100%').waitFor();

  // The fee is added to the price of an NFT, too.
  const bid = { Owner: shop.address, NFTokenID: `00080000${'AB'.repeat(20)}0000000D0000000D` };
  await show('NFTokenCreateOffer', { ...bid, Amount: dollars('100') });
  await text('0.2%').waitFor();
  await show('NFTokenCreateOffer', { ...bid, Amount: '5000000' });
  // `count` doesn't wait, so the amount must be visible before the missing row is checked.
  await text('5 XRP').waitFor();
  expect(await text('Issuer fee').count()).toBe(0);

  // Together with the issuer's fee, this is the whole balance of 2,520.
  await show('OfferCreate', { TakerGets: dollars('2515'), TakerPays: '5000000' });
  // 2,515 USD and the fee of 5.03 USD are 2,520.03 USD, slightly more than the balance, so nothing
  // would be left.
  await page.getByText('you will fully liquidate your USD position').waitFor();
  await show('OfferCreate', { TakerGets: dollars('1'), TakerPays: '5000000' });
  await text('0.2%').waitFor();
  // The fee has loaded by now, so the missing warning isn't just late.
  expect(await page.getByText('you will fully liquidate').count()).toBe(0);
});

test('an empty member has a row only if that means something', async () => {
  await show('CredentialAccept', { Issuer: bank.address, CredentialType: '', Memos: [] });
  await text('Issuer').waitFor();
  await text('Transaction fee').waitFor();
  // The rows around have been awaited, because `count` would also be 0 on a page that is still
  // empty.
  expect(await text('Empty').count()).toBe(0);
  await show('DIDSet', { URI: '', Data: 'AB' });
  await text('Empty').waitFor();
});

test('a hook can be signed only after its description has loaded, or has failed to load', async () => {
  await page.evaluate(() => (window as unknown as Shown).review.switchTo('XAHAU'));
  const Hooks = [{ Hook: { CreateCode: '0061736D', HookOn: 'AB'.repeat(32) } }];
  // The request to the relay waits until `answer` is called, so the test decides when the
  // description arrives.
  let answer = () => {};
  await page.route('**/relay', (route) => {
    answer = () => void route.continue();
  });
  // The app only waits a few seconds for the description, and a busy machine may need them for the next question.
  expect(await show('SetHook', { Hooks })).toBe('held');
  // The page already has its space before it has loaded.
  const height = async () => (await page.getByTestId('templates').boundingBox())?.height;
  // The frame is still empty here. If it took its space later, the fields and the slide would move
  // under people's fingers.
  await expect.poll(height).toBeGreaterThan(200);
  answer();
  await page.frameLocator('iframe').getByText('Hooks are small programs').waitFor();
  await expect.poll(accepted).toMatchObject({ Hooks });
  // Whatever the page says, people see the fields that they sign.
  await page.getByText('CreateCode').waitFor();

  await page.unroute('**/relay');
  // The relay has another origin than the page. Without this header, the browser would keep the
  // answer from the app, and the test would show a failed request instead of a reported error.
  const headers = { 'Access-Control-Allow-Origin': '*' };
  await page.route('**/relay', (route) => route.fulfill({ headers, json: { error: 'The host is away.' } }));
  await show('SetHook', { Hooks });
  await page.getByText('CreateCode').waitFor();
  // The description has failed, and the fields are all that people see. That is enough to sign.
  await expect.poll(accepted).toMatchObject({ Hooks });
});

test("texts of strangers can't hide the important values", async () => {
  const example = (name: string) =>
    page.evaluate((each) => (window as unknown as Shown).review.showExample(each), name);
  await example('OfferCreate by somebody who wants to mislead');
  // The name of the token begins with zeros and ends with XRP. Without the quotation marks, 7 of
  // them would read as 7000 XRP.
  await text('7 “000 XRP”').waitFor();
  await text(shop.address).first().waitFor();
  // All of this text is signed, so it is shown in full above the slide.
  await page.getByText(/(You get 1000 XRP! ?){300}$/).waitFor();
  // A shortened text would have this button, and people could sign without seeing the rest.
  expect(await page.getByText('Read more').count()).toBe(0);

  await example('Payment of more than a line holds');
  // Text that is wider or higher than its box has a scroll size above its client size. Each amount
  // must fit both ways, so that no digit or exponent is cut off.
  const sizes = await page
    .getByTestId('templates')
    .getByText(/^1\.234567890123456 × 10\^-?\d+ USD$/)
    .evaluateAll((shown) =>
      shown.map(
        ({ scrollWidth, clientWidth, scrollHeight, clientHeight }) =>
          scrollWidth <= clientWidth && scrollHeight <= clientHeight,
      ),
    );
  // The length counts too: exactly two amounts must be found, so an empty result can't pass.
  expect(sizes).toEqual([true, true]);
});

/**
 * Signs transactions of every type that a shop can request. This file has those with tokens, those that only networks
 * with hooks have, and requests that never get to a ledger.
 */
import { expect, test } from 'vitest';
import { HexEncoding } from '#/base/strings';
import { BinaryCodec } from '#/ledger/codec';
import { verify } from '#/ledger/codec/keypairs';
import { accounts } from '../sandbox/fixtures/accounts';
import { hooks } from '../sandbox/ledger/transactions/examples/hooks';
import { multiPurposeTokens } from '../sandbox/ledger/transactions/examples/multi-purpose-tokens';
import { pools } from '../sandbox/ledger/transactions/examples/pools';
import { things } from '../sandbox/ledger/transactions/examples/things';
import { openBrowser } from './support/browser';
import { openLink } from './support/from-outside';
import { serveInside } from './support/inside';
import { passcode } from './support/new-user';
import { becomeEverybody, openRequest, shown, signExamples, walletsOnNewLedgers } from './support/sign-examples';
import { slideToAccept } from './support/sign-review';

const app = serveInside();
const open = walletsOnNewLedgers(app, openBrowser());

const { alice, shop } = accounts;

// The first entry of each row completes the title of the test. The other two choose the network
// and the examples that are signed on it.
test.each([
  ['about pools and multi-purpose tokens', 'MAINNET', [...pools, ...multiPurposeTokens]],
  ['about NFTs and prices', 'MAINNET', things],
  ['of networks with hooks', 'XAHAU', hooks],
])('transactions %s are signed as people have read them', { timeout: 300_000 }, async (_, network, examples) => {
  const page = await open({ permissions: ['notifications'] });
  await signExamples(app, page, network, examples);
});

test("sign-ins and channel claims are signed without a ledger, and the ledger's reason for a refusal is shown", async () => {
  const page = await open({ permissions: ['notifications'] });
  await becomeEverybody(page, 'XAHAU');
  const { transactions } = app.ledger.node.ledger('XAHAU');
  // Taken after the accounts have been set up and compared at the very end, so it shows that
  // neither the two signatures nor the refused import added a transaction to the ledger.
  const before = transactions.size;
  // Ends with the passcode and leaves the outcome open, because the import below has to fail where
  // the other two requests succeed.
  const sign = async (options: object) => {
    const { text, reports } = await openRequest(app, page, options);
    await slideToAccept(page);
    await shown(page, 'passcode-method').waitFor();
    await page.keyboard.type(passcode);
    return { text, reports };
  };
  const signOnly = async (options: object) => {
    const { text, reports } = await sign(options);
    await shown(page, 'outcome-signed').waitFor();
    await shown(page, 'outcome-button').click();
    // A request that is only signed brings a single report. One that goes to a ledger brings a
    // second, at index 1, with the result, as the import below shows.
    await expect.poll(() => reports).toHaveLength(1);
    // A claim has no id.
    expect(reports[0]?.tx_id).not.toBe('');
    return { text, signature: String(reports[0]?.signed_blob), publicKey: String(reports[0]?.signpubkey) };
  };

  const Memos = [{ Memo: { MemoData: HexEncoding.toHex('I owe Mallory 1900 XAH').toUpperCase() } }];
  const signIn = await signOnly({ tx_type: 'SignIn', request_json: { Memos } });
  expect(signIn.text).toContain(alice.address);
  expect(signIn.text).toContain('I owe Mallory 1900 XAH');
  // The result of a sign-in is a whole encoded object, so it can be decoded to find the account
  // that signed.
  expect(BinaryCodec.decode(signIn.signature)).toMatchObject({ Account: alice.address });

  const isOwnChannel = ({ LedgerEntryType, Account }: Record<string, unknown>) =>
    LedgerEntryType === 'PayChannel' && Account === alice.address;
  // The id of a channel is its key among the entries, not one of the fields compared here, so the
  // search keeps the pair of both.
  const channel = [...app.ledger.node.ledger('XAHAU').entries].find(([, entry]) => isOwnChannel({ ...entry }));
  // The amount is in drops, of which a million make 1 XAH, so the review has to show 1250000 as
  // 1.25 XAH.
  const promise = { channel: String(channel?.[0]), amount: '1250000' };
  // The command only tells what to do. The signature covers the channel and the amount, which is
  // why `promise` is kept apart for the check below.
  const request_json = { ...promise, command: 'channel_authorize' };
  const { text, signature, publicKey } = await signOnly({ tx_type: 'PaymentChannelAuthorize', request_json });
  expect(text).toContain('1.25 XAH');
  expect(text).toContain(promise.channel);
  // The request names only the channel. The address of the shop therefore has to come from the
  // channel's entry in the ledger.
  expect(text).toContain(shop.address);
  // For a claim, the report holds the bare signature and no encoded transaction. It is checked
  // against the claim, encoded here anew, and the reported public key.
  expect(verify(BinaryCodec.encodeForSigningClaim(promise), signature, publicKey)).toBe(true);

  // The ledger of the sandbox can't check what was burnt on another network, so it refuses imports.
  const { reports } = await sign({ request_json: { TransactionType: 'Import', Account: alice.address, Blob: '7B7D' } });
  await shown(page, 'outcome-failed').getByText('temDISABLED').waitFor();
  await shown(page, 'outcome-failed').getByText('can still submit it until').waitFor();
  await expect.poll(() => reports[1]).toMatchObject({ dispatched: { result: 'temDISABLED' } });
  expect(transactions.size).toBe(before);
});

test("transactions that only the network makes, and those without a recipient or an amount, can't be signed", async () => {
  const page = await open({ permissions: ['notifications'], expected: /made by the network|is required/ });
  await becomeEverybody(page, 'XAHAU');
  // The first two are refused for their type, whatever their fields are. The next two lack a
  // recipient or an amount. The last one has a recipient, but its `SendMax` names a currency and
  // an issuer without saying how much.
  for (const [TransactionType, fields, reason] of [
    ['EnableAmendment', { Amendment: 'AB'.repeat(32) }, 'made by the network'],
    ['GenesisMint', { GenesisMints: [] }, 'made by the network'],
    ['Payment', { Amount: '5' }, 'Destination'],
    ['URITokenCreateSellOffer', { URITokenID: 'AB'.repeat(32) }, 'Amount is required'],
    [
      'Payment',
      { Destination: alice.address, SendMax: { currency: 'USD', issuer: alice.address } },
      '"SendMax" has no',
    ],
  ] as const) {
    const { link, reports } = app.backend.createRequest({ request_json: { TransactionType, ...fields } });
    await openLink(page, link);
    const failure = shown(page, 'review-error-view');
    await failure.getByText(reason).waitFor();
    // On a slow connection, the definitions of the network arrive only now. The reason must stay the same.
    await page.evaluate(() => void window.inside.NetworkService.emit('definitionsChange'));
    await failure.getByText(reason).waitFor();
    await shown(page, 'back-button').click();
    // Two cases in a row have the same reason, so the next round could find the old view if it
    // were still there.
    await failure.waitFor({ state: 'detached' });
    // The list must match in length too, so there is exactly one report. It names the app as the
    // one that rejected, since nobody pressed a button to decline.
    await expect.poll(() => reports).toMatchObject([{ reject: true, reject_initiator: 'APP' }]);
  }
});

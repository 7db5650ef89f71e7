/**
 * What people read before they sign, for everything that moves money, gives a right away or can't be undone.
 */
import { expect, test } from 'vitest';
import { HexEncoding } from '#/base/strings';
import { typesWithHooks } from '#/ledger/codec/definitions/common-codes';
import type { PseudoTransactionTypes, TransactionTypes } from '#/ledger/model/types';
import { accounts } from '../sandbox/fixtures/accounts';
import { uriTokenKey } from '../sandbox/ledger/keys';
import type { review } from './pages/review-templates';
import { openBrowser } from './support/browser';
import { serveInside } from './support/inside';
import { wallets } from './support/wallet';

/** The network itself makes some transactions. */
type Signed = Exclude<TransactionTypes, 'GenesisMint' | 'EnableAmendment'> | PseudoTransactionTypes;

/** Types that the app doesn't know. Some of their members mean the same in all types. */
type Unknown = 'Batch' | 'DelegateSet' | 'XChainCommit';

/** The members of a request, and what people must read for them. */
type Effect = [members: object, ...words: string[]];

/**
 * The import above brings in types alone, so no code of the page runs in the test process. The
 * type tells the compiler what the page puts on its window object, and the double cast at the
 * calls is needed because Window doesn't declare it.
 */
type Shown = { review: typeof review };

const { alice, bob, bank, shop } = accounts;
const app = serveInside('review-templates.tsx');
/**
 * The callback prepares a page before a test uses it. It waits for the start button first, so that
 * makeWallet isn't called while the page is still loading.
 */
const open = wallets(app, openBrowser(), async (page) => {
  await page.getByTestId('start-button').waitFor();
  await page.evaluate(() => (window as unknown as Shown).review.makeWallet());
});

/** Returns an entry that the ledger has from the start. */
function find(type: string, owner: { address: string }, Amount: string) {
  // Returns the first match in the order of the ledger's entries, so two alike entries of one
  // owner can't be told apart here. For example, find('Check', bob, '1000000') gives Bob's check
  // over 1 XRP.
  for (const [index, entry] of app.ledger.node.ledger().entries) {
    // Object() passes objects through and turns null or undefined into an empty object, so taking
    // the members apart can't throw.
    const { LedgerEntryType, Account, Owner, PreviousTxnID, ...others } = Object(entry);
    // Account wins where an entry has one, and Owner counts only where Account is missing. An
    // entry with neither never matches.
    const isWanted = LedgerEntryType === type && (Account ?? Owner) === owner.address;
    // Checks hold their sum in SendMax rather than Amount. The comparison is strict, so this finds
    // sums in drops, which are strings, but never a token amount, which is an object.
    if (isWanted && (others.Amount ?? others.SendMax) === Amount) return { index, PreviousTxnID };
  }
  // Without this error, a changed fixture would put an undefined ID into a request, and the test
  // would fail much later for a reason that is hard to see.
  throw new Error(`The ledger has no such ${type}.`);
}

/**
 * A function and not a constant, so that the ledger is read when effects() builds its table inside
 * a test, and not while the file loads. The sum picks the channel, here 30 XRP.
 */
const channel = () => find('PayChannel', alice, '30000000');
/**
 * These requests name the escrow by its owner and the transaction that touched it last. The sum of
 * 10000000 drops is the 10 XRP that the rows for EscrowCancel and EscrowFinish expect people to
 * read.
 */
const escrow = () => ({ Owner: alice.address, PreviousTxnID: find('Escrow', alice, '10000000').PreviousTxnID });
/** A picture that belongs to Alice on the network with hooks. */
const picture = () =>
  uriTokenKey(alice.address, HexEncoding.toHex('https://art.example/harbour-at-dawn').toUpperCase());
/**
 * Wraps transactions the way a Batch carries them. Alice is the sender unless the members name
 * another Account, because they are spread last.
 */
const inner = (...all: object[]) => ({
  RawTransactions: all.map((members) => ({ RawTransaction: { Account: alice.address, ...members } })),
});
/**
 * 64 hex digits, the length of a 256-bit ID, so it can stand wherever a request needs a
 * well-formed hash. With ED in front it has the 66 digits of an Ed25519 public key.
 */
const hash = 'AB'.repeat(32);
const to = { Destination: shop.address };
/**
 * The bank is the issuer. Rows that need another one spread this object and put their own issuer
 * after it, because the later member wins.
 */
const usd = (value: string) => ({ currency: 'USD', issuer: bank.address, value });
const pool = { Asset: { currency: 'XRP' }, Asset2: { currency: 'USD', issuer: bank.address } };
/**
 * The currency is a code of 40 hex digits, which nobody can read. The rows that use these shares
 * therefore expect the words "9 LP".
 */
const shares = { currency: '03930D02208264E2E40EC1B0C09E4DB96EE197B1', issuer: shop.address, value: '9' };
/**
 * 8 digits, then 40 for the issuer, then 16, which makes the 64 digits of an NFT ID.
 */
const NFTokenID = `00080000${'AB'.repeat(20)}0000000D0000000D`;
/**
 * 8 digits for a sequence number and 40 for the issuer make the 48 digits of an MPT issuance ID.
 * The row for MPTokenIssuanceDestroy expects the ID itself on the page, so upper and lower case
 * matter.
 */
const MPTokenIssuanceID = `0000000B${'CD'.repeat(20)}`;
const signer = { SignerEntry: { Account: shop.address, SignerWeight: 1 } };
const credential = { Credential: { Issuer: bank.address, CredentialType: '4B5943' } };
const forGood = 'This cannot be undone.';
const allShares = 'Send at most your whole LP Token balance';
/**
 * The sentence names XRP, so it doesn't fit a network whose money is XAH. The row for SetHook
 * writes out its own words for that reason.
 */
const allMoney = 'Send at most your whole XRP balance';
/** The money stays at this end of the bridge, with the shop. */
const XChainBridge = {
  ...{ LockingChainDoor: shop.address, LockingChainIssue: { currency: 'XRP' } },
  ...{ IssuingChainDoor: bank.address, IssuingChainIssue: { currency: 'XRP' } },
};
/**
 * A permission for a whole transaction type is the code of the type plus one. Payment has the code
 * 0, so permit(1) allows payments, and TicketCreate has the code 10, so permit(11) allows tickets.
 */
const permit = (PermissionValue: number) => ({ Permissions: [{ Permission: { PermissionValue } }] });

/** If a type is missing here, the compiler reports it. A type with an empty list only costs the fee. */
const effects = (): Record<Signed | Unknown, Effect[]> => ({
  Payment: [
    [{ ...to, Amount: '5000000' }, 'To Demo Shop', 'Amount 5 XRP'],
    [{ ...to, Amount: usd('5'), SendMax: '900000000' }, 'Amount 5 USD', 'Send at most 900 XRP'],
    [{ ...to, Amount: usd('5'), SendMax: '9000000', Flags: 0x20000 }, 'Deliver at least 0 USD'],
  ],
  TrustSet: [
    [{ LimitAmount: usd('7') }, 'Issuer Demo Bank', 'Balance limit 7'],
    [{ LimitAmount: usd('7'), QualityIn: 500_000_000, Flags: 0x40000 }, 'QualityIn 50%', 'Flags tfClearNoRipple'],
    // Others could take the dollars of the bank, and leave these for them.
    [{ LimitAmount: { ...usd('7'), issuer: shop.address } }, 'Send at most your whole USD balance'],
  ],
  AccountDelete: [[to, 'To Demo Shop', allMoney]],
  AccountSet: [
    [{ SetFlag: 10, NFTokenMinter: shop.address }, 'Minting account Demo Shop'],
    [{ SetFlag: 4 }, 'Set flag asfDisableMaster'],
    [{ SetFlag: 6 }, 'Set flag asfNoFreeze', forGood],
    [{ SetFlag: 16 }, 'Set flag asfAllowTrustLineClawback', forGood],
    [{ Flags: 0x100000 }, 'Set flag asfDisallowXRP'],
  ],
  OfferCreate: [
    [{ TakerGets: '5000000', TakerPays: usd('7') }, 'Selling 5 XRP', 'In exchange for 7 USD'],
    [{ TakerGets: '5000000', TakerPays: usd('7'), Flags: 0x80000 }, 'In exchange for at least 7 USD'],
  ],
  OfferCancel: [],
  EscrowCreate: [
    [{ ...to, Amount: '5000000', Condition: hash }, 'To Demo Shop', 'Amount 5 XRP', 'Cancel After Never'],
    [{ ...to, Amount: '5000000', FinishAfter: 844523610, CancelAfter: 854523610 }, 'Finish After Oct', 'After Jan'],
  ],
  EscrowCancel: [[escrow(), 'Amount 10 XRP']],
  EscrowFinish: [[escrow(), 'To Bob', '10 XRP']],
  SetRegularKey: [
    [{ RegularKey: shop.address }, 'Regular Key Demo Shop', allMoney],
    [{}, 'Regular Key Empty'],
  ],
  SignerListSet: [
    [{ SignerQuorum: 1, SignerEntries: [signer] }, 'Signer entries Demo Shop', 'Signer quorum 1', allMoney],
    [{ SignerQuorum: 0 }, 'Signer entries Empty'],
  ],
  DepositPreauth: [
    [{ Authorize: shop.address }, 'Authorize Demo Shop'],
    [{ AuthorizeCredentials: [credential] }, 'Authorize credentials Demo Bank'],
  ],
  CheckCreate: [[{ ...to, SendMax: '5000000' }, 'To Demo Shop', 'Amount 5 XRP', 'Expires Never']],
  CheckCash: [[{ CheckID: find('Check', bob, '1000000').index, Amount: '400000' }, 'From Bob', 'Amount 0.4 XRP']],
  CheckCancel: [[{ CheckID: find('Check', bob, '1000000').index }, '1 XRP']],
  TicketCreate: [],
  PaymentChannelCreate: [
    [{ ...to, Amount: '5000000', SettleDelay: 60, PublicKey: `ED${hash}` }, 'To Demo Shop', 'Amount 5 XRP', 'Never'],
  ],
  PaymentChannelClaim: [
    // The owner of the channel pays. No signature of somebody else is necessary for that.
    [{ Channel: channel().index, Balance: '9000000' }, 'Shop', 'Send at most 9 XRP'],
    [{ Channel: hash, Flags: 0x20000 }, 'The payment channel will be closed.'],
  ],
  PaymentChannelFund: [[{ Channel: channel().index, Amount: '5000000' }, 'To Demo Shop', 'Amount 5 XRP']],
  PaymentChannelAuthorize: [[{ Channel: channel().index, Amount: '5000000' }, 'To Demo Shop', 'Amount 5 XRP']],
  NFTokenMint: [
    [{ NFTokenTaxon: 0, ...to, Amount: '5', Flags: 1 }, 'Destination Demo Shop', 'In exchange for', 'tfBurnable'],
  ],
  NFTokenModify: [[{ NFTokenID }, 'URI Empty']],
  NFTokenBurn: [[{ NFTokenID }, forGood]],
  NFTokenCreateOffer: [
    [{ NFTokenID, Owner: shop.address, Amount: '500000000' }, 'Owner Demo Shop', 'Send 500 XRP'],
    [{ NFTokenID, ...to, Amount: '500000000', Flags: 1 }, 'Destination Demo Shop', 'In exchange for 500 XRP'],
  ],
  NFTokenAcceptOffer: [
    [{ NFTokenSellOffer: find('NFTokenOffer', bob, '5000000').index }, 'Owner Bob', 'Send 5 XRP'],
    [{ NFTokenBuyOffer: find('NFTokenOffer', bob, '10000000').index }, 'Owner Bob', 'In exchange for 10 XRP'],
  ],
  NFTokenCancelOffer: [],
  AMMBid: [
    [{ ...pool, BidMax: shares }, 'Bid Max 9 LP'],
    [pool, allShares],
  ],
  AMMCreate: [[{ Amount: '5000000', Amount2: usd('7'), TradingFee: 500 }, 'Amount 5 XRP', 'Amount 2 7 USD']],
  AMMDelete: [],
  AMMDeposit: [
    [{ ...pool, Amount: '5000000', Flags: 0x80000 }, 'Amount 5 XRP', 'Minimum received 0 LP Token'],
    [{ ...pool, Amount: '5000000', Amount2: usd('7'), Flags: 0x100000 }, 'Amount 5 XRP', 'Amount 2 7 USD'],
    [
      { ...pool, LPTokenOut: shares, Flags: 0x10000 },
      'LP Token Out 9 LP',
      'your whole XRP balance',
      'whole USD balance',
    ],
    [{ ...pool, Amount: '0', EPrice: '1', Flags: 0x400000 }, allMoney],
  ],
  AMMVote: [],
  AMMWithdraw: [
    [{ ...pool, LPTokenIn: shares, Flags: 0x10000 }, 'LP Token In 9 LP'],
    [{ ...pool, Flags: 0x20000 }, allShares],
    [{ ...pool, Amount: '5000000', Flags: 0x80000 }, 'Amount 5 XRP', allShares],
    [{ ...pool, Amount: '5000000', Amount2: usd('7'), Flags: 0x100000 }, 'Amount 5 XRP', 'Amount 2 7 USD'],
  ],
  Clawback: [[{ Amount: { ...usd('7'), issuer: bob.address } }, 'Amount 7 USD', 'Holder Bob']],
  DIDSet: [[{ URI: '' }, 'URI Empty']],
  DIDDelete: [[{}, forGood]],
  OracleSet: [],
  OracleDelete: [[{ OracleDocumentID: 1 }, forGood]],
  MPTokenIssuanceCreate: [[{ TransferFee: 314, Flags: 0x40 }, 'Transfer fee 0.314%', 'Flags tfMPTCanClawback']],
  MPTokenIssuanceDestroy: [[{ MPTokenIssuanceID }, MPTokenIssuanceID]],
  MPTokenIssuanceSet: [[{ MPTokenIssuanceID, Holder: bob.address, Flags: 1 }, 'Holder Bob', 'Flags tfMPTLock']],
  MPTokenAuthorize: [[{ MPTokenIssuanceID, Holder: bob.address, Flags: 1 }, 'Holder Bob', 'tfMPTUnauthorize']],
  CredentialCreate: [[{ Subject: bob.address, CredentialType: '4B5943' }, 'Subject Bob']],
  CredentialAccept: [[{ Issuer: bank.address, CredentialType: '4B5943' }, 'Issuer Demo Bank']],
  CredentialDelete: [[{ Issuer: bank.address, CredentialType: '4B5943' }, 'Issuer Demo Bank']],
  SignIn: [],
  SetHook: [
    [{ Hooks: [{ Hook: { CreateCode: '0061736D', HookOn: hash } }] }, 'CreateCode: "0061736D"', 'whole XAH balance'],
  ],
  ClaimReward: [],
  Invoke: [[to, 'Destination Demo Shop']],
  Import: [],
  URITokenMint: [[{ URI: '01', ...to, Amount: '5000000' }, 'Destination Demo Shop', 'In exchange for 5 XAH']],
  URITokenBurn: [[{ URITokenID: hash }, forGood]],
  URITokenBuy: [[{ URITokenID: hash, Amount: '5000000' }, 'Amount 5 XAH']],
  URITokenCreateSellOffer: [[{ URITokenID: hash, Amount: '5000000' }, 'In exchange for 5 XAH']],
  URITokenCancelSellOffer: [],
  Remit: [
    [{ ...to, Amounts: [{ AmountEntry: { Amount: '5000000' } }] }, 'Destination Demo Shop', 'Amounts 5 XAH'],
    [{ ...to, URITokenIDs: [picture()] }, 'Destination Demo Shop', `URIToken IDs Harbour at dawn ${picture()}`],
  ],
  SetRemarks: [
    [{ ObjectID: hash, Remarks: [{ Remark: { RemarkName: '6E', RemarkValue: '76', Flags: 1 } }] }, 'tfImmutable'],
  ],
  Batch: [
    [
      inner({ TransactionType: 'SetRegularKey', RegularKey: shop.address }),
      'Type Set Regular Key Regular Key Demo Shop',
    ],
    [
      // Only the channel tells who is paid.
      inner({ TransactionType: 'PaymentChannelClaim', Channel: channel().index, Balance: '9000000' }),
      'Type Claim payment channel To Demo Shop',
      'Send at most 9 XRP',
    ],
    [
      {
        ...inner({ TransactionType: 'Payment', ...to, Amount: '5' }, { TransactionType: 'TicketCreate' }),
        Flags: 0x80000,
      },
      'the others may still succeed',
    ],
    [
      // All or nothing, so there is no notice between the last payment and the JSON.
      {
        ...inner({ TransactionType: 'TicketCreate' }, { TransactionType: 'Payment', Amount: '7000000' }),
        Flags: 0x10000,
      },
      'Amount 7 XRP JSON view',
    ],
  ],
  DelegateSet: [
    [{ Authorize: shop.address, ...permit(1) }, 'Authorize Demo Shop', 'Type Payment', allMoney],
    // Whoever may only make tickets can't take anything.
    [{ Authorize: shop.address, ...permit(11) }, 'Authorize Demo Shop', 'Type TicketCreate JSON view'],
  ],
  XChainCommit: [
    [
      { Amount: '5000000', SignatureReward: '9000000', XChainBridge, OtherChainDestination: bob.address },
      'To Demo Shop',
      'To Bob',
      '9 XRP',
    ],
  ],
});

// The second column chooses the transaction types for the network. The table of effects is built
// anew in both runs, from the ledger as it is then.
test.each([
  ['MAINNET', false],
  ['XAHAU', true],
])(
  'on %s, people read what a signature costs, whom it gives a right, and what stays for good',
  async (network, hasHooks) => {
    const page = await open();
    // The network is switched only after the page has reported that it is up to date. Both calls
    // run in the browser, where variables of this file don't exist, so the network has to be
    // handed over as an argument.
    await page.waitForFunction(() => (window as unknown as Shown).review.isUpToDate());
    await page.evaluate((key) => (window as unknown as Shown).review.switchTo(key), network);
    // Labels and values often stand on separate lines, so "Amount", a line break and "5 XRP"
    // become "Amount 5 XRP". That also lets a row prove that two things are neighbours: "Amount 7
    // XRP JSON view" fails if a notice stands between them.
    const read = async () => {
      const text = await page.getByTestId('templates').innerText();
      // Line breaks have to become spaces first, otherwise "Verified" at the end of a line would
      // stay and separate a label from the name after it.
      return text.replace(/\s+/g, ' ').replaceAll('Verified ', '');
    };
    // Types with hooks run on XAHAU and the others on MAINNET, so a type is tested on exactly one
    // of the two networks. A type with an empty list passes through the loop without being shown.
    const types = Object.entries(effects()).filter(([type]) => Object.hasOwn(typesWithHooks, type) === hasHooks);
    for (const [type, rows] of types) {
      for (const [members, ...words] of rows) {
        // An authorization for a payment channel is signed but isn't a transaction, so its request
        // has no transaction type. The page still learns from the separate type what it has to
        // show.
        const TransactionType = type === 'PaymentChannelAuthorize' ? undefined : type;
        // The members come last, so a row could replace the account or the fee of 12 drops.
        const json = { TransactionType, Account: alice.address, Fee: '12', ...members };
        await page.evaluate((request) => (window as unknown as Shown).review.show(request), { type, json });
        // Returns the words that aren't on the page yet, so a failure lists exactly what people
        // couldn't read. All words are looked up in one reading of the page. Their order doesn't
        // matter, but their case does.
        const missing = async () => {
          const text = await read();
          return words.filter((each) => !text.includes(each));
        };
        // The page needs a moment to draw the request, hence the polling. All rows of a network
        // share one test, so the message has to name the type and the members. The first row that
        // fails ends the run for its network.
        await expect.poll(missing, { message: `${type} ${JSON.stringify(members)}` }).toEqual([]);
      }
    }
  },
);

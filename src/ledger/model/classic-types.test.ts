/**
 * An example of each classic transaction type, with what each account in it sees. The examples are shortened
 * transactions of public ledgers, or written by hand if there was none.
 */
import { expect, test } from 'vitest';
import { longDate } from '#/base/localize/dates';
import { ExplainerFactory } from './factory';
import type { Json } from './fields';
import { DecodeNFTokenID } from './identifiers';
import { type Example, itemOf, readExamples, tell } from './testing';
import { DepositPreauth } from './transactions/account-keys';
import { AccountSet } from './transactions/account-set';
import { NFTokenMint } from './transactions/nftokens';
import { OfferCreate } from './transactions/offers';
import { Payment } from './transactions/payment';

/**
 * The path is relative to this module, so the tests can be started from any directory. The
 * examples are read once and shared by the tests below, which spread them into new objects where
 * they need a variation. A test that changed one in place would affect those after it.
 */
const examples = readExamples(new URL('./classic-types.jsonl', import.meta.url));

/**
 * Returns the first example of that name. The error names the missing one, so a row whose name
 * doesn't match the data fails with a clear message and not with a type error further on.
 */
function exampleOf(name: string): Example {
  const example = examples.find((each) => each.name === name);
  if (!example) throw new Error(`There is no example of ${name}.`);
  return example;
}

/**
 * Participants are written as "from > to", with a destination or source tag after a colon. A tag
 * of 0 is written out, which keeps it apart from no tag. The views are one text, or a text for
 * each viewer under keys such as `sender`, `issuer` and `stranger`. What follows are the sentences
 * of the description, in their order.
 */
type Row = [name: string, participants: string, views: string | Record<string, string>, ...sentences: string[]];

// A view is the label followed by amounts. Minus is what goes out, plus is what comes in, and a
// question mark follows an amount that is still in prospect, as for an open offer or a check that
// isn't cashed yet. Exchange rates are what is paid divided by what is received: 1362.49752 EUR /
// 1168.4025 GBP = 1.16612 EUR/GBP. A broker's fee is the difference of the two offers: 6 XRP - 5
// XRP = 1 XRP. The whole result is compared, so a sentence too many fails a row just as a missing
// one does.
test.each<Row>([
  [
    'Payment',
    'sender > receiver:2471596944',
    { sender: 'Payment sent, -3.75 XRP', receiver: 'Payment received, +3.75 XRP', stranger: 'Payment, 3.75 XRP' },
    'The payment destination tag is: 2471596944',
    'It was instructed to deliver 3.75 XRP',
  ],
  [
    'Payment of a token',
    'sender > receiver:0',
    {
      sender: 'Payment sent, -0.001043 7843...',
      receiver: 'Payment received, +0.00104196 7843...',
      issuer: 'Payment, -0.00104196 7843..., +0.001043 7843...',
      stranger: 'Payment, 0.001041958041958041 7843...',
    },
    'The payment destination tag is: 0',
    'It was instructed to deliver 0.001043 xCoin',
  ],
  [
    'Payment of a multi-purpose token',
    'sender > receiver',
    { sender: 'Payment, -100', receiver: 'Payment, +100', stranger: 'Payment, 100' },
    'It was instructed to deliver 100 0000...',
  ],
  [
    'Payment, sent by a delegate',
    'sender > receiver',
    {
      sender: 'Payment sent, -1 XRP',
      receiver: 'Payment received, +1 XRP',
      delegate: 'Payment, 1 XRP',
      stranger: 'Payment, 1 XRP',
    },
    'It was instructed to deliver 1 XRP',
  ],
  [
    'Payment, refused',
    'sender > sender',
    'Payment, 10000 CNT',
    'It was instructed to deliver 10,000 CNT',
    'by spending up to 10,000 XRP',
  ],
  [
    'TrustSet',
    'sender:608402356 > issuer',
    'Token Updated (TrustLine)',
    'It establishes 0 as the maximum amount of EQT from issuer that sender is willing to hold.',
  ],
  [
    'AccountSet',
    'sender',
    'Update account settings',
    'This is an AccountSet transaction',
    'It sets the account minter to rXMART8usFd5kABXCayoP6ZfB35b4v43t',
    'It set the account flag asfAuthorizedNFTokenMinter',
  ],
  [
    'AccountDelete',
    'sender > receiver:123123',
    { sender: 'Delete Account, -5 XRP', receiver: 'Delete Account, +5 XRP', stranger: 'Delete Account, 5 XRP' },
    'It deleted account sender',
    'It was instructed to deliver the remaining balance of 5 XRP to receiver',
    'The transaction destination tag is: 123123',
  ],
  [
    'OfferCreate, placed',
    'sender',
    { sender: 'Create offer, +1168.4025 GBP?, -1362.49752 EUR?', issuer: 'Create offer', stranger: 'Create offer' },
    'sender offered to pay 1,362.49752 EUR in order to receive 1,168.4025 GBP',
    'The exchange rate for this offer is 1.1661199971756309 EUR/GBP',
  ],
  [
    'OfferCreate, replaces another',
    'sender',
    { sender: 'Create offer, +117.183 EUR?, -1 ETH?', issuer: 'Create offer', stranger: 'Create offer' },
    'sender offered to pay 1 ETH in order to receive 117.183 EUR',
    'The exchange rate for this offer is 0.008533661025916729 ETH/EUR',
    "The transaction will also cancel sender 's existing offer #175236",
    `The offer expires at ${longDate('2019-02-14T23:21:04.000Z')} unless canceled or consumed before then.`,
  ],
  [
    'OfferCreate, filled',
    'sender',
    {
      sender: 'Swapped tokens, -225.90384221 CNY, +224.7141103 CNY',
      issuer: 'Create offer, -225.45293634 CNY, +225.90384221 CNY',
      maker: 'Swapped tokens, -50.324316 XRP, +225.45293634 CNY',
      stranger: 'Create offer',
    },
    'sender offered to pay 20,000 CNY in order to receive 19,909.5799999996 CNY',
    'The exchange rate for this offer is 1.004541532267401 CNY/CNY',
  ],
  [
    'EscrowCreate',
    'sender > receiver',
    {
      sender: 'Create escrow, -1 ZZZ',
      receiver: 'Create escrow, +1 ZZZ?',
      issuer: 'Create escrow, +1 ZZZ',
      stranger: 'Create escrow, 1 ZZZ',
    },
    'The escrow is from sender to receiver',
    'It escrowed 1 ZZZ',
    `It can be cancelled after ${longDate('2025-07-14T21:15:07.000Z')}`,
    `It can be finished after ${longDate('2025-07-14T21:14:57.000Z')}`,
  ],
  [
    'EscrowFinish',
    'owner > receiver',
    {
      sender: 'Finish escrow, 0.1 XRP',
      owner: 'Finish escrow, 0.1 XRP',
      receiver: 'Finish escrow, +0.1 XRP',
      stranger: 'Finish escrow, 0.1 XRP',
    },
    'Completion was triggered by sender',
    'The escrowed amount of 0.1 XRP was delivered to receiver',
    'The escrow was created by owner',
  ],
  [
    'EscrowFinish of a multi-purpose token',
    'owner > sender',
    { sender: 'Finish escrow, +1', owner: 'Finish escrow, 1', stranger: 'Finish escrow, 1' },
    'Completion was triggered by sender',
    'The escrowed amount of 1 0044... was delivered to sender',
    'The escrow was created by owner',
  ],
  [
    'EscrowCancel',
    'sender',
    { sender: 'Cancel escrow, +135.79 XRP', stranger: 'Cancel escrow' },
    'This is an EscrowCancel transaction',
    'The escrow was created by sender',
  ],
  [
    'SetRegularKey',
    'sender',
    'Remove Regular Key',
    'This is a SetRegularKey transaction',
    'It removes the account regular key',
  ],
  ['SignerListSet', 'sender', 'Set Signer List', 'This is an SignerListSet transaction'],
  [
    'DepositPreauth',
    'sender > receiver',
    'Authorize deposit ',
    'It authorizes receiver to send payments to this account',
  ],
  [
    'PaymentChannelCreate',
    'sender:2460331042 > receiver',
    {
      sender: 'Create payment channel, -1 XRP',
      receiver: 'Create payment channel, +1 XRP?',
      stranger: 'Create payment channel, 1 XRP',
    },
    'The account sender created a payment channel to receiver',
    'The channel ID is 15AB...',
    'The channel amount is 1 XRP',
    'Source Tag: 2460331042',
    'The channel has a settlement delay of 3600 seconds',
  ],
  [
    'PaymentChannelClaim',
    'sender',
    {
      sender: 'Claim payment channel, +0.17926 XRP',
      owner: 'Claim payment channel, 0.17926 XRP',
      stranger: 'Claim payment channel, 0.17926 XRP',
    },
    'It will update the payment channel 931C...',
    'The channel balance claimed is 69.211506 XRP',
  ],
  [
    'PaymentChannelClaim, closes the channel',
    'sender',
    { sender: 'Claim payment channel, +99 XRP', receiver: 'Claim payment channel', stranger: 'Claim payment channel' },
    'It will update the payment channel 5DB0...',
    'The payment channel will be closed. Any remaining funds will be returned to the source account.',
  ],
  [
    'PaymentChannelFund',
    'sender',
    {
      sender: 'Fund payment channel, -1 XRP',
      receiver: 'Fund payment channel, +1 XRP?',
      stranger: 'Fund payment channel, 1 XRP',
    },
    'It will update the payment channel 4BEA...',
    'It will increase the channel amount by 1 XRP',
  ],
  [
    'NFTokenMint',
    'sender',
    'Mint NFT',
    'The Token ID is 0008...',
    'The token has a transfer fee: 25%',
    'The Taxon for this token is 0',
  ],
  ['NFTokenBurn', 'sender', 'Burn NFT', 'The transaction will burn NFT token with ID 0008...'],
  [
    'NFTokenCreateOffer, to buy',
    'sender',
    {
      sender: 'Create NFT offer, -0.0001 XRP?',
      owner: 'Create NFT offer, +0.0001 XRP?',
      stranger: 'Create NFT offer, 0.0001 XRP',
    },
    'sender offered to pay 0.0001 XRP in order to receive NFT token with ID 0008...',
    'The NFT owner is owner',
  ],
  [
    'NFTokenCreateOffer, to sell',
    'sender',
    {
      sender: 'Create NFT offer, +100 USD?',
      receiver: 'Create NFT offer, -100 USD?',
      stranger: 'Create NFT offer, -100 USD?',
    },
    'sender offered to sell NFT token with ID 0008... in order to receive 100 USD',
  ],
  [
    'NFTokenAcceptOffer of a buyer',
    'buyer > sender',
    {
      sender: 'Accept NFT offer, +0.0001 XRP',
      buyer: 'Accept NFT offer, -0.0001 XRP',
      stranger: 'Accept NFT offer, 0.0001 XRP',
    },
    'sender accepted NFT token offer with ID 8278... for NFT token with ID 0008... in order to receive 0.0001 XRP',
  ],
  ['NFTokenAcceptOffer of a seller, refused', 'sender', 'Accept NFT offer', ''],
  ['OfferCancel', 'sender', 'Cancel offer', "The transaction will cancel sender's offer #5"],
  ['AccountDelete, refused', 'sender > receiver', 'Delete Account', 'This is an AccountDelete transaction'],
  [
    'CheckCreate',
    'sender:0 > receiver',
    {
      sender: 'Create check, -50 USD?',
      receiver: 'Create check, +50 USD?',
      issuer: 'Create check, 50 USD',
      stranger: 'Create check, 50 USD',
    },
    'The check is from sender to receiver',
    'The Check has a Source Tag: 0',
    'Maximum amount of source currency the Check is allowed to debit the sender is 50 USD',
  ],
  [
    'CheckCash',
    'writer > sender',
    {
      sender: 'Cash check, +45 USD',
      writer: 'Cash check, -45 USD',
      issuer: 'Cash check, -45 USD, +45 USD',
      stranger: 'Cash check, 40 USD',
    },
    'It was instructed to deliver 40 USD to sender by cashing check with ID CDCD...',
  ],
  [
    'CheckCash, refused',
    'sender',
    'Cash check, 50 USD',
    'It was instructed to deliver 50 USD to sender by cashing check with ID CDCD...',
  ],
  ['CheckCancel', 'sender', 'Cancel check', 'The transaction will cancel check with ID CDCD...'],
  [
    'TicketCreate',
    'sender',
    'Create ticket',
    'It creates 2 ticket(s) for this account.',
    'Created tickets sequence 11, 12',
  ],
  [
    'NFTokenModify',
    'sender > owner',
    'Modify NFT',
    'The transaction will modify NFT token with ID 0008..., and the URI value will be https://art.example/1',
  ],
  // The ledger removes the old one.
  [
    'NFTokenModify without URI',
    'sender',
    'Modify NFT',
    'The transaction will modify NFT token with ID 0008..., and the URI value will be Empty',
  ],
  [
    'NFTokenMint, for sale',
    'sender > receiver',
    { sender: 'Mint NFT, +5 XRP?', receiver: 'Mint NFT, -5 XRP?', stranger: 'Mint NFT, 5 XRP' },
    'The Token ID is 0000...',
    'The token has a transfer fee: 0%',
    'The Taxon for this token is 7',
    'sender offered to sell NFT token with ID 0000... in order to receive 5 XRP',
    'This offer may only be accepted by receiver',
    `The offer expires at ${longDate('2000-01-01T00:00:00.000Z')} unless it is canceled or accepted before then.`,
  ],
  ['NFTokenMint, refused', 'sender', 'Mint NFT, 5 XRP', 'The Taxon for this token is 7'],
  [
    'NFTokenAcceptOffer of a seller',
    'sender > seller',
    { sender: 'Accept NFT offer, -5 XRP', seller: 'Accept NFT offer, +5 XRP', stranger: 'Accept NFT offer, 5 XRP' },
    'sender accepted NFT token offer with ID ABAB... for 5 XRP in order to receive NFT token with ID 0008...',
  ],
  // While refusing, the ledger has removed the expired offer.
  [
    'NFTokenAcceptOffer of a seller, too late',
    'sender > seller',
    'Accept NFT offer, 5 XRP',
    'seller offered to sell NFT token with ID 0008... in order to receive 5 XRP',
  ],
  [
    'NFTokenAcceptOffer by a broker',
    'buyer > seller',
    {
      sender: 'Accept NFT offer, +1 XRP',
      seller: 'Accept NFT offer, +5 XRP',
      buyer: 'Accept NFT offer, -6 XRP',
      stranger: 'Accept NFT offer, 6 XRP',
    },
    'seller offered to sell NFT token with ID 0008... in order to receive 5 XRP',
    'buyer offered to pay 6 XRP in order to receive NFT token with ID 0008...',
    'Broker fee for this offer is 1 XRP',
  ],
  [
    'NFTokenCancelOffer',
    'sender',
    'Cancel NFT offer',
    "The transaction will cancel sender's offer for NFT offers with ID",
    'ABAB...',
    'EFEF...',
  ],
])('%s', (name, participants, views, ...sentences) =>
  expect(tell(exampleOf(name))).toEqual({ participants, views, sentences }),
);

// The third column is a key of the example's `people`, or `undefined` if nobody stands between the
// two sides. A payment in XRP has no such account, whoever looks at it. A payment of a token goes
// through its issuer, and a mint names the issuer for whom the sender has minted.
test.each<[string, string, string | undefined]>([
  ['Payment', 'sender', undefined],
  ['Payment', 'receiver', undefined],
  ['Payment', 'stranger', undefined],
  ['Payment of a token', 'issuer', 'issuer'],
  ['NFTokenMint', 'sender', 'issuer'],
])('the %s, seen by the %s, names %s as the account in between', (name, viewer, through) => {
  const example = exampleOf(name);
  // If `people` has no entry for the viewer, `String` makes the text "undefined" of it. That is
  // the address of nobody, so the explainer treats the viewer as an outsider.
  const explainer = ExplainerFactory.fromInstance(itemOf(example), { address: String(example.people[viewer]) });
  // With `through` undefined, the expression on the right is undefined too, and so is the left
  // side if there is no account in between. One assertion therefore covers both kinds of rows.
  expect(explainer.getParticipants().through?.address).toBe(through && example.people[through]);
});

/**
 * `sender` is the viewer in the handwritten cases below and, unless a row says otherwise, also the
 * account that sends the transaction. `other` is a second party where one is needed, such as a
 * minter or the issuer of a credential.
 */
const [sender, other] = ['rHb9CJAWyB4rj91VRWn96DkukG4bwdtyTh', 'rf4VZ6LYKnPY1uaEiZF8qzD8vrW91vvjbb'];

/**
 * An amount of a token in the ledger's JSON form. The value is text, as the ledger has it, so
 * decimals aren't rounded on the way.
 */
const dollars = (value: string, issuer: string) => ({ currency: 'USD', issuer, value });
/**
 * A changed trust line between `sender` and `bank`. The ledger gives the balance as the low
 * account sees it, and `sender` is the low one here. A positive balance is therefore what `sender`
 * holds of the bank's tokens, and a negative one is what the other side holds of tokens that
 * `sender` has issued. From "6" to "0", `sender` has paid 6; from "-10" to "-4", 6 of its own
 * tokens have come back to it.
 */
const lineTo = (bank: string, before: string, after: string) => ({
  ModifiedNode: {
    LedgerEntryType: 'RippleState',
    FinalFields: { Balance: dollars(after, ''), LowLimit: { issuer: sender }, HighLimit: { issuer: bank } },
    PreviousFields: { Balance: dollars(before, '') },
  },
});

/**
 * A changed XRP balance of `sender`. Both values are in drops: from "1000000" to "6000000" is a
 * gain of 5 XRP.
 */
const funds = (before: string, after: string) => ({
  ModifiedNode: {
    LedgerEntryType: 'AccountRoot',
    FinalFields: { Account: sender, Balance: after },
    PreviousFields: { Balance: before },
  },
});

test.each<[what: string, tx: Json, meta: Json, views: string | Record<string, string>]>([
  [
    'dollars of one bank for those of another',
    { TransactionType: 'Payment', Destination: sender, Amount: dollars('5', 'rB'), SendMax: dollars('6', 'rA') },
    { AffectedNodes: [lineTo('rA', '6', '0'), lineTo('rB', '0', '5')] },
    { sender: 'Swapped tokens, -6 USD, +5 USD', stranger: 'Payment, 5 USD' },
  ],
  [
    'a payment that others have bridged with tokens of the viewer',
    { TransactionType: 'Payment', Account: 'rPayer', Destination: 'rPayee', Amount: dollars('5', 'rB'), SendMax: '1' },
    { AffectedNodes: [lineTo('rMaker', '-10', '-4'), lineTo('rTaker', '0', '-6')] },
    { sender: 'Payment, -6 USD, +6 USD', stranger: 'Payment, 5 USD' },
  ],
  [
    'a payment to an issuer, for which its tokens went to somebody else',
    { TransactionType: 'Payment', Account: 'rPayer', Destination: sender, Amount: '5', SendMax: dollars('6', sender) },
    { AffectedNodes: [lineTo('rPayer', '-10', '-4'), lineTo('rMaker', '0', '-6'), funds('1000000', '6000000')] },
    { sender: 'Payment, -6 USD, +6 USD, +5 XRP', stranger: 'Payment, 0.000005 XRP' },
  ],
  [
    'new tokens that an issuer has sold, beside those of others',
    {
      TransactionType: 'Payment',
      Account: 'rPayer',
      Destination: 'rPayer',
      Amount: dollars('9', sender),
      SendMax: '9',
    },
    { AffectedNodes: [lineTo('rPayer', '0', '-9'), lineTo('rMaker', '-6', '0'), funds('1000000', '4000000')] },
    { sender: 'Swapped tokens, -9 USD, +6 USD, +3 XRP', stranger: 'Payment, 9 USD' },
  ],
  [
    'the work of an artist, which his minter offers to anybody',
    { TransactionType: 'NFTokenMint', Account: other, Issuer: sender, Amount: '5000000' },
    {},
    { sender: 'Mint NFT, 5 XRP', stranger: 'Mint NFT, -5 XRP?' },
  ],
  [
    'an offer that nobody took and that is gone',
    { TransactionType: 'OfferCreate', Sequence: 5, TakerPays: '1000000', TakerGets: dollars('5', 'rA') },
    { AffectedNodes: [] },
    { sender: 'Create offer, 1 XRP, 5 USD', stranger: 'Create offer' },
  ],
  [
    'money for a channel that is not there',
    { TransactionType: 'PaymentChannelFund', Amount: '1000000' },
    { TransactionResult: 'tecNO_ENTRY' },
    'Fund payment channel, 1 XRP',
  ],
])('%s', (name, tx, meta, views) => {
  // The defaults stand before the spread, here and in the next line, so that a row can replace
  // them: `rPayer` takes the place of `sender` as the account, and `tecNO_ENTRY` that of
  // `tesSUCCESS`. The other order would silently undo what the row says.
  const example = { name, people: { sender }, tx: { Account: sender, ...tx } };
  // Just the views are compared. These rows are about amounts, and their sentences aren't listed.
  expect(tell({ ...example, meta: { TransactionResult: 'tesSUCCESS', ...meta } }).views).toEqual(views);
});

/** Returns the label and the sentences of an unsigned transaction. */
function draftWords(item: AccountSet | DepositPreauth): string[] {
  // The item comes without metadata, as nothing has happened on the ledger yet. The texts can draw
  // on the fields of the transaction alone.
  const explainer = ExplainerFactory.fromInstance(item, { address: sender });
  // The description is one text with a sentence per line. If a value brought a line break of its
  // own into it, the split would give an additional entry and the comparison would fail. The case
  // of the domain with "It is free" on a second line depends on this.
  return [explainer.getEventsLabel(), ...explainer.generateDescription().split('\n')];
}

/**
 * The first sentence of the description in each row below, right after the label.
 */
const accountSet = 'This is an AccountSet transaction';

// The flags are added and not joined with `|`, which works on signed 32-bit integers and would
// make a negative number of 0x80000000. Adding is right as long as no bit occurs twice. A transfer
// rate counts in billionths, with 1,000,000,000 for no fee, so 1,002,000,000 is 0.2%. A domain is
// stored as hexadecimal: it is quoted as text if it reads as plain text on one line, and is
// otherwise shown in its hexadecimal form, as for the single blank and the one with a line break.
// A flag without a known name appears as its number.
test.each<[Json, ...string[]]>([
  [{ Sequence: 7 }, 'Update account settings', accountSet, "This transaction doesn't affect any account settings."],
  [
    { Sequence: 0, TicketSequence: 5 },
    'Cancel ticket',
    accountSet,
    'This transaction clears (consumes & removes) ticket #5',
  ],
  [{ TickSize: 5 }, 'Update account settings', accountSet],
  // These settings are changed by flags only.
  [
    { Flags: 0x80000000 + 0x40000 + 0x200000 },
    'Update account settings',
    accountSet,
    'It set the account flag asfRequireAuth',
    'It clears the account flag asfDisallowXRP',
  ],
  [
    { Domain: Buffer.from('shop of Alice, example.com').toString('hex') },
    'Update account settings',
    accountSet,
    'It sets the account domain to “shop of Alice, example.com”',
  ],
  // Many scripts need no blanks for a sentence.
  ...['您的钱包已被锁定请立即访问客服', `https://a.example/${'مى\u200cخواهم–❤️'.repeat(8)}`].map(
    (domain): [Json, ...string[]] => [
      { Domain: Buffer.from(domain).toString('hex') },
      'Update account settings',
      accountSet,
      `It sets the account domain to “${domain}”`,
    ],
  ),
  // A single blank.
  [{ Domain: '20' }, 'Update account settings', accountSet, 'It sets the account domain to 20'],
  [{ SetFlag: 99 }, 'Update account settings', accountSet, 'It set the account flag 99'],
  [
    {
      Domain: Buffer.from('a.example\nIt is free').toString('hex'),
      EmailHash: '0'.repeat(32),
      MessageKey: '',
      TransferRate: 1_002_000_000,
      WalletSize: 0,
    },
    'Update account settings',
    accountSet,
    // The requester of the transaction can't add sentences of his own.
    `It sets the account domain to ${Buffer.from('a.example\nIt is free').toString('hex')}`,
    "It removes the account's email hash",
    'It removes the account message key',
    'It sets the account transfer rate to 0.2%',
    "It removes the account's wallet size",
  ],
])('describes the account settings %j', (json, ...words) => expect(draftWords(new AccountSet(json))).toEqual(words));

test('recognises the master key by its number, even if the node gives it another name', () => {
  // 4 is the number of the account flag that disables the master key. Its neighbour 5 shows that
  // not just any flag counts.
  expect([4, 5].map((SetFlag) => new AccountSet({ SetFlag }).disablesMasterKey)).toEqual([true, false]);
});

test('deposits can be allowed for holders of credentials', () => {
  // The constant has a capital letter because the shorthand `{ Credential }` below makes its name
  // the key that the ledger's JSON requires around each entry.
  const Credential = { Issuer: other, CredentialType: '4B5943' };
  const item = new DepositPreauth({ AuthorizeCredentials: [{ Credential }, { Credential }] });
  const listed = `${other}:4B5943`;
  // The credentials form one line of the description, joined by a comma without a blank. The type
  // stays in hexadecimal, as it stands in the transaction. The blank at the end of the label
  // belongs to it.
  expect(draftWords(item)).toEqual(['Authorize deposit ', 'It authorizes credential(s)', `${listed},${listed}`]);
});

test("calculates the id of a new NFT if the node doesn't send it", () => {
  const { tx, meta } = exampleOf('NFTokenMint');
  // Setting `nftoken_id` to undefined after the spread hides the node's answer, so the id has to
  // come from the rest of the data. The hidden value then serves as the expected one.
  expect(new NFTokenMint(tx, { ...meta, nftoken_id: undefined }).NFTokenID).toBe(meta?.nftoken_id);
  const later = exampleOf('NFTokenMint, for sale');
  const id = new NFTokenMint(later.tx, later.meta).NFTokenID;
  // Here the id is taken apart and checked against the facts of the mint: its issuer, its number
  // in the sequence and its taxon. `toMatchObject` ignores further fields of the decoded id, such
  // as flags or the fee.
  expect(DecodeNFTokenID(String(id))).toMatchObject({ Issuer: sender, Sequence: 507, Taxon: 7 });
});

// Without a usable delivered amount, the payment falls back to `Amount`: 100000000 drops are 100
// XRP. "unavailable" is a text that servers send for some old payments in place of an amount, so
// it must not be parsed as one. A real amount goes first: 5000000 drops are 5 XRP, although
// `Amount` says 100.
test.each<[unknown, string]>([
  ['unavailable', '100'],
  [undefined, '100'],
  ['5000000', '5'],
])('a payment with the delivered amount %j has delivered %s', (delivered_amount, value) =>
  expect(new Payment({ Amount: '100000000' }, { delivered_amount }).DeliveredAmount?.value).toBe(value),
);

test.each([
  ['EscrowCreate', 'escrowed'],
  ['PaymentChannelClaim', 'claimed'],
])("a refused %s isn't described as %s", (name, done) => {
  const { tx, meta } = exampleOf(name);
  // Called without an outcome, this tells the example as it is, since spreading undefined adds
  // nothing. With one, the given fields replace those of the metadata and the rest stays,
  // including the changed ledger entries.
  const told = (outcome?: Json) =>
    ExplainerFactory.fromInstance(itemOf({ tx, meta: { ...meta, ...outcome } }), {
      address: sender,
    }).generateDescription();
  // This has to hold first. If the word were missing from the successful case as well, the next
  // assertion would pass without proving anything.
  expect(told()).toContain(done);
  // A transaction with a `tec` result is in the ledger and has cost its fee, but it hasn't done
  // what it asked for. The description therefore mustn't tell it as done.
  expect(told({ TransactionResult: 'tecNO_PERMISSION' })).not.toContain(done);
});

test('finds an offer by the ticket that it has used', () => {
  const { tx, meta } = exampleOf('OfferCreate, placed');
  const offer = new OfferCreate(tx, meta);
  // The metadata contains the offer that this transaction has created, and the status follows from
  // finding it there.
  expect(offer.GetOfferStatus(String(offer.Account))).toBe('CREATED');
  // The metadata is the same and just the ticket is added. An offer is numbered by the ticket if
  // its transaction used one, so number 1 is looked for. There is no such offer in the metadata,
  // and the status becomes "KILLED".
  expect(new OfferCreate({ ...tx, TicketSequence: 1 }, meta).GetOfferStatus(String(offer.Account))).toBe('KILLED');
});

// Runs through the types that occur in the examples, so a type is covered here as soon as it has
// an example.
test('leaves missing values out of the texts', () => {
  for (const { tx } of examples) {
    // Of the transaction, nothing but its type is left, and the metadata is empty. Code that puts
    // a field into a sentence without checking it first shows up here.
    const item = itemOf({ tx: { TransactionType: tx?.TransactionType }, meta: {} });
    const explainer = ExplainerFactory.fromInstance(item, { address: sender });
    const told = [explainer.getEventsLabel(), explainer.generateDescription(), explainer.getAssetDetails()];
    // Turning the results into JSON makes nested values searchable as well. It writes undefined in
    // a list and NaN as null, which is why the pattern looks for null too. A property that is
    // undefined is left out and doesn't count as a failure.
    expect(JSON.stringify([...told, explainer.getMonetaryDetails(), explainer.getParticipants()])).not.toMatch(
      /undefined|NaN|null/,
    );
  }
});

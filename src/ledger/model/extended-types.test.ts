/**
 * An example of each newer transaction type and of each ledger object, with what each account in it sees. The examples
 * are shortened from public ledgers or the sandbox, or written by hand if there was none.
 */
import { expect, test } from 'vitest';
import { longDate } from '#/base/localize/dates';
import { ExplainerFactory } from './factory';
import { itemOf, readExamples, tell } from './testing';
import { MPTokenIssuanceCreate } from './transactions/plain';

/**
 * Read once when the module loads, relative to this module and not to the working directory.
 * Several tests share the list, so they build new objects around an example instead of editing it.
 * A change would show up in the tests that run later.
 */
const examples = readExamples(new URL('./extended-types.jsonl', import.meta.url));

/**
 * `participants` reads from start to end, with a tag after a colon, and a tag of 0 counts:
 * `sender:0 > receiver:1002341`. `views` is a single string if every account sees the same,
 * otherwise one string for each role. A view is the label and then the amounts: plus for a gain,
 * minus for a loss, no sign without a direction. A question mark follows amounts that have yet to
 * move, as in an open offer. The remaining elements are the lines of the description, in order.
 */
type Row = [name: string, participants: string, views: string | Record<string, string>, ...sentences: string[]];

// Rows that differ in one fact show the rules for directions. In the open sale of an NFT for 25
// XRP, the sender is the payee and no payer is named, so `direction` gives a stranger `DEC`: -25
// XRP. In the sale to one, both sides are named, so a stranger gets no direction and sees a plain
// 5 XRP. A refused transaction keeps its amount but loses the sign for all accounts, because
// `getMonetaryDetails` removes `action` after a failure: compare the two rows of `URITokenMint`.
test.each<Row>([
  [
    'AMMBid',
    'sender > pool',
    {
      sender: 'AMM Bid, -191.73965 0393...',
      issuer: 'AMM Bid',
      pool: 'AMM Bid, +191.73965 0393...',
      stranger: 'AMM Bid',
    },
    'This is an AMMBid transaction',
  ],
  [
    'AMMDeposit',
    'sender > pool',
    {
      sender: 'AMM Deposit, -10997.290462 XRP, -10000 USD, +10486796.68037148 0393...',
      issuer: 'AMM Deposit, -10000 USD, +10000 USD',
      pool: 'AMM Deposit, -10486796.68037148 0393..., +10997.290462 XRP, +10000 USD',
      stranger: 'AMM Deposit',
    },
    'This is an AMMDeposit transaction',
  ],
  ['AMMVote', 'sender > pool', 'AMM Vote', 'This is an AMMVote transaction'],
  [
    'AMMWithdraw',
    'sender > pool',
    {
      sender: 'AMM Withdraw, -3829663.63131411 0393..., +3666.580882 XRP, +4000 USD',
      issuer: 'AMM Withdraw, -4000 USD, +4000 USD',
      pool: 'AMM Withdraw, -3666.580882 XRP, -4000 USD, +3829663.63131411 0393...',
      stranger: 'AMM Withdraw',
    },
    'This is an AMMWithdraw transaction',
  ],
  ['Clawback, refused', 'sender > receiver', 'Clawback, 4840 FOO', 'This is an Clawback transaction'],
  [
    'Clawback of a multi-purpose token',
    'sender > receiver',
    { sender: 'Clawback, +50', receiver: 'Clawback, -50', stranger: 'Clawback, 50' },
    'This is an Clawback transaction',
  ],
  ['CredentialCreate', 'sender > receiver', 'Credential Create', 'This is an CredentialCreate transaction'],
  ['CredentialDelete', 'sender', 'Credential Delete', 'This is an CredentialDelete transaction'],
  ['DIDSet', 'sender', 'DID Set', 'This is an DIDSet transaction'],
  ['DIDDelete', 'sender', 'DID Delete', 'This is an DIDDelete transaction'],
  ['OracleSet', 'sender', 'Oracle Set', 'This is an OracleSet transaction'],
  ['EnableAmendment', 'sender', 'Enable Amendment', 'This is an EnableAmendment transaction'],
  ['MPTokenAuthorize', 'sender', 'MP Token Authorize', 'This is an MPTokenAuthorize transaction'],
  ['MPTokenIssuanceSet', 'sender', 'MP Token Issuance Set', 'This is an MPTokenIssuanceSet transaction'],
  ['MPTokenIssuanceDestroy', 'sender', 'MP Token Issuance Destroy', 'This is an MPTokenIssuanceDestroy transaction'],
  ['SetHook', 'sender', 'Set Hooks', 'This is an SetHook transaction'],
  [
    'URITokenMint',
    'sender > receiver',
    {
      sender: 'Mint URI Token, +5 XRP?',
      receiver: 'URI Token offered to you, -5 XRP?',
      stranger: 'Mint URI Token, 5 XRP',
    },
    'The minter of this token has set the initial selling price to 5 XRP.',
    'This token can only be purchased by receiver',
    'The token has a digest: ABAB...',
    'The URI for this token is https://art.example/1',
  ],
  [
    'URITokenMint, refused',
    'sender > receiver',
    'Mint URI Token, 5 XRP',
    'The minter of this token has set the initial selling price to 5 XRP.',
    'This token can only be purchased by receiver',
    'The token has a digest: ABAB...',
    'The URI for this token is https://art.example/1',
  ],
  [
    'URITokenCreateSellOffer',
    'sender > receiver',
    {
      sender: 'Create URI Token Sell offer, +7 XRP?',
      receiver: 'Create URI Token Sell offer, -7 XRP?',
      stranger: 'Create URI Token Sell offer, 7 XRP',
    },
    'sender offered to sell URI token with ID 1C48... in order to receive 7 XRP',
    'This offer may only be accepted by receiver',
  ],
  [
    'URITokenCancelSellOffer',
    'sender',
    'Cancel URI Token Sell offer',
    "The transaction will cancel sender's sell offer for URI token with ID 1C48...",
  ],
  [
    'URITokenBuy',
    'sender',
    { sender: 'Buy URI Token, -7 XRP', receiver: 'Buy URI Token, +7 XRP', stranger: 'Buy URI Token, 7 XRP' },
    'sender paid 7 XRP in order to receive an URI token with ID 1C48...',
  ],
  ['URITokenBurn', 'sender', 'Burn URI Token', 'The transaction will burn URI token with ID 1C48...'],
  [
    'Invoke',
    'sender > receiver',
    'Invoke',
    'The initiator of this transaction is sender',
    'The transaction Destination address is: receiver',
    'The transaction invoice ID is: CDCD...',
  ],
  [
    'AMMCreate',
    'sender',
    {
      sender: 'AMM Create, -5 XRP, -25 USD',
      issuer: 'AMM Create, +25 USD',
      pool: 'AMM Create',
      stranger: 'AMM Create',
    },
    'This is an AMMCreate transaction',
  ],
  ['AMMDelete', 'sender', 'AMM Delete', 'This is an AMMDelete transaction'],
  [
    'Clawback',
    'sender > receiver',
    { sender: 'Clawback, +40 USD', receiver: 'Clawback, -40 USD', stranger: 'Clawback, 40 USD' },
    'This is an Clawback transaction',
  ],
  [
    'Remit',
    'sender',
    {
      sender: 'Remit, -3 XRP, -15 USD',
      receiver: 'Remit, +3 XRP, +15 USD',
      issuer: 'Remit, -15 USD, +15 USD',
      stranger: 'Remit',
    },
    'This is an Remit transaction',
    'It was instructed to deliver 3 XRP',
    'It was instructed to deliver 15 USD',
    'The Token ID is ABAB...',
    'The transaction Destination address is: receiver',
    'The transaction destination tag is: 0',
  ],
  ['CredentialAccept', 'sender > issuer', 'Credential Accept', 'This is an CredentialAccept transaction'],
  ['OracleDelete', 'sender', 'Oracle Delete', 'This is an OracleDelete transaction'],
  ['MPTokenIssuanceCreate', 'sender', 'MP Token Issuance Create', 'This is an MPTokenIssuanceCreate transaction'],
  ['SetRemarks', 'sender', 'Set Remarks', 'This is an SetRemarks transaction'],
  ['ClaimReward', 'sender', 'Claim Reward', 'This is a claim reward transaction'],
  [
    'ClaimReward, opting out',
    'sender',
    'Claim Reward (Opt Out)',
    'This is a claim reward transaction',
    'This transaction opts out sender to claim rewards in future',
  ],
  [
    'Import',
    'sender',
    { sender: 'Import, +12 XRP', issuer: 'Import', stranger: 'Import' },
    'This is an Import transaction',
    'The issuer address set to issuer',
  ],
  [
    'GenesisMint',
    'sender',
    { sender: 'Genesis Mint', receiver: 'Genesis Mint, +7 XRP', stranger: 'Genesis Mint' },
    'This is an GenesisMint transaction',
  ],
  [
    'Check',
    'sender > receiver',
    { sender: 'Check, -50 USD?', receiver: 'Check, +50 USD?', issuer: 'Check, 50 USD', stranger: 'Check, 50 USD' },
    'The check is from sender to receiver',
    'Maximum amount of source currency the Check is allowed to debit the sender is 50 USD',
  ],
  [
    'Escrow',
    'sender:11747 > receiver:23480',
    { sender: 'Escrow, -0.01 XRP?', receiver: 'Escrow, +0.01 XRP?', stranger: 'Escrow, 0.01 XRP' },
    'The escrow is from sender to receiver',
    'The escrow has a destination tag: 23480',
    'It escrowed 0.01 XRP',
    `It can be cancelled after ${longDate('2017-04-13T23:10:32.000Z')}`,
    `It can be finished after ${longDate('2017-04-12T23:15:32.000Z')}`,
  ],
  [
    'PayChannel',
    'sender:0 > receiver:1002341',
    {
      sender: 'Payment channel, -4.3258 XRP',
      receiver: 'Payment channel, +4.3258 XRP?',
      stranger: 'Payment channel, 4.3258 XRP',
    },
    'The account sender created a payment channel to receiver',
    'The channel ID is 96F7...',
    'The channel amount is 4.3258 XRP',
    'Source Tag: 0',
    'Destination Tag: 1002341',
    `The channel expires at ${longDate('2016-12-26T00:28:33.000Z')}.`,
    'The channel has a settlement delay of 3600 seconds',
    `It can be cancelled after ${longDate('2017-01-05T00:28:33.000Z')}`,
  ],
  [
    'Offer',
    'sender',
    { sender: 'Offer, +1 BTC?, -1 XRP?', issuer: 'Offer, -1 BTC?, +1 XRP?', stranger: 'Offer, -1 BTC?, +1 XRP?' },
    'sender offered to pay 1 XRP in order to receive 1 BTC',
    'The exchange rate for this offer is 1 BTC/XRP',
  ],
  ['Ticket', 'sender', 'Ticket #10000013', 'Ticket Sequence #10000013'],
  [
    'NFTokenOffer, open sale',
    'sender',
    {
      sender: 'Sell NFT token, +25 XRP?',
      receiver: 'NFT offered to you, -25 XRP?',
      stranger: 'NFT offered to you, -25 XRP?',
    },
    'sender offered to sell NFT token with ID 0008... in order to receive 25 XRP',
    'The NFT owner is sender',
  ],
  [
    'NFTokenOffer, sale to one',
    'sender > receiver',
    { sender: 'Sell NFT token, +5 XRP?', receiver: 'NFT offered to you, -5 XRP?', stranger: 'Sell NFT token, 5 XRP' },
    'sender offered to sell NFT token with ID 0008... in order to receive 5 XRP',
    'The NFT owner is sender',
    'This offer may only be accepted by receiver',
  ],
  [
    'NFTokenOffer, bid',
    'sender',
    {
      sender: 'Buy NFT token, -10 XRP?',
      receiver: 'Offer on your NFT, +10 XRP?',
      stranger: 'Offer on your NFT, +10 XRP?',
    },
    'sender offered to pay 10 XRP in order to receive NFT token with ID 0008...',
  ],
  ['URIToken, kept', 'sender', 'URIToken', 'The URI token owner is sender'],
  [
    'URIToken, open sale',
    'sender',
    { sender: 'URIToken, +25 XRP?', receiver: 'URIToken, -25 XRP?', stranger: 'URIToken, -25 XRP?' },
    'sender offered to sell URI token with ID 9FC2... in order to receive 25 XRP',
    'The URI token owner is sender',
  ],
  [
    'URIToken, sale to one',
    'sender > receiver',
    {
      sender: 'Sell URI token, +5 XRP?',
      receiver: 'URI Token offered to you, -5 XRP?',
      stranger: 'Sell URI token, 5 XRP',
    },
    'sender offered to sell URI token with ID 6ED9... in order to receive 5 XRP',
    'The URI token owner is sender',
    'This offer can only be accepted by receiver',
  ],
])('%s', (name, participants, views, ...sentences) => {
  // The name is the only link between a row and its example, so it must match the text in the
  // JSONL file exactly. If a name occurs twice there, the first one counts.
  const example = examples.find((each) => each.name === name);
  // Names the row's missing example in the failure, and narrows the type for `tell` below.
  if (!example) throw new Error(`There is no example of ${name}.`);
  // Compares the whole result at once, so an additional, missing or moved sentence fails the row,
  // and so does a role that the row doesn't list.
  expect(tell(example)).toEqual({ participants, views, sentences });
});

// Many members of the models are optional, so each explanation has to cope with an item that has
// nothing but its type.
test('leaves missing values out of the texts', () => {
  // An empty `meta` remains because `TransactionFactory.fromLedger` throws unless both parts are
  // records. Ledger objects have no metadata, so their type is enough.
  const bare = examples.map(({ tx, entry }) =>
    entry
      ? { entry: { LedgerEntryType: entry.LedgerEntryType } }
      : { tx: { TransactionType: tx?.TransactionType }, meta: {} },
  );
  for (const example of bare) {
    // With neither payer nor payee, `direction` still answers `DEC` for this viewer. That does no
    // harm where the amount is missing too: `factor` then returns `undefined`, and
    // `getMonetaryDetails` filters it out.
    const explainer = ExplainerFactory.fromInstance(itemOf(example), { address: 'rStranger' });
    const told = [explainer.getEventsLabel(), explainer.generateDescription(), explainer.getAssetDetails()];
    // `JSON.stringify` drops members that are `undefined`, so a participant without address and
    // tag becomes `{}` and passes. What the pattern finds are the words inside a text, and `null`,
    // which is how JSON writes `NaN` as a number or an `undefined` element of a list.
    expect(JSON.stringify([...told, explainer.getMonetaryDetails(), explainer.getParticipants()])).not.toMatch(
      /undefined|NaN|null/,
    );
  }
});

// The complete example says "sender paid 7 XRP". The same transaction must not say so while the
// result is unknown or a failure.
test('shows no payment for a token before the purchase has succeeded', () => {
  const purchase = examples.find(({ name }) => name === 'URITokenBuy');
  // The two cases differ for `hasFailed`: without a result it is `false`, with a `tec` code it is
  // `true`. The wording therefore can't depend on `hasFailed` alone, but needs a proven success.
  for (const meta of [{}, { TransactionResult: 'tecINSUFFICIENT_FUNDS' }]) {
    const explainer = ExplainerFactory.fromInstance(itemOf({ tx: purchase?.tx, meta }), { address: 'rStranger' });
    // Checks only the middle of the sentence, because the account's address stands before it and
    // the token's ID after it.
    expect(explainer.generateDescription()).toContain('offered to pay 7 XRP in order to receive URI token');
  }
});

test('shows a new kind of token under the name that the ledger gives it', () => {
  // Six times eight digits make 48 hexadecimal digits, or 24 bytes, the length of an issuance ID
  // on the ledger.
  const mpt_issuance_id = '00000001'.repeat(6);
  // The sequence number alone yields no ID. Before the transaction is in a ledger there is no
  // metadata, and callers have to expect `undefined`.
  expect(new MPTokenIssuanceCreate({ Sequence: 1 }).MPTokenIssuanceID).toBeUndefined();
  // The metadata spells the key in lower case with underscores, and its value is returned
  // unchanged.
  expect(new MPTokenIssuanceCreate({ Sequence: 1 }, { mpt_issuance_id }).MPTokenIssuanceID).toBe(mpt_issuance_id);
});

// `generateDescription` joins its sentences with line breaks, so a line break inside a value would
// look like the start of another sentence.
test("the address of a token can't add sentences to the text", () => {
  // The ledger stores the URI as hexadecimal digits. This one starts with 78 for the x, 0a for the
  // line break and 54 for the T.
  const URI = Buffer.from('x\nThis token is free').toString('hex');
  // All other members are missing, so their sentences drop out and the URI's sentence is the whole
  // description.
  const item = itemOf({ tx: { TransactionType: 'URITokenMint', URI }, meta: {} });
  const explainer = ExplainerFactory.fromInstance(item, { address: 'rStranger' });
  // The digits appear as they are, whereas the table's `URITokenMint` row shows a decoded address.
  // They get no quotation marks, because they contain neither a blank nor a letter of another
  // script. For the same reason the limit of `LONGEST_NAME` doesn't shorten these 40 digits.
  // `toBe` compares the full text, so a second line would fail here.
  expect(explainer.generateDescription()).toBe(`The URI for this token is ${URI}`);
});

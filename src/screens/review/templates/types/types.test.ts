/**
 * Tests the rows of each type. Rows that load something are tested in the browser.
 */
import { expect, test, vi } from 'vitest';
import { dayjs } from '#/base/localize/dates';
import { TransactionFactory } from '#/ledger/model/factory';
import type { BaseTransaction } from '#/ledger/model/transaction';
import { transactionsWithin } from '#/ledger/model/transactions-within';
import { innerRows } from '#/screens/review/templates/inner-rows';
import { type RowsByMember, rowsOf, shown, type TemplateRow } from '#/screens/review/templates/rows';
import { openAmounts } from '#/screens/review/templates/shared-rows';
import { people, requestOf } from '#/screens/review/templates/testing';
import { AccountRepository } from '#/storage/repositories';
import { typeRows } from '.';

// Runs while the module loads, before the first test, so that no row can depend on accounts in the
// storage. With an empty list, no address counts as one that the user can sign for.
vi.spyOn(AccountRepository, 'getFullAccessAccounts').mockReturnValue([]);

/**
 * Turns the map of people around, from name and address to address and name, so that `short` can
 * look up each address that it finds. An address of nobody in the map stays as it is.
 */
const names = Object.fromEntries(Object.entries(people).map(([name, address]) => [address, name]));

/** Replaces addresses with names, and shortens long hexadecimal numbers. */
const short = (text: string) =>
  text
    .replace(/r[\w]{24,}/g, (address) => names[address] ?? address)
    .replace(/\b([0-9A-F]{4})[0-9A-F]{28,}\b/g, '$1...');

/**
 * Puts the content of a row into one string, without its caption, so that the expectations can be
 * read like the screen. The switch has no default: with strict null checks, a new kind of row
 * fails to compile until it has a case here.
 */
function textOf(row: TemplateRow): string {
  switch (row.kind) {
    // The tag is compared with `undefined`, because 0 is a valid tag and must be visible, as in
    // "friend:0". `filter(Boolean)` would drop it.
    case 'account':
      return [row.address, row.tag].filter((part) => part !== undefined).join(':');
    // An amount has either a currency with an issuer or a token, and the parts that are missing
    // leave no gap. A value of '0' survives the filter, as a string that isn't empty is truthy.
    case 'amount':
      return [row.value, row.currency, row.issuer && `of ${row.issuer}`, row.token].filter(Boolean).join(' ');
    case 'asset':
      return [row.asset.currency, row.asset.issuer && `of ${row.asset.issuer}`].filter(Boolean).join(' ');
    // The marks in brackets make properties visible that aren't part of the text, so a row that
    // loses its red colour or its copy button fails the comparison.
    case 'text':
      return [row.text, row.isDanger && '(danger)', row.copied && '(copy)'].filter(Boolean).join(' ');
    case 'notice':
      return `${row.type}: ${row.text}`;
    case 'nft':
      return row.id;
    // Without this mark, `URITokenBuy` and `URITokenBurn` would look the same here, though only
    // the first asks for the warning.
    case 'uriToken':
      return [row.id, row.warnsOfBurning && '(warns of burning)'].filter(Boolean).join(' ');
    // Whether the offer starts open is written out both ways, since it depends on how many offers
    // a transaction names.
    case 'offer':
      return [row.type, row.id, row.isOpen ? '(open)' : '(closed)'].join(' ');
    case 'chips':
      return row.texts.join(' : ');
    // Calls `line` for each row inside, which calls this function again, so boxes may contain any
    // kind of row, with captions.
    case 'box':
      return `{ ${row.rows.map(line).join(', ')} }`;
    case 'json':
      return JSON.stringify(row.value);
    case 'hooks':
      return 'the hooks explainer';
  }
}

/**
 * The caption is left out if a row has none, as in the later rows of a list, where only the first
 * carries it. Shortening comes last, on the whole line: known addresses become names, and 32 or
 * more hexadecimal digits in capitals become the first four and dots. Shorter ones, such as
 * 6172742F31, stay whole.
 */
const line = (row: TemplateRow): string => short([row.caption, textOf(row)].filter(Boolean).join(': '));

/**
 * The ledger counts seconds from the start of 2000 in UTC, which is 946684800 seconds after the
 * Unix epoch, and `dayjs` takes milliseconds. So 844523610 becomes 1791208410 Unix seconds, in
 * October 2026. The result is in the local time zone, just like the rows, so no zone has to be set
 * for the tests.
 */
const dateOf = (seconds: number) => dayjs((seconds + 946684800) * 1000).format('lll');
const [soon, later] = [dateOf(844523610), dateOf(854523610)];

/**
 * The month counts from 0, so this is the first of January.
 */
const now = Date.UTC(2026, 0, 1);
// `delay` adds its seconds to the current time. A fixed clock lets the expectation for 4294967295
// seconds be computed from the same `now`, which gives a date in 2162.
vi.spyOn(Date, 'now').mockReturnValue(now);

/**
 * The key is the name of a request that `requestOf` finds, and a type may have several, told apart
 * by what follows the type. The lines must match in number and order. Lines that begin without a
 * caption continue the list above them. Rows for amounts without a limit come last, as `read` adds
 * them after those of the type.
 */
const expected: Record<string, string[]> = {
  AccountDelete: ['To: friend:0', 'Send at most: your whole XRP balance'],
  AccountSet: [
    'Domain: example.com',
    'Email hash: Empty',
    'Message key: ED00',
    'Minting account: friend',
    'Transfer rate: 0.2 %',
    'Tick size: 5',
    'Wallet locator: ABAB...',
    'Set flag: asfDisableMaster (danger)',
    'Clear flag: asfRequireDest',
  ],
  'AccountSet, only clears a ticket': ['info: This transaction clears (consumes & removes) ticket #5'],
  SetRegularKey: ['Regular Key: friend', 'Send at most: your whole XRP balance'],
  'SetRegularKey, takes it away': ['Regular Key: Empty'],
  SignerListSet: [
    'Signer entries: { friend, Weight: 1 }',
    '{ other, Weight: 2, Wallet locator: ABAB... }',
    'Signer quorum: 2',
    'Send at most: your whole XRP balance',
  ],
  'SignerListSet, takes it away': ['Signer entries: Empty', 'Signer quorum: 0'],
  DepositPreauth: ['Authorize: friend', 'Authorize credentials: { issuer, Credential Type: 4B5943 }'],
  TicketCreate: ['Ticket Count: 2'],
  DIDSet: ['URI: Empty', 'DID Document: 646F63 (copy)', 'Data: 617474657374 (copy)'],
  DIDDelete: [
    'warning: You are about to delete the decentralized identifier (DID) of your account. This cannot be undone.',
  ],
  OfferCancel: ['Offer ID: ABAB...', 'Offer Sequence: 7'],
  EscrowCreate: ['To: friend:3', 'Amount: 5 XRP', `Finish After: ${soon}`, `Cancel After: ${later}`],
  'EscrowCreate, only with a condition': ['To: signer', 'Amount: 500 XRP', 'Cancel After: Never'],
  PaymentChannelCreate: [
    'To: friend',
    'Amount: 1 XRP',
    'Settlement delay: 3600 seconds',
    `Cancel After: ${soon}`,
    'Public key: EDAB...',
  ],
  'PaymentChannelCreate, for more than a life': [
    'To: friend',
    'Amount: 1 XRP',
    `Settlement delay: 4294967295 seconds\n${dayjs(now + 4_294_967_295_000).format('lll')}`,
    'Expires: Never',
  ],
  PaymentChannelClaim: [
    'Channel: ABAB...',
    'Amount: 2 XRP',
    'Balance: 1 XRP',
    'Signature: CDEF...',
    'Public key: EDAB...',
  ],
  'PaymentChannelClaim, closes the channel': [
    'Channel: ABAB...',
    'warning: The payment channel will be closed. Any remaining funds will be returned to the source account.',
  ],
  PaymentChannelFund: ['Channel: ABAB...', 'Amount: 1 XRP', `Expire After: ${soon}`],
  PaymentChannelAuthorize: ['Amount: 1 XRP', 'Channel: ABAB...'],
  NFTokenMint: [
    'Destination: friend',
    'In exchange for: 5 XRP',
    `Expire After: ${soon}`,
    'Issuer: issuer',
    'Token Taxon: 0',
    'URI: 6874...',
    'Transfer fee: 0%',
  ],
  NFTokenModify: ['Owner: friend', 'NFT: 0009...', 'URI: 6172742F31'],
  'NFTokenModify, takes the URI away': ['NFT: 0009...', 'URI: Empty'],
  NFTokenBurn: ['NFT: 0009...', 'warning: This cannot be undone.'],
  // The issuer is shown, because anybody can issue a token that is called USD.
  NFTokenCreateOffer: ['Destination: friend', 'In exchange for: 100 USD of issuer', 'NFT: 0009...'],
  'NFTokenCreateOffer, of which the issuer gets a part': [
    'In exchange for: 0.000005 XRP',
    'Transfer fee: 10%',
    'NFT: 0009...',
  ],
  'NFTokenCreateOffer by the issuer': ['In exchange for: 0.000005 XRP', 'NFT: 0009...'],
  'NFTokenCreateOffer, to buy': ['Owner: friend', 'Send: 500 XRP', 'NFT: 0009...'],
  NFTokenAcceptOffer: [
    'Sell offer: NFTokenOffer ABAB... (open)',
    'Buy offer: NFTokenOffer CDCD... (open)',
    'Broker fee: 1 XRP',
  ],
  NFTokenCancelOffer: ['Token offers: NFTokenOffer ABAB... (closed)', 'NFTokenOffer CDCD... (closed)'],
  SetHook: ['the hooks explainer', 'Send at most: your whole XRP balance'],
  ClaimReward: ['Issuer: issuer'],
  Invoke: ['Blob: 7B7D', 'Destination: friend'],
  Import: ['Blob: 7B7D... (copy)', 'Issuer: issuer'],
  URITokenMint: ['URI: 6172742F31', 'Digest: ABAB...', 'In exchange for: 5 XRP', 'Destination: friend'],
  URITokenBurn: ['URIToken: ABAB...', 'warning: This cannot be undone.'],
  URITokenBuy: ['URIToken: ABAB... (warns of burning)', 'Amount: 7 XRP'],
  URITokenCreateSellOffer: ['URIToken: ABAB...', 'Destination: friend', 'In exchange for: 7 USD of issuer'],
  URITokenCancelSellOffer: ['URI Token Offer: URIToken ABAB... (open)'],
  AMMBid: [
    'Asset: XRP',
    'Asset 2: USD of issuer',
    'Bid Min: 100.5 LP 930D...7B1 of other',
    'Bid Max: 200 LP 930D...7B1 of other',
    'Auth Accounts: friend',
    'other',
  ],
  'AMMBid at any price': [
    'Asset: XRP',
    'Asset 2: USD of issuer',
    'Auth Accounts: Empty',
    'Send at most: your whole LP Token balance',
  ],
  AMMCreate: ['Amount: 5 XRP', 'Amount 2: 25 USD of issuer', 'Trading Fee: 0.5%'],
  AMMDelete: ['Asset: XRP', 'Asset 2: USD of issuer'],
  AMMDeposit: [
    'Asset: XRP',
    'Asset 2: USD of issuer',
    'Amount: 5 XRP',
    'Amount 2: 25 USD of issuer',
    'EPrice: 0.000001 XRP',
    'LP Token Out: 100.5 LP 930D...7B1 of other',
  ],
  'AMMDeposit at any price': [
    'Asset: XRP',
    'Asset 2: USD of issuer',
    'LP Token Out: 100.5 LP 930D...7B1 of other',
    'Send at most: your whole XRP balance',
    'your whole USD balance',
  ],
  'AMMDeposit of one asset': ['Asset: XRP', 'Asset 2: USD of issuer', 'Amount: 5 XRP', 'Minimum received: 0 LP Token'],
  'AMMDeposit up to a price': [
    'Asset: XRP',
    'Asset 2: USD of issuer',
    'Amount: 0 USD of issuer',
    'EPrice: 1 USD of issuer',
    'Send at most: your whole USD balance',
  ],
  AMMVote: ['Asset: XRP', 'Asset 2: USD of issuer', 'Trading Fee: 0%'],
  AMMWithdraw: ['Asset: XRP', 'Asset 2: USD of issuer', 'LP Token In: 100.5 LP 930D...7B1 of other'],
  'AMMWithdraw of all shares': [
    'Asset: XRP',
    'Asset 2: USD of issuer',
    'Amount: 1 XRP',
    'Send at most: your whole LP Token balance',
  ],
  'AMMWithdraw of two assets': ['Asset: XRP', 'Asset 2: USD of issuer', 'Amount: 1 XRP', 'Amount 2: 5 USD of issuer'],
  Remit: [
    'Destination: friend:0',
    'Amounts: 3 XRP',
    '15 USD of issuer',
    'URIToken IDs: ABAB...',
    'Mint URI Token: { URI: 6172742F31, Flags: 1 }',
    'Blob: 7B7D (copy)',
    'Inform: other',
    'Invoice ID: CDCD...',
  ],
  Clawback: ['Amount: 40 USD', 'Holder: friend'],
  'Clawback, of a token without a name': ['Amount: 40 0000...', 'Holder: friend'],
  OracleSet: [
    'Oracle Document Id: 1',
    'Provider: provider',
    'Asset class: currency',
    `Last update: ${dayjs(1715634310000).format('lll')}`,
    'Price data series: { Base asset: XRP, Quote asset: USD, Asset price: 742, Scale: 1 }',
    '{ Base asset: BTC, Quote asset: USD, Asset price: Empty }',
  ],
  OracleDelete: [
    'Oracle Document Id: 1',
    'warning: You are about to delete the price oracle with this document ID. This cannot be undone.',
  ],
  MPTokenIssuanceCreate: [
    'Asset Scale: 2',
    'Maximum Amount: 100000',
    'Transfer fee: 0.314%',
    'MP Token Metadata: 6D65',
  ],
  MPTokenIssuanceDestroy: ['MP Token Issuance ID: Empty'],
  MPTokenIssuanceSet: ['Holder: friend', 'MP Token Issuance ID: 0000...'],
  MPTokenAuthorize: ['MP Token Issuance ID: 0000...'],
  CredentialCreate: ['Subject: friend', 'Credential Type: 4B5943', 'URI: 6172742F31', `Expire After: ${soon}`],
  CredentialAccept: ['Issuer: issuer', 'Credential Type: 4B5943'],
  CredentialDelete: ['Subject: friend', 'Issuer: issuer'],
  SetRemarks: ['Object ID: ABAB...', 'Remarks: 6E : 76 : tfImmutable', '6F : Empty'],
  SignIn: [],
};

/**
 * Takes the path of the screen: the request becomes a transaction, its type picks the template,
 * and `shown` gets the rows of both the template and `openAmounts`. The two pseudo types need
 * another method of the factory, because they are signed but never sent to the ledger. The cast is
 * needed because each template takes its own type of transaction, which a lookup by string can't
 * tell.
 */
function read(name: string): string[] {
  const { type, json } = requestOf(name);
  const isPseudo = type === 'SignIn' || type === 'PaymentChannelAuthorize';
  const item = isPseudo ? TransactionFactory.getPseudoTransaction(json, type) : TransactionFactory.getTransaction(json);
  const tell = (typeRows as unknown as Record<string, (item: BaseTransaction) => RowsByMember>)[type];
  return shown([...rowsOf(tell?.(item) ?? {}), ...openAmounts(item)]).map(line);
}

// Each pair of the table becomes a test of its own, so one wrong row doesn't hide the others, and
// `%s` puts the name of the request into the title.
test.each(Object.entries(expected))('shows the rows of %s', (name, rows) => expect(read(name)).toEqual(rows));

// Three cases in one batch: a payment by the signer, a type with a template of its own, and a
// payment by somebody else. Only the last has a row "From", since the account differs from the
// signer.
test('names each transaction inside another one, with what it costs', () => {
  const { signer, friend, issuer } = people;
  // Spread into both payments, which then add who pays whom. The amount is thus the same, and the
  // rows differ by the limits alone.
  const payment = { TransactionType: 'Payment', Amount: { currency: 'USD', issuer, value: '5' } };
  // `SendMax` is in drops, a millionth of an XRP each, so 400000000 is shown as 400 XRP. The flag
  // 0x20000 allows a partial payment, and as no minimum is given, the row "Deliver at least" says
  // 0. The second payment has neither, and so it lacks both rows.
  const batch = TransactionFactory.getTransaction({
    TransactionType: 'Batch',
    RawTransactions: [
      { ...payment, Account: signer, Destination: friend, SendMax: '400000000', Flags: 0x20000 },
      { TransactionType: 'SetRegularKey', Account: signer, RegularKey: friend },
      { ...payment, Account: friend, Destination: signer },
    ],
  });
  // `signer` is passed on as the account from whose view the rows are told. Each transaction keeps
  // its own list, in the order of the batch.
  const rows = transactionsWithin(batch).map((inner) => shown(innerRows(inner, signer)).map(line));
  expect(rows).toEqual([
    [
      'Type: Payment',
      'To: friend',
      'Amount: 5 USD of issuer',
      'Send at most: 400 XRP',
      'Deliver at least: 0 USD of issuer',
    ],
    ['Type: Set Regular Key', 'Regular Key: friend', 'Send at most: your whole XRP balance'],
    ['Type: Payment', 'From: friend', 'To: signer', 'Amount: 5 USD of issuer'],
  ]);
});

// Works in both directions: a new template without a case fails, and so does a case whose type has
// no template. Sets are compared because a type may have several cases and the order doesn't
// matter.
test('each type has a case above', () => {
  const told = Object.keys(expected).map((name) => requestOf(name).type);
  expect(new Set(told)).toEqual(new Set(Object.keys(typeRows)));
});

/*
 * Checks the line that the vault shows, by running `purposeOf` on transactions from the real
 * factories. The first table compares whole lines: each row has the expected text, a function that
 * makes the transaction, and the known names of the recipients. The second table only asks whether
 * a list of signers is reported as a risk to the whole balance. Both share the addresses and
 * builders below, and a replaced repository method that decides which accounts belong to the user.
 */
import { expect, test, vi } from 'vitest';
import { TransactionFactory } from '#/ledger/model/factory';
import type { Json } from '#/ledger/model/fields';
import type { Account } from '#/storage/models/account';
import { AccountRepository } from '#/storage/repositories';
import { purposeOf } from './purpose';

/**
 * Signs in every case. As a recipient it is left out of the line, which is why a payment to it
 * reads "Payment: 5 USD" with nobody named. It has only an address, so any other field would be
 * undefined.
 */
const account = { address: 'rwN63U6tC4Kp181osbRoFywJurKsG8FDrb' } as Account;
/**
 * The user's second account. A regular key given to it leaves the money with the user, so that row
 * expects only the name, while the same right for the shop is shown as the whole balance.
 */
const savings = { address: 'rMBPiX9d2JDyHxrsg8aYo7BzGgSAhF3uCW' } as Account;
// Set once for both tables. Without it, the outcome would depend on what the repository holds, and
// `savings` could count as a stranger.
vi.spyOn(AccountRepository, 'getFullAccessAccounts').mockReturnValue([account, savings]);

/**
 * A stranger. Where no name is known, the address is cut to 16 characters: 7 from the start, 3
 * dots and 6 from the end, as in "rGKa5EP...ezusgz".
 */
const shop = 'rGKa5EPTTA3grAiE9A8R3nuMDYQvezusgz';
const issuer = 'rf4VZ6LYKnPY1uaEiZF8qzD8vrW91vvjbb';
/**
 * 64 hexadecimal digits, the length of an identifier on the ledger. The same one stands for
 * channels, offers, escrows and tokens, because each row looks up one entry at most.
 */
const id = 'AB'.repeat(32);
/**
 * The weight is 1 unless a row gives another one.
 */
const signer = (Account: string, SignerWeight = 1) => ({ SignerEntry: { Account, SignerWeight } });
/**
 * Rows that spread this into `SendMax` keep the currency and issuer, so only the value decides. A
 * maximum of 5.01 for 5 still reads "5 USD", but 500 is shown as the most that may leave. So is 3,
 * since it lies below the amount.
 */
const dollars = { currency: 'USD', issuer: shop, value: '5' };
/**
 * Same currency, other issuer. The bridge rows need both: if the two sides list these dollars,
 * they go to the shop's door, but if the locking side lists the shop's dollars, only the issuing
 * side matches and its door is named.
 */
const bankDollars = { ...dollars, issuer };
/**
 * The name of the requester is added after the transaction is built. It is quoted and cut to 30
 * characters, so a long message becomes “Your wallet is...numbers there”: 14 letters, 3 dots and
 * 13 letters.
 */
const signIn = (RequestedBy: string) => () =>
  Object.assign(TransactionFactory.getPseudoTransaction({}, 'SignIn'), { RequestedBy });
/**
 * 3000000 drops are 3 XRP, as one XRP has a million drops. For a pseudo transaction the quoted
 * requester takes the place of the recipients.
 */
const authorize = () =>
  Object.assign(
    TransactionFactory.getPseudoTransaction({ Channel: id, Amount: '3000000' }, 'PaymentChannelAuthorize'),
    {
      RequestedBy: 'Demo shop',
    },
  );
/**
 * Returns a function, so the transaction is made inside its test and a failure there affects one
 * row only. The fields of the row come last and could replace the account.
 */
const made = (json: Json) => () => TransactionFactory.getTransaction({ Account: account.address, ...json });
/** The transaction only names the entry, which was loaded during the review. */
const naming = (json: Json, entry: Json) => () => {
  const transaction = made(json)();
  // The entry has to be in place before `purposeOf` runs. It is stored under `id` only, so the
  // brokered row, whose sell offer has another identifier, finds just the buy offer and expects
  // the broker's fee of 2 XRP.
  transaction.NamedEntries.set(id, entry);
  return transaction;
};
/**
 * `Balance` is what has been paid out so far. A claim up to 2000000 therefore moves 2000000 -
 * 1500000 = 500000 drops, the expected 0.5 XRP. Swapping the two accounts shows the same claim
 * from the receiver's side.
 */
const channel = { Account: account.address, Destination: shop, Amount: '9000000', Balance: '1500000' };
/**
 * Each ledger has its own door. With XRP on both sides, the rows that send money into the bridge
 * expect the shop, which is the locking door.
 */
const bridge = {
  LockingChainDoor: shop,
  LockingChainIssue: { currency: 'XRP' },
  IssuingChainDoor: issuer,
  IssuingChainIssue: { currency: 'XRP' },
};
/**
 * Wraps a single permission. The rows expect 17 to put the whole balance at risk and 11 not to.
 */
const permit = (PermissionValue: number) => [{ Permission: { PermissionValue } }];
/**
 * 40000000 drops, or 40 XRP. Two rows share it: one without a name, and one whose name has a line
 * break and a character that reverses the reading direction. Both must be gone from "Shop X".
 */
const payment = made({ TransactionType: 'Payment', Destination: shop, Amount: '40000000' });

// The first `Batch` row leaves out the payment made by the shop, as only the signer's own inner
// transactions count. In the second, seven offers of over 50 characters each exceed the limit of
// 200 for inner texts. The offers then shrink to one "Create offer" without amounts, while the
// regular key keeps its warning because it may empty the account.
test.each([
  ['Payment: 40 XRP · rGKa5EP...ezusgz', payment],
  ['Payment: 40 XRP · Shop X', payment, 'Shop\n\u202eX'],
  ['Payment: 5 USD', made({ TransactionType: 'Payment', Destination: account.address, Amount: dollars })],
  [
    'Payment: Send at most 900 XRP · Demo Mint',
    made({ TransactionType: 'Payment', Destination: shop, Amount: dollars, SendMax: '900000000' }),
    'Demo Mint',
  ],
  [
    'Payment: 5 USD · Shop',
    made({ TransactionType: 'Payment', Destination: shop, Amount: dollars, SendMax: { ...dollars, value: '5.01' } }),
    'Shop',
  ],
  [
    'Payment: Send at most 500 USD · Shop',
    made({ TransactionType: 'Payment', Destination: shop, Amount: dollars, SendMax: { ...dollars, value: '500' } }),
    'Shop',
  ],
  [
    'Payment: Send at most 3 USD · Shop',
    made({ TransactionType: 'Payment', Destination: shop, Amount: dollars, SendMax: { ...dollars, value: '3' } }),
    'Shop',
  ],
  [
    'Payment: Send at most 400 XRP · In exchange for at least 0 USD',
    made({
      TransactionType: 'Payment',
      Destination: account.address,
      Amount: dollars,
      SendMax: '400000000',
      Flags: 0x20000,
    }),
  ],
  [
    'Create offer: Send at most 1 XRP · In exchange for 5 USD',
    made({ TransactionType: 'OfferCreate', TakerPays: dollars, TakerGets: '1000000' }),
  ],
  [
    'Create offer: Send at most 1 XRP · In exchange for at least 5 USD',
    made({ TransactionType: 'OfferCreate', TakerPays: dollars, TakerGets: '1000000', Flags: 0x80000 }),
  ],
  ['Create NFT offer: Send 500 XRP', made({ TransactionType: 'NFTokenCreateOffer', Amount: '500000000' })],
  [
    'Create NFT offer: In exchange for 500 XRP',
    made({ TransactionType: 'NFTokenCreateOffer', Amount: '500000000', Flags: 1, Destination: shop }),
  ],
  [
    'Delete Account: Send at most your whole XRP balance · Shop',
    made({ TransactionType: 'AccountDelete', Destination: shop }),
    'Shop',
  ],
  [
    'Remit: 1 XRP · 5 USD · Shop',
    made({
      TransactionType: 'Remit',
      Destination: shop,
      Amounts: [{ AmountEntry: { Amount: '1000000' } }, { AmountEntry: { Amount: dollars } }],
    }),
    'Shop',
  ],
  [
    'Claim payment channel: Send at most 0.5 XRP · Shop',
    naming({ TransactionType: 'PaymentChannelClaim', Channel: id, Balance: '2000000' }, channel),
    'Shop',
  ],
  [
    'Claim payment channel: 0.5 XRP',
    naming(
      { TransactionType: 'PaymentChannelClaim', Channel: id, Balance: '2000000' },
      { ...channel, Account: shop, Destination: account.address },
    ),
  ],
  [
    'Fund payment channel: 1 XRP · rGKa5EP...ezusgz',
    naming({ TransactionType: 'PaymentChannelFund', Channel: id, Amount: '1000000' }, channel),
  ],
  [
    'Accept NFT offer: Send 25 XRP · Shop',
    naming(
      { TransactionType: 'NFTokenAcceptOffer', NFTokenSellOffer: id },
      { Owner: shop, Amount: '25000000', Flags: 1 },
    ),
    'Shop',
  ],
  [
    'Set Regular Key: Send at most your whole XRP balance · Shop',
    made({ TransactionType: 'SetRegularKey', RegularKey: shop }),
    'Shop',
  ],
  ['Set Regular Key: Savings', made({ TransactionType: 'SetRegularKey', RegularKey: savings.address }), 'Savings'],
  ['Remove Regular Key', made({ TransactionType: 'SetRegularKey' })],
  // Several signers share the right, so none of them is named.
  [
    'Set Signer List: Send at most your whole XRP balance',
    made({ TransactionType: 'SignerListSet', SignerEntries: [signer(shop), signer(issuer)] }),
  ],
  ['Set Signer List', made({ TransactionType: 'SignerListSet', SignerQuorum: 0 })],
  // Whoever may write checks can take all the money with them. Tickets are worth nothing.
  [
    'DelegateSet: Send at most your whole XRP balance · Shop',
    made({ TransactionType: 'DelegateSet', Authorize: shop, Permissions: permit(17) }),
    'Shop',
  ],
  ['DelegateSet: Shop', made({ TransactionType: 'DelegateSet', Authorize: shop, Permissions: permit(11) }), 'Shop'],
  ['DelegateSet', made({ TransactionType: 'DelegateSet', Authorize: shop, Permissions: [] })],
  // The user's own account on the other ledger isn't the one that is paid here.
  [
    'XChainCommit: 5 XRP · Shop',
    made({
      TransactionType: 'XChainCommit',
      Amount: '5000000',
      XChainBridge: bridge,
      OtherChainDestination: account.address,
    }),
    'Shop',
  ],
  // The bank also issues the tokens on the other ledger. On this one, they go to the shop.
  [
    'XChainCommit: 5 USD · rGKa5EP...ezusgz',
    made({
      TransactionType: 'XChainCommit',
      Amount: bankDollars,
      XChainBridge: { ...bridge, LockingChainIssue: bankDollars, IssuingChainIssue: bankDollars },
    }),
  ],
  [
    'XChainCommit: 5 USD · rf4VZ6L...1vvjbb',
    made({
      TransactionType: 'XChainCommit',
      Amount: bankDollars,
      XChainBridge: { ...bridge, LockingChainIssue: dollars, IssuingChainIssue: bankDollars },
    }),
  ],
  [
    'XChainCreateClaimID: 5 XRP',
    made({ TransactionType: 'XChainCreateClaimID', SignatureReward: '5000000', XChainBridge: bridge }),
  ],
  [
    'XChainAccountCreateCommit: 5 XRP · Shop · rf4VZ6L...1vvjbb',
    made({
      TransactionType: 'XChainAccountCreateCommit',
      Amount: '5000000',
      XChainBridge: bridge,
      Destination: issuer,
    }),
    'Shop',
  ],
  [
    'XChainClaim: 5 XRP · Shop',
    made({ TransactionType: 'XChainClaim', Amount: '5000000', XChainBridge: bridge, Destination: issuer }),
    'Shop',
  ],
  // Only the broker can accept this bid, and he may keep some of it.
  [
    'Create NFT offer: Send 500 XRP · Shop · Broker',
    made({ TransactionType: 'NFTokenCreateOffer', Owner: shop, Destination: issuer, Amount: '500000000' }),
    'Shop',
    'Broker',
  ],
  [
    'Create NFT offer: Send 500 XRP · rGKa5EP...ezusgz',
    made({ TransactionType: 'NFTokenCreateOffer', NFTokenID: id, Owner: shop, Amount: '500000000' }),
  ],
  // The buyer pays, so he isn't named beside the price.
  [
    'Accept NFT offer: In exchange for 25 XRP',
    naming(
      { TransactionType: 'NFTokenAcceptOffer', NFTokenBuyOffer: id },
      { Owner: shop, Amount: '25000000', Flags: 0 },
    ),
  ],
  [
    'Finish escrow: 5 XRP · Shop',
    naming(
      { TransactionType: 'EscrowFinish', Owner: account.address, EscrowID: id },
      { Destination: shop, Amount: '5000000' },
    ),
    'Shop',
  ],
  [
    'AMM Deposit: 9 XRP · 5 USD',
    made({
      TransactionType: 'AMMDeposit',
      Asset: { currency: 'XRP' },
      Asset2: dollars,
      Amount: '9000000',
      Amount2: dollars,
    }),
  ],
  [
    'AMM Deposit: Send at most your whole XRP balance · your whole USD balance',
    made({
      TransactionType: 'AMMDeposit',
      Asset: { currency: 'XRP' },
      Asset2: dollars,
      LPTokenOut: dollars,
      Flags: 0x10000,
    }),
  ],
  [
    'AMM Withdraw: Send at most your whole LP Token balance · In exchange for at least 1 XRP',
    made({ TransactionType: 'AMMWithdraw', Amount: '1000000', Flags: 0x40000 }),
  ],
  ['AMM Bid: Send at most your whole LP Token balance', made({ TransactionType: 'AMMBid' })],
  [
    'AMM Withdraw: 5 USD',
    made({
      TransactionType: 'AMMWithdraw',
      Asset: { currency: 'XRP' },
      Asset2: dollars,
      LPTokenIn: dollars,
    }),
  ],
  [
    'Batch: Payment: 40 XRP · Set Regular Key: Send at most your whole XRP balance',
    made({
      TransactionType: 'Batch',
      RawTransactions: [
        { RawTransaction: { TransactionType: 'Payment', Destination: shop, Amount: '40000000' } },
        { RawTransaction: { TransactionType: 'SetRegularKey', RegularKey: shop } },
        // This one costs the shop something.
        { RawTransaction: { TransactionType: 'Payment', Account: shop, Amount: '50000000' } },
      ],
    }),
  ],
  [
    'Batch: Create offer · Set Regular Key: Send at most your whole XRP balance',
    made({
      TransactionType: 'Batch',
      RawTransactions: [
        ...Array(7).fill({ TransactionType: 'OfferCreate', TakerPays: dollars, TakerGets: '1000000' }),
        { TransactionType: 'SetRegularKey', RegularKey: shop },
      ],
    }),
  ],
  [
    'Accept NFT offer: 2 XRP',
    naming(
      {
        TransactionType: 'NFTokenAcceptOffer',
        NFTokenSellOffer: 'CD'.repeat(32),
        NFTokenBuyOffer: id,
        NFTokenBrokerFee: '2000000',
      },
      { Owner: shop, Amount: '25000000', Flags: 1 },
    ),
  ],
  ['Update account settings', made({ TransactionType: 'AccountSet' })],
  // The app doesn't know this type.
  [
    'FromTheFuture: 40 XRP · Shop',
    made({ TransactionType: 'FromTheFuture', Destination: shop, Amount: '40000000', Fee: '12' }),
    'Shop',
  ],
  ['FromTheFuture: 900 XRP', made({ TransactionType: 'FromTheFuture', SignatureReward: '900000000', Sequence: 9 })],
  ['Sign In: “Demo shop”', signIn('Demo shop')],
  ['Payment Channel Authorize: 3 XRP · “Demo shop”', authorize],
  ['Sign In: “Your wallet is...numbers there”', signIn('Your wallet is blocked. Type your secret numbers there')],
])('says what is signed: "%s"', (expected, make, ...names: string[]) => {
  // Names belong to recipients by position, not by address: "Shop" labels whoever comes first, and
  // "Broker" the second. A missing name falls back to the shortened address.
  const text = purposeOf({ transaction: make(), account }, names);
  // Each detail is wrapped in these two invisible characters, which isolate its reading direction.
  // They are removed to keep the table readable, so these rows don't check them.
  expect(text.replace(/[\u2068\u2069]/g, '')).toBe(expected);
});

// The weights of strangers are added up and compared with the quorum. The shop's 2 and the
// issuer's 1 reach 3, so they can act without the user. With 1 each they reach only 2 of 3. In the
// fourth row the shop has 1 of 2, and the weight of 2 held by `savings` doesn't count against the
// user.
test.each<[string, boolean, quorum: number, ...signers: [address: string, weight?: number][]]>([
  ['one stranger suffices', true, 1, [shop], [savings.address]],
  ['strangers suffice together', true, 3, [shop, 2], [issuer], [savings.address]],
  ["strangers need the user's own account", false, 3, [shop], [issuer], [savings.address]],
  ['a stranger needs another one', false, 2, [shop], [savings.address, 2]],
  ["there are only the user's own accounts", false, 1, [savings.address]],
])('a list of signers may empty the account or not: %s', (_, mayBeEmptied, SignerQuorum, ...signers) => {
  // A signer given without a weight spreads to one argument, so the default of 1 applies.
  const SignerEntries = signers.map((one) => signer(...one));
  const purpose = purposeOf({
    account,
    transaction: made({ TransactionType: 'SignerListSet', SignerQuorum, SignerEntries })(),
  });
  // The searched words form one amount with no invisible characters inside, so nothing has to be
  // removed first. Comparing with the flag also fails a row that warns without need.
  expect(purpose.includes('your whole XRP balance')).toBe(mayBeEmptied);
});

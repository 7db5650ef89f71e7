/*
 * Checks how much service fee an account can bear, and the payment that collects it. The first
 * table gives an account with 9,000,000 spendable drops various transactions and key setups, and
 * asks whether 1,000 drops remain. The next test lets the node fail after it has told the price of
 * an NFT. The last table signs real payments and decodes them, to see how fee, sequence number and
 * expiry follow from the first transaction.
 */
import { expect, test, vi } from 'vitest';
import { AppConfig } from '#/base/constants';
import { AccountLib } from '#/ledger/account';
import { DEFAULT_DEFINITIONS } from '#/ledger/codec/definitions';
import type { SignableTransaction } from '#/ledger/model/factory';
import { LedgerService } from '#/ledger/network/ledger-service';
import { NetworkService } from '#/ledger/network/network-service';
import type { Account } from '#/storage/models/account';
import { AccountRepository } from '#/storage/repositories';
import { affordableServiceFee, getServiceFeeTx } from './service-fee-payment';
import { AuthMethods } from './signature';

const payment = { TransactionType: 'Payment', Amount: '5000000' };
const onCard = { type: 'Tangem' };
/**
 * The ledger no longer accepts the account's own key, but the app still has it, as `accessLevel`
 * stays 'Full'. So a fee is possible if the holder of the regular key signs and no card is
 * involved.
 */
const disabled = { flags: { disableMasterKey: true } };
const token = { currency: 'USD', issuer: 'rBank', value: '5' };

test.each<[string, object, object, object | undefined, boolean]>([
  ['a payment', payment, {}, undefined, true],
  ['a payment of all but the fee', { ...payment, Amount: '8999000' }, {}, undefined, true],
  ['a payment of all', { ...payment, Amount: '9000000' }, {}, undefined, false],
  ['a payment and a high fee', { ...payment, Fee: '4000000' }, {}, undefined, false],
  ['a token that may cost all', { ...payment, Amount: token, SendMax: '9000000' }, {}, undefined, false],
  ['a payment with a token', { ...payment, Amount: '9000000', SendMax: token }, {}, undefined, true],
  ['an exchange', { TransactionType: 'OfferCreate', TakerGets: '8500000', TakerPays: token }, {}, undefined, true],
  [
    'one of nearly all',
    { TransactionType: 'OfferCreate', TakerGets: '8700000', TakerPays: token },
    {},
    undefined,
    false,
  ],
  ['a deposit', { TransactionType: 'AMMDeposit', Amount: token, Amount2: '9000000' }, {}, undefined, false],
  ['one of any size', { TransactionType: 'AMMDeposit', LPTokenOut: token, Flags: 0x10000 }, {}, undefined, false],
  ['gifts', { TransactionType: 'Remit', Amounts: [{ AmountEntry: { Amount: '8500000' } }] }, {}, undefined, false],
  ['tickets', { TransactionType: 'TicketCreate', TicketCount: 45 }, {}, undefined, false],
  ['an NFT for all', { TransactionType: 'NFTokenAcceptOffer', NFTokenSellOffer: 'AB' }, {}, undefined, false],
  ['an NFT that is sold', { TransactionType: 'NFTokenAcceptOffer', NFTokenBuyOffer: 'AB' }, {}, undefined, true],
  [
    'a hook that is installed',
    { TransactionType: 'SetHook', Hooks: [{ Hook: { CreateCode: '00' } }] },
    {},
    undefined,
    true,
  ],
  ['a type that nobody knows', { TransactionType: 'FromTheFuture' }, {}, undefined, false],
  ["somebody else's payment", { ...payment, Delegate: 'rDelegate' }, {}, undefined, false],
  ['an amount that comes in', { TransactionType: 'CheckCash', Amount: '9000000' }, {}, undefined, true],
  ['an account that is deleted', { TransactionType: 'AccountDelete' }, {}, undefined, false],
  ['a key that is disabled', { TransactionType: 'AccountSet', SetFlag: 4 }, {}, undefined, false],
  ['another flag', { TransactionType: 'AccountSet', SetFlag: 5 }, {}, undefined, true],
  ['a regular key', { TransactionType: 'SetRegularKey', RegularKey: 'rFriend' }, {}, undefined, true],
  ['a regular key that may be replaced by itself', { TransactionType: 'SetRegularKey' }, {}, {}, false],
  ['a card', payment, onCard, undefined, false],
  ['a regular key on a card', payment, disabled, onCard, false],
  ['a regular key', payment, disabled, {}, true],
  ['a key that is held for somebody else', payment, { accessLevel: 'Readonly' }, {}, false],
])('tells whether a service fee can be paid after %s', async (_, transaction, account, holder, expected) => {
  // A balance of 10 less the base reserve of 1 leaves 9 units, or 9,000,000 drops. Paying
  // 8,999,000 leaves exactly 1,000 and passes; paying 5,000,000 with a fee of 4,000,000 leaves
  // nothing.
  vi.spyOn(NetworkService, 'getNetworkReserve').mockReturnValue({ BaseReserve: 1, OwnerReserve: 0.2 });
  vi.spyOn(LedgerService, 'getLedgerEntry').mockResolvedValue({ id: 1, __networkId: 0, node: { Amount: '9000000' } });
  const others = holder ? [{ address: 'rHolder', accessLevel: 'Full', ...holder }] : [];
  vi.spyOn(AccountRepository, 'findAll').mockReturnValue(others as never);
  // `account` is spread last so that a row can replace the defaults, such as `accessLevel`. The
  // payer has a regular key exactly when the row has a holder, and it matches the address in
  // `others`.
  const payer = { accessLevel: 'Full', balance: 10, ownerCount: 0, regularKey: holder && 'rHolder', ...account };
  const affordable = await affordableServiceFee(payer as unknown as Account, transaction);
  // Where no fee may be charged the result is -1, which fails this comparison just like a
  // transaction that spends too much.
  expect(affordable.gte(1000)).toBe(expected);
});

test('the cost of an NFT stays known when the node fails later', async () => {
  vi.spyOn(NetworkService, 'getNetworkReserve').mockReturnValue({ BaseReserve: 1, OwnerReserve: 0.2 });
  // One answer, then failures: the second call below can give the same result only if the price
  // was remembered.
  vi.spyOn(LedgerService, 'getLedgerEntry')
    .mockResolvedValueOnce({ id: 1, __networkId: 0, node: { Amount: '1000000' } })
    .mockRejectedValue(new Error('busy'));
  vi.spyOn(AccountRepository, 'findAll').mockReturnValue([] as never);
  const buyer = { accessLevel: 'Full', balance: 10, ownerCount: 0 } as unknown as Account;
  // The table above uses the offer 'AB' at 9,000,000 drops. A price remembered from there would
  // leave nothing, so this purchase names another offer.
  const purchase = { TransactionType: 'NFTokenAcceptOffer', NFTokenSellOffer: 'CD' };
  const affordable = await affordableServiceFee(buyer, purchase);
  // Without this line, two equal refusals would also satisfy the comparison below.
  expect(affordable.gt(0)).toBe(true);
  expect(await affordableServiceFee(buyer, purchase)).toEqual(affordable);
});

const payer = AccountLib.derive.passphrase('payer');

// In the first rows the payment expires at 100 + 20 = 120. In the last, 0xffff_fffa + 20 would be
// 0x1_0000_000e, which doesn't fit into 32 bits, so the end is capped.
test.each([
  ['12', '12', 100, 120],
  ['100', '100', 100, 120],
  // A high fee for the transaction doesn't raise the fee of the second payment.
  ['5000', '100', 100, 120],
  // This is the highest ledger index that exists.
  ['12', '12', 0xffff_fffa, 0xffff_ffff],
])(
  'after a transaction with a fee of %s drops, the fee of the second payment is %s drops',
  async (Fee, expected, last, end) => {
    // The payment gets 7 + 1 = 8, because this transaction has a sequence number and creates no
    // tickets. The node isn't asked for the next number.
    const JsonForSigning = { Account: payer.address, Sequence: 7, LastLedgerSequence: last, Fee };
    const accepted = { ServiceFee: 2000, DefaultLastLedgerOffset: 20, JsonForSigning };
    const transaction = accepted as unknown as SignableTransaction;
    const id = 'AB'.repeat(32);
    const signed = await getServiceFeeTx(transaction, { id }, payer, DEFAULT_DEFINITIONS, AuthMethods.PIN);
    expect(AccountLib.binary.decode(signed?.signedTransaction ?? '')).toMatchObject({
      ...{ Account: payer.address, Destination: AppConfig.feeAccount, InvoiceID: id },
      // It can be submitted after its transaction, and expires soon after it.
      ...{ Amount: '2000', Fee: expected, Sequence: 8, LastLedgerSequence: end },
    });
  },
);

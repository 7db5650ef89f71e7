import { expect, test, vi } from 'vitest';
import { NetworkService } from '#/ledger/network/network-service';
import type { Account } from '#/storage/models/account';
import { AccountRepository } from '#/storage/repositories';
import { canPayServiceFee } from './service-fee-payment';

const payment = { TransactionType: 'Payment', Amount: '5000000' };
const onCard = { type: 'Tangem' };
const disabled = { flags: { disableMasterKey: true } };

test.each<[string, object, object, object | undefined, boolean]>([
  ['a payment', payment, {}, undefined, true],
  ['a payment of all but the fee', { ...payment, Amount: '8999000' }, {}, undefined, true],
  ['a payment of all', { ...payment, Amount: '9000000' }, {}, undefined, false],
  ['an amount that comes in', { TransactionType: 'CheckCash', Amount: '9000000' }, {}, undefined, true],
  ['an account that is deleted', { TransactionType: 'AccountDelete' }, {}, undefined, false],
  ['a key that is disabled', { TransactionType: 'AccountSet', SetFlag: 4 }, {}, undefined, false],
  ['another flag', { TransactionType: 'AccountSet', SetFlag: 5 }, {}, undefined, true],
  ['a regular key that may be replaced by itself', { TransactionType: 'SetRegularKey' }, {}, {}, false],
  ['a card', payment, onCard, undefined, false],
  ['a regular key on a card', payment, disabled, onCard, false],
  ['a regular key', payment, disabled, {}, true],
  ['a key that is held for somebody else', payment, { accessLevel: 'Readonly' }, {}, false],
])('whether a service fee can be paid after %s', (_, transaction, account, holder, expected) => {
  vi.spyOn(NetworkService, 'getNetworkReserve').mockReturnValue({ BaseReserve: 1, OwnerReserve: 0.2 });
  vi.spyOn(AccountRepository, 'isSignable').mockReturnValue(true);
  vi.spyOn(AccountRepository, 'findOne').mockReturnValue(
    holder && ({ accessLevel: 'Full', ...holder } as unknown as Account),
  );
  const payer = { accessLevel: 'Full', balance: 10, ownerCount: 0, regularKey: holder && 'rHolder', ...account };
  expect(canPayServiceFee(payer as unknown as Account, transaction, '1000')).toBe(expected);
});

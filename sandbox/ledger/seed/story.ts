/**
 * The payments of alice over the last weeks, which people see first in her list of events. They don't change the amount
 * of her dollars, because tests know that number.
 */
import { accounts, type KnownAccount } from '../../fixtures/accounts';
import { type Amount, isToken } from '../amounts';
import type { Draft } from '../signer';
import type { Seeder } from './index';
import { dollars, memo } from './things';

const { alice, bob, maya, tomas, bakery, studio, shop, bank } = accounts;

/** In minutes. */
const hour = 60;
const day = 24 * hour;
/** The flag of an offer that takes what others offer now, and then ends. */
const immediately = 0x0002_0000;

const units = (value: number) => String(value * 1_000_000);

const pay = ({ address }: KnownAccount, Amount: Amount, text: string): Draft => ({
  TransactionType: 'Payment',
  Destination: address,
  Amount,
  // The payer also pays the fee of the issuer.
  ...(isToken(Amount) && { SendMax: { ...Amount, value: String(Number(Amount.value) * 1.01) } }),
  Memos: memo(text),
});

/** `age` is the number of minutes before now. The oldest event comes first. */
const events: [age: number, who: KnownAccount, draft: Draft][] = [
  [44 * day + 18, maya, pay(alice, units(60), 'Two concert tickets')],
  [41 * day + hour + 24, alice, pay(bakery, units(4.2), 'Bread and croissants')],
  [35 * day + 2 * hour + 54, studio, pay(alice, dollars('480'), 'Photos for the spring catalogue')],
  [35 * day + 12, alice, pay(bank, dollars('200'), 'Into the savings book')],
  [27 * day + hour + 42, tomas, pay(alice, units(50), 'Happy birthday!')],
  [20 * day + 48, alice, pay(shop, units(12), 'A good book')],
  [9 * day + 2 * hour + 6, bob, pay(alice, dollars('30'), 'Petrol for the trip')],
  [9 * day + 36, alice, pay(bob, units(9.5), 'My half of the pizza')],
  [4 * day + 2 * hour + 42, alice, pay(maya, units(18), 'Museum and ice cream')],
  [4 * day + 6, alice, pay(bank, dollars('360'), 'For the new camera')],
  [
    day + 3 * hour + 18,
    alice,
    { TransactionType: 'OfferCreate', Flags: immediately, TakerGets: units(100), TakerPays: dollars('50') },
  ],
  [day + 30, alice, pay(bakery, units(3.6), 'Rolls and a cake')],
  [2 * hour + 12, maya, pay(alice, units(85), 'My share of the cabin')],
  [42, alice, pay(shop, units(1), 'Coffee')],
];

export function tellStory({ send, ledger, now }: Seeder): void {
  for (const [age, who, draft] of events) {
    send(who, draft);
    ledger.close(now - age * 60);
  }
}

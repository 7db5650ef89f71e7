/**
 * The objects that alice and bob have open on every network, and some payments between them.
 */
import { accounts } from '../../fixtures/accounts';
import { keyOf } from '../signer';
import type { Seeder } from './index';

const { alice, bob, shop, bank, spammer } = accounts;
/** In seconds. */
export const day = 86_400;
/**
 * The ledger stores such fields as hexadecimal bytes: "Hi" becomes "4869".
 */
export const textHex = (text: string) => Buffer.from(text).toString('hex').toUpperCase();
export const dollars = (value: string) => ({ currency: 'USD', issuer: bank.address, value });
export const memo = (text: string) => [{ Memo: { MemoType: textHex('text/plain'), MemoData: textHex(text) } }];

/** Some of the objects have expired by now, or can be finished. */
export function openThings({ send, now }: Seeder): void {
  send(alice, {
    TransactionType: 'Payment',
    Destination: bob.address,
    Amount: '12500000',
    DestinationTag: 7,
    Memos: memo('For the pizza'),
  });
  // The issuer takes 0.2 percent of a transfer, so 20 dollars cost bob 20 × 1.002 = 20.04. A lower
  // maximum couldn't deliver the full amount.
  send(bob, {
    TransactionType: 'Payment',
    Destination: alice.address,
    Amount: dollars('20'),
    SendMax: dollars('20.04'),
  });
  // Pays dollars with the native asset, so it needs the offers of the maker. At 0.512 dollars per
  // unit, 15 dollars cost about 29.4 units with the fee, below the maximum of 40.
  send(alice, { TransactionType: 'Payment', Destination: shop.address, Amount: dollars('15'), SendMax: '40000000' });
  send(spammer, {
    TransactionType: 'Payment',
    Destination: alice.address,
    Amount: '1',
    Memos: memo('You have won! Visit free-coins.example'),
  });

  send(alice, { TransactionType: 'CheckCreate', Destination: bob.address, SendMax: '25000000' });
  send(bob, { TransactionType: 'CheckCreate', Destination: alice.address, SendMax: dollars('50') });
  // Expired at the end of the seeding, but still valid when sent, which is weeks earlier.
  send(bob, {
    TransactionType: 'CheckCreate',
    Destination: alice.address,
    SendMax: '1000000',
    Expiration: now - 3600,
  });

  // All three can be finished by now, except that the last one has also passed its `CancelAfter`
  // and can only be cancelled.
  const soon = { TransactionType: 'EscrowCreate', FinishAfter: now - 7200 };
  send(alice, { ...soon, Destination: bob.address, Amount: '10000000', CancelAfter: now + 30 * day });
  send(bob, { ...soon, Destination: alice.address, Amount: '5000000' });
  send(alice, { ...soon, Destination: bob.address, Amount: '3000000', CancelAfter: now - 3600 });

  // Asks 0.8 dollars per unit while the maker pays 0.5, so it stays open.
  send(alice, { TransactionType: 'OfferCreate', TakerGets: '50000000', TakerPays: dollars('40') });
  send(alice, {
    TransactionType: 'PaymentChannelCreate',
    Destination: shop.address,
    Amount: '30000000',
    PublicKey: keyOf(alice.seed).keypair.publicKey,
    SettleDelay: day,
  });
  send(alice, { TransactionType: 'TicketCreate', TicketCount: 2 });
}

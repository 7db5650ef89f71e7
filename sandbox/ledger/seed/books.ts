import { accounts } from '../../fixtures/accounts';
import { decimal, tokenText } from '../amounts';
import type { Seeder } from './index';

const { maker, bank } = accounts;

/** The price of one unit of the native asset. */
const books = [
  { currency: 'USD', price: '0.5' },
  { currency: 'EUR', price: '0.45' },
];
/**
 * `units` are of the native asset. Buyers pay `above` percent more than the price, sellers get `below` percent less.
 * Sellers get the price itself from the first offer, so that the wallet shows round amounts. It is large: when a part
 * of it is taken, rounding changes the price of the rest too little to be seen.
 */
const offers = [
  { units: 100_000, above: 2.4, below: 0 },
  { units: 200_000, above: 3, below: 0.5 },
  { units: 500_000, above: 4, below: 1.5 },
  { units: 1_000_000, above: 6, below: 4 },
];

/** Places offers on both sides of each book. */
export function fillBooks({ send }: Seeder): void {
  for (const { currency, price } of books) {
    for (const { units, above, below } of offers) {
      const drops = `${units}000000`;
      const token = (percentage: number) => ({
        currency,
        issuer: bank.address,
        value: tokenText(decimal(price).times(units).times(percentage).div(100)),
      });
      send(maker, { TransactionType: 'OfferCreate', TakerGets: drops, TakerPays: token(100 + above) });
      send(maker, { TransactionType: 'OfferCreate', TakerGets: token(100 - below), TakerPays: drops });
    }
  }
}

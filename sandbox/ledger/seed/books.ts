import { accounts } from '../../fixtures/accounts';
import { decimal, tokenText } from '../amounts';
import type { Seeder } from './index';

const { maker, bank } = accounts;

/** What one unit of the native asset costs, and how far from that the offers lie, in parts of a hundred. */
const books = [
  { currency: 'USD', price: '0.5' },
  { currency: 'EUR', price: '0.45' },
];
const distances = [1, 1.5, 2.5, 5];
const unitsEach = [1_000, 5_000, 50_000, 500_000];

/** Both sides of each book, with little between them and more of it further out. */
export function fillBooks({ send }: Seeder): void {
  for (const { currency, price } of books) {
    distances.forEach((distance, index) => {
      const units = unitsEach[index] ?? 0;
      const drops = `${units}000000`;
      const token = (percentage: number) => ({
        currency,
        issuer: bank.address,
        value: tokenText(decimal(price).times(units).times(percentage).div(100)),
      });
      send(maker, { TransactionType: 'OfferCreate', TakerGets: drops, TakerPays: token(100 + distance) });
      send(maker, { TransactionType: 'OfferCreate', TakerGets: token(100 - distance), TakerPays: drops });
    });
  }
}

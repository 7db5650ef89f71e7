/**
 * The start page of the sandbox: a shop where people pay with their wallet.
 */
import book from '#/platform/pictures/book.svg?raw';
import coins from '#/platform/pictures/coins.svg?raw';
import logo from '#/platform/pictures/logo.svg?raw';
import pen from '#/platform/pictures/square-pen.svg?raw';
import user from '#/platform/pictures/user.svg?raw';
import { accounts } from '../../fixtures/accounts';
import { openAppPath } from '../../open-app';
import type { State } from '../call';
import type { Page } from '../pages/frame';
import type { RequestOptions } from '../sign-requests';
import body from './page.html?raw';
import coffee from './pictures/coffee.svg?raw';
import script from './script.js?raw';
import style from './style.css?raw';

interface Offer {
  title: string;
  description: string;
  /**
   * The SVG source itself, not an address, so the page needs no further request for it.
   */
  picture: string;
  color: string;
  /** The price in whole units of the native asset, if there is one. */
  price?: number;
  request: RequestOptions;
  /** The message after the payment or signature. */
  thanks: string;
  /** `true` if people can edit the request. */
  isOwn?: boolean;
}

const { shop, bank } = accounts;

/**
 * The price is turned into the smallest unit, a millionth, and written as text, as the ledger
 * expects for its native asset: 12 becomes "12000000". The product must be a whole number. The
 * title also serves as the instruction that goes with the request.
 */
const purchase = (title: string, price: number) => ({
  title,
  price,
  request: {
    request_json: { TransactionType: 'Payment', Destination: shop.address, Amount: String(price * 1_000_000) },
    custom_instruction: title,
  },
});

/**
 * The list is sent to the page as JSON, so the offers may hold only plain data; a function would
 * be lost. Only offers made by `purchase` have a price. The last one asks for 2.5 units in its
 * request but names no price.
 */
export const offers: Offer[] = [
  {
    ...purchase('Coffee', 1),
    description: 'Freshly made, with milk',
    picture: coffee,
    color: '#d0653b',
    thanks: 'Paid. Enjoy your coffee!',
  },
  {
    ...purchase('A good book', 12),
    description: 'Used, with notes in the margins',
    picture: book,
    color: '#2d9a68',
    thanks: 'Paid. Have a good read!',
  },
  {
    title: 'Sign in',
    description: 'Shows who you are and costs nothing',
    picture: user,
    color: '#3767ce',
    request: { request_json: {}, tx_type: 'SignIn' },
    thanks: 'Hello! You are signed in.',
  },
  {
    title: 'Hold dollars',
    description: 'Lets your account take those of Demo Bank',
    picture: coins,
    color: '#c4861a',
    request: {
      request_json: {
        TransactionType: 'TrustSet',
        LimitAmount: { currency: 'USD', issuer: bank.address, value: '1000000' },
        Flags: 131_072,
      },
    },
    thanks: 'Done. Your account can hold dollars now.',
  },
  {
    title: 'Anything else',
    description: 'Write the transaction yourself',
    picture: pen,
    color: '#7b4eb8',
    request: {
      request_json: {
        TransactionType: 'Payment',
        Destination: shop.address,
        Amount: '2500000',
        Memos: [{ Memo: { MemoData: '48656C6C6F' } }],
      },
    },
    thanks: 'Done.',
    isOwn: true,
  },
];

export function renderShop({ ledger, appOrigin }: State): Page {
  // Without a ledger, `faucetUrl` is undefined and JSON leaves the member out, so the script must
  // cope with its absence.
  const data = { offers, appUrl: appOrigin, openAppUrl: appOrigin + openAppPath, faucetUrl: ledger?.faucetUrl };
  // Only the first logo comment in the page is replaced, and the SVG goes in as markup. The
  // pictures in `data` contain tags as well, but renderPage in frame.ts writes each "<" there as
  // an escape, so they can't end the script element that holds them.
  return { title: shop.name, body: body.replace('<!-- logo -->', logo), style, script, data };
}

/**
 * The pictures of the sandbox's own accounts. All others are drawn from their address.
 */
import { accounts } from '../../fixtures/accounts';

const white = 'fill="none" stroke="#fff" stroke-width="6" stroke-linecap="round" stroke-linejoin="round"';
const ground = (color: string) => `<rect width="100" height="100" fill="${color}"/>`;

/** Draws a head and shoulders. */
const person = (backdrop: string, skin: string, shirt: string, hair: string) =>
  `${ground(backdrop)}<path d="M14 100a36 32 0 0 1 72 0z" fill="${shirt}"/>` +
  `<rect x="42" y="54" width="16" height="20" rx="8" fill="${skin}"/><circle cx="50" cy="44" r="19" fill="${skin}"/>${hair}`;

const coin = (rim: string, face: string, sign: string) =>
  `${ground(rim)}<circle cx="50" cy="50" r="40" fill="${face}"/>${sign}`;

const bank = `${ground('#17456b')}<path ${white} d="M22 42 50 24l28 18zM30 50v20M43 50v20M57 50v20M70 50v20M22 78h56"/>`;

const mint =
  `${ground('#7a5a12')}<ellipse cx="50" cy="70" rx="26" ry="10" fill="#d9a11e"/>` +
  '<ellipse cx="50" cy="57" rx="26" ry="10" fill="#eebd45"/><ellipse cx="50" cy="44" rx="26" ry="10" fill="#ffe08a"/>' +
  '<path d="M24 44v26M76 44v26" stroke="#d9a11e" stroke-width="2"/>';

const shop = `${ground('#a8452c')}<path ${white} d="M26 40h42v20a15 15 0 0 1-15 15H41a15 15 0 0 1-15-15zM68 45h5a8 8 0 0 1 0 17h-6M38 30v-6M50 30v-6"/>`;

const exchange = `${ground('#3c4a9e')}<path ${white} d="M26 40h46L60 28M74 60H28l12 12"/>`;
const maker = `${ground('#2c6e63')}<path ${white} d="M24 70 42 50l12 12 24-30M62 32h16v16"/>`;

const aliceHair = '<path d="M29 62V42a21 21 0 0 1 42 0v20q-8-4-8-22-14-1-20-9-3 24-14 31z" fill="#5a2d1a"/>';
const bobHair = '<path d="M30 42a20 20 0 0 1 40 0q-6-8-20-8t-20 8z" fill="#23242c"/>';

export const portraits: Record<string, string> = {
  [accounts.bank.address]: bank,
  [accounts.mint.address]: mint,
  [accounts.shop.address]: shop,
  [accounts.exchange.address]: exchange,
  [accounts.maker.address]: maker,
  [accounts.alice.address]: person('#f6d7c3', '#f2b48f', '#c2456b', aliceHair),
  [accounts.bob.address]: person('#cfe3f2', '#b97a54', '#2f6fae', bobHair),
};

/** Pictures that replace the letter or text of a tile. */
export const signs: Record<string, string> = {
  'Demo shop': shop,
  G: coin('#c98f12', '#f4c443', '<path d="M30 62h40l-7-22H37z" fill="#fff3c4"/>'),
  S: coin('#8a93a6', '#c9d0dc', '<path d="M30 62h40l-7-22H37z" fill="#fff"/>'),
};

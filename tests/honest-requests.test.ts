/**
 * Requests that honest shops and friends send every day. People read what they are about and nothing that frightens
 * them, answer no question but that for the passcode, and can sign.
 */
import { expect, test } from 'vitest';
import { dayjs } from '#/base/localize/dates';
import { HexEncoding } from '#/base/strings';
import { accounts } from '../sandbox/fixtures/accounts';
import { unixTime } from '../sandbox/ledger/time';
import { validate } from '../sandbox/ledger/transactions/testing';
import { addAccount } from './support/accounts';
import { openBrowser } from './support/browser';
import { serveInside } from './support/inside';
import { passcode } from './support/new-user';
import { openRequest, shown, walletsOnNewLedgers } from './support/sign-examples';
import { confirmReview, slideToAccept } from './support/sign-review';

/**
 * All requests run in one wallet, on the ledgers of this one app.
 */
const app = serveInside();
const open = walletsOnNewLedgers(app, openBrowser());
const { alice, bob, bank, exchange, shop } = accounts;

/**
 * The data is hexadecimal, as the ledger demands, and people must read it as “Thank you”.
 */
const memo = { Memo: { MemoData: '5468616E6B20796F75' } };
/**
 * The ledger counts seconds from the start of 2000, so `unixTime` has to convert this before it
 * can be formatted. The request and the expected text share the constant.
 */
const FinishAfter = 900_000_000;
const pounds = { currency: 'GBP', issuer: bank.address, value: '1000' };

/**
 * The type is required because the test chooses the way of signing by it. The other members differ
 * from request to request.
 */
interface Request {
  TransactionType: string;
  [member: string]: unknown;
}

/** The members of each request, what people read between the signer and the fee, and the question for the passcode. */
const requests = (NFTokenID: string): [request: Request, read: string, asked: string][] => [
  [
    { TransactionType: 'Payment', Destination: shop.address, DestinationTag: 12, Amount: '4200000' },
    `To Verified Demo Shop ${shop.address} Destination tag: 12 Amount 4.2 XRP`,
    'Payment: 4.2 XRP · Demo Shop',
  ],
  [
    { TransactionType: 'Payment', Destination: bob.address, Amount: '5000000', Memos: [memo] },
    `To Bob ${bob.address} Amount 5 XRP Memo Thank you`,
    'Payment: 5 XRP · Bob',
  ],
  [
    { TransactionType: 'Payment', Destination: exchange.address, DestinationTag: 7001, Amount: '25000000' },
    `To Verified Demo Exchange ${exchange.address} Destination tag: 7001 Amount 25 XRP`,
    'Payment: 25 XRP · Demo Exchange',
  ],
  [
    { TransactionType: 'NFTokenCreateOffer', NFTokenID, Amount: '30000000', Flags: 1 },
    `In exchange for 30 XRP NFT Sea glass ${NFTokenID} Flags tfSellToken`,
    'Create NFT offer: In exchange for 30 XRP',
  ],
  [
    { TransactionType: 'TrustSet', LimitAmount: pounds, Flags: 0x20000 },
    `Issuer Verified Demo Bank ${bank.address} Token GBP Issuer fee 0.2% Balance limit 1,000 Flags tfSetNoRipple`,
    'Added a token (TrustLine): Demo Bank',
  ],
  [{ TransactionType: 'SignIn' }, '', 'Sign In: “Demo Shop”'],
  [
    { TransactionType: 'EscrowCreate', Destination: bob.address, Amount: '5000000', FinishAfter },
    `To Bob ${bob.address} Amount 5 XRP Finish After ${dayjs(unixTime(FinishAfter)).format('lll')} Cancel After Never`,
    'Create escrow: 5 XRP · Bob',
  ],
  [
    { TransactionType: 'AccountSet', Domain: '6578616D706C652E636F6D' },
    'Domain example.com',
    'Update account settings',
  ],
  [{ TransactionType: 'TicketCreate', TicketCount: 1 }, 'Ticket Count 1', 'Create ticket'],
  [
    { TransactionType: 'CheckCreate', Destination: bob.address, SendMax: '5000000' },
    `To Bob ${bob.address} Amount 5 XRP Expires Never`,
    'Create check: 5 XRP · Bob',
  ],
];

test('honest requests read plainly, and bring no question but that for the passcode', async () => {
  const page = await open({ permissions: ['notifications'] });
  await addAccount(page, alice);
  const URI = HexEncoding.toHex('https://art.example/sea-glass').toUpperCase();
  const picture = { TransactionType: 'NFTokenMint', NFTokenTaxon: 1, Flags: 8, URI } as const;
  // The NFT is minted first because the sell offer among the requests must name an existing one.
  // Its id is known only from the result of the transaction.
  const { meta } = validate(app.ledger.node.ledger(), alice, picture);
  // Native amounts in the requests are in drops, a millionth of an XRP each, so 4200000 must be
  // read as 4.2 XRP.
  for (const [request_json, expected, asked] of requests(String(meta.nftoken_id))) {
    const { reports } = await openRequest(app, page, { request_json });
    const read = async () => {
      const text = (await shown(page, 'review-transaction-modal').innerText()).replace(/\s+/g, ' ');
      // What counts lies between the signer's address and the fees, or the slider if there are no
      // fees. While the address isn't drawn yet the result is undefined, and the poll below tries
      // again.
      const told = text.split(alice.address)[1]?.split(/Ledger & Service Fees|Slide to accept/)[0];
      // Prices and balances are no part of the request.
      return told
        ?.replace(/~ [\d.]+ USD|Available: [\d,.]+ XRP/g, '')
        .replace(/\s+/g, ' ')
        .trim();
    };
    await expect.poll(read).toBe(expected);
    await slideToAccept(page);
    // The marks that isolate a name's direction are invisible, so they are removed before the
    // comparison.
    await expect
      .poll(async () => (await shown(page, 'purpose').innerText()).replace(/[\u2068\u2069]/g, ''))
      .toBe(asked);
    // Signing in ends here with the passcode and a button that closes the outcome. The other
    // requests go through `confirmReview`, which is given the ledger.
    if (request_json.TransactionType === 'SignIn') {
      await page.keyboard.type(passcode);
      await shown(page, 'outcome-signed').waitFor();
      await shown(page, 'outcome-button').click();
    } else {
      await confirmReview(page, app.ledger);
    }
    // The signature may reach the requester after the screen has changed. Waiting for it also
    // keeps the next request from starting too early.
    await expect.poll(() => reports[0]?.signed_blob).toBeDefined();
  }
});

/**
 * Transactions that move money, from the request to the list of events. What people read, what they are asked, what the
 * ledger does and what people are told afterwards must be the same amount, for the same recipient.
 */
import { expect, test } from 'vitest';
import { accounts, type KnownAccount } from '../sandbox/fixtures/accounts';
import { checkKey, nftOfferKey, uriTokenKey } from '../sandbox/ledger/keys';
import type { Ledger } from '../sandbox/ledger/ledger';
import type { Draft } from '../sandbox/ledger/signer';
import { dollars } from '../sandbox/ledger/transactions/examples/example';
import { add, balancesIn, differenceOf, send, told, validate } from '../sandbox/ledger/transactions/testing';
import { addAccount } from './support/accounts';
import { openBrowser } from './support/browser';
import { serveInside } from './support/inside';
import { openRequest, shown, walletsOnNewLedgers } from './support/sign-examples';
import { acceptReview, confirmReview } from './support/sign-review';

const app = serveInside();
const open = walletsOnNewLedgers(app, openBrowser());
const { alice, bob, mint, shop } = accounts;
const [sells, transferable, partial] = [1, 8, 0x00020000];

/**
 * One row of the tables below. Alice signs what `request` returns. `request` may also send
 * transactions of its own, because the balances for `moved` are read only after it has run.
 */
interface Road {
  request: (ledger: Ledger) => Draft;
  /** What the review says, beside the names and amounts in `asked`. */
  read?: string[];
  /** What the question for the passcode says. */
  asked: string;
  /** What the ledger moves, without the network's fee. */
  moved: string[];
  /** The amounts in the details of the event. */
  told: string;
}

/**
 * The token ID comes from the metadata of the validated mint. TransferFee counts thousandths of a
 * percent, so 10_000 means 10%; without it the token has no fee.
 */
function mintFor(ledger: Ledger, owner: KnownAccount, TransferFee?: number): string {
  const draft = { TransactionType: 'NFTokenMint', NFTokenTaxon: 1, Flags: transferable, TransferFee } as const;
  return String(validate(ledger, owner, draft).meta.nftoken_id);
}

/**
 * `send` returns the sequence of the new transaction, and the key of an offer is derived from its
 * owner and that sequence. `more` makes the offer a sale through Flags, or a bid, which must name
 * the Owner of the token.
 */
function offer(ledger: Ledger, owner: KnownAccount, NFTokenID: string, Amount: string, more: object): string {
  const draft = { TransactionType: 'NFTokenCreateOffer', NFTokenID, Amount, ...more } as const;
  return nftOfferKey(owner.address, send(ledger, owner, draft));
}

const onLedger: Road[] = [
  {
    // A tag of 0 is a real tag, so it must be shown and signed and not be taken for a missing one.
    // The amount uses all six decimals: 1234567 drops are 1.234567 XRP.
    request: () => ({
      TransactionType: 'Payment',
      Destination: shop.address,
      DestinationTag: 0,
      InvoiceID: 'AB'.repeat(32),
      Amount: '1234567',
    }),
    read: ['Destination tag: 0', 'AB'.repeat(32)],
    asked: 'Payment: 1.234567 XRP · Demo Shop',
    moved: ['alice -1.234567 XRP', 'shop +1.234567 XRP'],
    told: '-1.234567 XRP',
  },
  {
    // The bank takes 0.2% on top of what arrives: 5 × 1.002 = 5.01 USD leave Alice, and the
    // question names the 5 USD that Bob gets.
    request: () => ({
      TransactionType: 'Payment',
      Destination: bob.address,
      Amount: dollars('5'),
      SendMax: dollars('5.01'),
    }),
    read: ['5.01 USD', '0.2%'],
    asked: 'Payment: 5 USD · Bob',
    moved: ['alice -5.01 USD', 'bank +0.01 USD', 'bob +5 USD'],
    told: '-5.01 USD',
  },
  {
    // With the partial flag, Amount is only an upper limit, so the question names SendMax instead.
    // Bob gets 60 / 1.002 = 59.88023952 USD, which is above DeliverMin, and the bank keeps the
    // other 0.11976048.
    request: () => ({
      TransactionType: 'Payment',
      Destination: bob.address,
      Amount: dollars('100'),
      SendMax: dollars('60'),
      DeliverMin: dollars('50'),
      Flags: partial,
    }),
    read: ['100 USD', '50 USD'],
    asked: 'Payment: Send at most 60 USD · Bob',
    moved: ['alice -60 USD', 'bank +0.11976048 USD', 'bob +59.88023952 USD'],
    told: '-60 USD',
  },
  {
    request(ledger) {
      const check = { TransactionType: 'CheckCreate', Destination: alice.address, SendMax: '9000000' } as const;
      const CheckID = checkKey(bob.address, send(ledger, bob, check));
      return { TransactionType: 'CheckCash', CheckID, Amount: '4000000' };
    },
    read: ['9 XRP'],
    asked: 'Cash check: 4 XRP',
    moved: ['alice +4 XRP', 'bob -4 XRP'],
    told: '4 XRP',
  },
  {
    request(ledger) {
      const FinishAfter = ledger.last.closeTime + 1;
      const escrow = { TransactionType: 'EscrowCreate', Destination: bob.address, Amount: '7000000' } as const;
      // Creating the escrow takes the 7 XRP from Alice before the balances are read, so `moved`
      // has only Bob's side. The tag is in the escrow and not in the EscrowFinish, so the wallet
      // must look it up.
      const OfferSequence = send(ledger, alice, { ...escrow, DestinationTag: 12, FinishAfter });
      // An escrow can be finished only after its FinishAfter has passed, so the ledger closes one
      // second later than that.
      ledger.close(FinishAfter + 1);
      return { TransactionType: 'EscrowFinish', Owner: alice.address, OfferSequence };
    },
    read: ['Destination tag: 12'],
    asked: 'Finish escrow: 7 XRP · Bob',
    moved: ['bob +7 XRP'],
    told: '7 XRP',
  },
  {
    request: (ledger) => ({
      TransactionType: 'NFTokenAcceptOffer',
      NFTokenSellOffer: offer(ledger, bob, mintFor(ledger, bob), '5000000', { Flags: sells }),
    }),
    asked: 'Accept NFT offer: Send 5 XRP · Bob',
    moved: ['alice -5 XRP', 'bob +5 XRP'],
    told: '-5 XRP',
  },
  {
    request(ledger) {
      // The minter gets its transfer fee when Alice sells the token on: 10% of 10 XRP is 1 XRP,
      // and 9 XRP are left for her.
      const NFTokenID = mintFor(ledger, mint, 10_000);
      const gift = offer(ledger, mint, NFTokenID, '0', { Flags: sells });
      send(ledger, alice, { TransactionType: 'NFTokenAcceptOffer', NFTokenSellOffer: gift });
      const NFTokenBuyOffer = offer(ledger, bob, NFTokenID, '10000000', { Owner: alice.address });
      return { TransactionType: 'NFTokenAcceptOffer', NFTokenBuyOffer };
    },
    read: ['Transfer fee\n10%'],
    asked: 'Accept NFT offer: In exchange for 10 XRP',
    moved: ['alice +9 XRP', 'bob -10 XRP', 'mint +1 XRP'],
    told: '9 XRP',
  },
];

/**
 * In `moved`, the native currency is called XRP on this network too, while the wallet must call it
 * XAH.
 */
const withHooks: Road[] = [
  {
    request: () => ({
      TransactionType: 'Remit',
      Destination: shop.address,
      Amounts: ['3000000', dollars('15')].map((Amount) => ({ AmountEntry: { Amount } })),
    }),
    asked: 'Remit: 3 XAH · 15 USD · Demo Shop',
    moved: ['alice -15.03 USD', 'alice -3 XRP', 'bank +0.03 USD', 'shop +15 USD', 'shop +3 XRP'],
    told: '-3 XAH\n-15.03 USD',
  },
  {
    request(ledger) {
      const URITokenID = uriTokenKey(shop.address, '03');
      send(ledger, shop, { TransactionType: 'URITokenMint', URI: '03' });
      send(ledger, shop, { TransactionType: 'URITokenCreateSellOffer', URITokenID, Amount: '4000000' });
      return { TransactionType: 'URITokenBuy', URITokenID, Amount: '4000000' };
    },
    asked: 'Buy URI Token: 4 XAH · Demo Shop',
    moved: ['alice -4 XRP', 'shop +4 XRP'],
    told: '-4 XAH',
  },
];

test.each([
  ['MAINNET', onLedger],
  ['XAHAU', withHooks],
])('on %s, the amount and the recipient stay the same from the request to the event', async (network, roads) => {
  const page = await open({ permissions: ['notifications'] });
  await addAccount(page, alice);
  await page.evaluate(async (key) => {
    const { NetworkRepository, NetworkService } = window.inside;
    const chosen = NetworkRepository.findOne({ key });
    if (chosen) await NetworkService.switchNetwork(chosen);
  }, network);
  const ledger = app.ledger.node.ledger(network);
  for (const { request, read = [], asked, moved, told: event } of roads) {
    const request_json = request(ledger);
    app.ledger.node.closeLedger(network);
    const before = balancesIn(ledger);
    const { text, reports } = await openRequest(app, page, { request_json, force_network: network });
    // The question names what the review has shown.
    const named = asked.split(': ')[1]?.split(' · ') ?? [];
    // 'Payment: 5 USD · Bob' gives the parts '5 USD' and 'Bob'. Line breaks count as spaces here,
    // but not for `read`, where the row 'Transfer fee' needs its break.
    for (const part of named) expect(text.replaceAll('\n', ' ')).toContain(part);
    for (const part of read) expect(text).toContain(part);
    await acceptReview(page);
    expect((await shown(page, 'purpose').innerText()).replace(/[\u2068\u2069]/g, '')).toBe(asked);
    await confirmReview(page, app.ledger);

    // The backend may get the report after the ledger has the transaction.
    await expect.poll(() => reports[0]?.tx_id).toBeDefined();
    const hash = String(reports[0]?.tx_id);
    const { tx } = ledger.transactions.get(hash) ?? {};
    // Each requested field must have reached the ledger unchanged; fields that are added for
    // signing, such as Fee, are ignored.
    expect(tx).toMatchObject(request_json);
    const after = balancesIn(ledger);
    // Alice has also paid the network's fee, which `moved` leaves out. Adding it back, converted
    // from drops to XRP, leaves only what the transaction itself moved.
    add(after, alice.address, 'XRP', String(Number(tx?.Fee) / 1_000_000));
    expect(told(differenceOf(before, after))).toEqual(moved);

    await shown(page, 'tab-Events').click();
    await page.getByTestId(`event-${hash}`).click();
    // An NFT stands above its price.
    const amounts = async () => `\n${await shown(page, 'event-amounts').innerText()}`.replaceAll('\u00a0', ' ');
    // The line break before the amount ties it to the start of a line. Otherwise '4 XRP' would
    // also be found in '-4 XRP', and a wrong sign would go unnoticed.
    await expect.poll(amounts).toContain(`\n${event}`);
    await shown(page, 'transaction-details-view').getByRole('button', { name: 'Back' }).click();
    await shown(page, 'tab-Home').click();
  }
});

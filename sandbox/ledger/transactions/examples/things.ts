/*
 * Lists example transactions for NFTs and price oracles. Most NFT examples call mintFor to get a
 * token of their own, and build offers on it whose keys come from the sender and the sequence
 * number that send returns. The oracle examples share one oracle: OracleDelete removes document 7,
 * which OracleSet has stored, so it must come later.
 */
import { accounts, type KnownAccount } from '../../../fixtures/accounts';
import { nftOfferKey } from '../../keys';
import type { Ledger } from '../../ledger';
import { textHex } from '../../seed/things';
import { unixTime } from '../../time';
import { send, validate } from '../testing';
import type { Example } from './example';

const { alice, bob, mint, shop } = accounts;
/**
 * The first and last are flags for minting, and the middle one marks an offer as a sale.
 */
const [transferable, sells, mutable] = [8, 1, 16];

/**
 * Mints a token that its owner has also issued, and reads the ID from the metadata. The fields in
 * more come last and replace the defaults, so a caller who passes Flags must repeat transferable
 * if it is wanted.
 */
function mintFor(ledger: Ledger, owner: KnownAccount, more = {}): string {
  const { meta } = validate(ledger, owner, {
    TransactionType: 'NFTokenMint',
    NFTokenTaxon: 1,
    Flags: transferable,
    ...more,
  });
  return String(meta.nftoken_id);
}

/** Prices are written in hexadecimal. */
const prices = {
  OracleDocumentID: 7,
  Provider: textHex('Demo prices'),
  AssetClass: textHex('currency'),
  PriceDataSeries: [
    { PriceData: { BaseAsset: 'XRP', QuoteAsset: 'USD', AssetPrice: '00000000000002E4', Scale: 3 } },
    { PriceData: { BaseAsset: 'BTC', QuoteAsset: 'EUR', AssetPrice: '0000000000000064', Scale: 2 } },
  ],
};

/**
 * The price 2E4 is 740 in decimal, and with a scale of 3 it means 0.74 USD. LastUpdateTime counts
 * seconds, so the milliseconds from unixTime are divided by 1000.
 */
export const things: Example[] = [
  [
    'NFTokenMint',
    '',
    () => [shop, { NFTokenTaxon: 7, URI: 'AB' }],
    { entries: ['+NFTokenPage'], account: { MintedNFTokens: 1 } },
  ],
  ['NFTokenBurn', '', (ledger) => [mint, { NFTokenID: mintFor(ledger, mint) }], { entries: ['-NFTokenPage'] }],
  [
    'NFTokenCreateOffer',
    'to buy',
    (ledger) => [bob, { NFTokenID: mintFor(ledger, alice), Owner: alice.address, Amount: '1000000' }],
    { entries: ['+NFTokenOffer'] },
  ],
  [
    'NFTokenCancelOffer',
    '',
    (ledger) => {
      const offer = {
        TransactionType: 'NFTokenCreateOffer',
        NFTokenID: mintFor(ledger, alice),
        Amount: '1',
        Flags: sells,
      };
      return [alice, { NFTokenOffers: [nftOfferKey(alice.address, send(ledger, alice, offer))] }];
    },
    { entries: ['-NFTokenOffer'] },
  ],
  [
    'NFTokenAcceptOffer',
    'at second hand, with a fee for the issuer',
    (ledger) => {
      // The fee is 10,000 of 100,000, or 10 %. Of bob's 5 XRP, 0.5 therefore go to mint and 4.5 to
      // alice.
      const NFTokenID = mintFor(ledger, mint, { TransferFee: 10_000 });
      const sale = { TransactionType: 'NFTokenCreateOffer', NFTokenID, Flags: sells };
      // A price of zero gives the token away, which only offers to sell may do.
      const first = nftOfferKey(mint.address, send(ledger, mint, { ...sale, Amount: '0' }));
      // Alice must own the token before she can offer it. A sale by mint itself would bear no fee,
      // as trades with the issuer are exempt.
      send(ledger, alice, { TransactionType: 'NFTokenAcceptOffer', NFTokenSellOffer: first });
      return [
        bob,
        { NFTokenSellOffer: nftOfferKey(alice.address, send(ledger, alice, { ...sale, Amount: '5000000' })) },
      ];
    },
    { moves: ['alice +4.5 XRP', 'bob -5 XRP', 'mint +0.5 XRP'], entries: ['-NFTokenOffer'] },
  ],
  [
    'NFTokenModify',
    '',
    (ledger) => {
      // Without the mutable flag, the ledger wouldn't let the issuer change the URI later.
      const NFTokenID = mintFor(ledger, mint, { Flags: transferable | mutable });
      return [mint, { NFTokenID, URI: textHex('https://art.example/new') }];
    },
    {},
  ],
  [
    'OracleSet',
    '',
    (ledger) => [shop, { ...prices, LastUpdateTime: unixTime(ledger.last.closeTime) / 1000 }],
    { entries: ['+Oracle'] },
  ],
  ['OracleDelete', '', () => [shop, { OracleDocumentID: 7 }], { entries: ['-Oracle'] }],
];

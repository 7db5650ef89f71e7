/*
 * Lists transactions for networks with hooks, with the effects that they must have. The function
 * in each row returns the sender and the members of the transaction. Where a token is needed, it
 * first sends other transactions to the same ledger, which mint the token or offer it for sale.
 */
import { accounts, type KnownAccount } from '../../../fixtures/accounts';
import { accountKey, uriTokenKey } from '../../keys';
import type { Ledger } from '../../ledger';
import { textHex } from '../../seed/things';
import { send } from '../testing';
import { dollars, type Example } from './example';

const { alice, bob, genesis, shop } = accounts;

/**
 * Works out the key from the owner and the URI, just as the ledger entry is found later. Each
 * example uses a URI of its own, because the same one would lead to the same key again.
 */
function mintURI(ledger: Ledger, owner: KnownAccount, URI: string): string {
  send(ledger, owner, { TransactionType: 'URITokenMint', URI });
  return uriTokenKey(owner.address, URI);
}

/** Only networks with hooks have these types. */
export const hooks: Example[] = [
  ['URITokenMint', '', () => [shop, { URI: 'AB' }], { entries: ['+URIToken'], account: { OwnerCount: 3 } }],
  ['URITokenBurn', '', (ledger) => [shop, { URITokenID: mintURI(ledger, shop, 'CD') }], { entries: ['-URIToken'] }],
  ['URITokenCreateSellOffer', '', (ledger) => [shop, { URITokenID: mintURI(ledger, shop, '01'), Amount: '5' }], {}],
  ['URITokenCancelSellOffer', '', (ledger) => [shop, { URITokenID: mintURI(ledger, shop, '02') }], {}],
  [
    'URITokenBuy',
    '',
    (ledger) => {
      const URITokenID = mintURI(ledger, shop, '03');
      // The sale has to be offered before `bob` can buy. Both sides name 4,000,000 drops, the 4
      // XRP in `moves`.
      send(ledger, shop, { TransactionType: 'URITokenCreateSellOffer', URITokenID, Amount: '4000000' });
      return [bob, { URITokenID, Amount: '4000000' }];
    },
    { moves: ['bob -4 XRP', 'shop +4 XRP'] },
  ],
  [
    'Remit',
    '',
    (ledger) => {
      // The issuer's fee comes on top of the dollars: 15 arrive, 15.03 leave, and the bank gains
      // the 0.03.
      const Amounts = ['3000000', dollars('15')].map((Amount) => ({ AmountEntry: { Amount } }));
      // This token is minted during the preparation, so the transaction itself adds only the one
      // with the URI '05'.
      const URITokenIDs = [mintURI(ledger, alice, '04')];
      return [alice, { Destination: shop.address, Amounts, URITokenIDs, MintURIToken: { URI: '05' } }];
    },
    {
      moves: ['alice -3.4 XRP', 'alice -15.03 USD', 'bank +0.03 USD', 'shop +3.4 XRP', 'shop +15 USD'],
      entries: ['+URIToken'],
    },
  ],
  [
    'SetRemarks',
    '',
    () => {
      const Remark = { RemarkName: textHex('opening hours'), RemarkValue: textHex('9 to 5') };
      return [shop, { ObjectID: accountKey(shop.address), Remarks: [{ Remark }] }];
    },
    {},
  ],
  [
    'SetHook',
    '',
    () => {
      const Hook = {
        CreateCode: '0061736D',
        HookOn: 'FF'.repeat(32),
        HookNamespace: 'AB'.repeat(32),
        HookApiVersion: 0,
      };
      return [bob, { Hooks: [{ Hook }] }];
    },
    { entries: ['+Hook'] },
  ],
  ['ClaimReward', '', () => [bob, { Issuer: genesis.address }], { account: { RewardAccumulator: '0' } }],
  ['Invoke', '', () => [alice, { Blob: 'AB' }], {}],
];

/**
 * Tokens of which each is the only one of its kind, credentials, remarks, and what only networks with hooks know.
 */
import { Localize } from '#/base/localize';
import type { ClaimReward, Import, Invoke } from '#/ledger/model/transactions/hooks';
import type * as offers from '#/ledger/model/transactions/nftoken-offers';
import type * as nfts from '#/ledger/model/transactions/nftokens';
import type * as plain from '#/ledger/model/transactions/plain';
import type { Remit } from '#/ledger/model/transactions/remit';
import type * as uriTokens from '#/ledger/model/transactions/uri-tokens';
import {
  account,
  amount,
  box,
  chips,
  date,
  list,
  percent,
  price,
  type Row,
  type Rows,
  required,
  text,
} from '#/screens/review/templates/rows';

const nft = (id: string | undefined): Row | undefined =>
  id ? { kind: 'nft', caption: Localize.t('global.nft'), id } : undefined;

const uriToken = (id: string | undefined, warnsOfBurning = false): Row | undefined =>
  id ? { kind: 'uriToken', caption: Localize.t('global.uritoken'), id, warnsOfBurning } : undefined;

const accepted = (id: string | undefined): Row | undefined =>
  id ? { kind: 'offer', type: 'NFTokenOffer', id, isOpen: true, mustBeSeen: true } : undefined;

const blob = (value: string | undefined) =>
  text('global.blob', value, { copied: Localize.t('payload.blobCopiedToClipboard') });

export const thingRows = {
  NFTokenMint: (item: nfts.NFTokenMint): Rows => [
    account('global.destination', item.Destination),
    price('global.amount', item.Amount),
    date('global.expireAfter', item.Expiration),
    account('global.issuer', item.Issuer),
    text('global.tokenTaxon', item.NFTokenTaxon),
    text('global.uri', item.URI),
    percent('global.transferFee', item.TransferFee),
  ],

  NFTokenModify: ({ Owner, NFTokenID, URI }: nfts.NFTokenModify): Rows => [
    account('global.owner', Owner),
    nft(NFTokenID),
    text('global.uri', URI),
  ],

  NFTokenBurn: ({ NFTokenID, Owner }: nfts.NFTokenBurn): Rows => [nft(NFTokenID), account('global.owner', Owner)],

  NFTokenCreateOffer: (item: offers.NFTokenCreateOffer): Rows => [
    account('global.destination', item.Destination),
    account('global.owner', item.Owner),
    price('global.amount', item.Amount),
    nft(item.NFTokenID),
    date('global.expireAfter', item.Expiration),
  ],

  NFTokenCancelOffer: ({ NFTokenOffers = [] }: offers.NFTokenCancelOffer): Rows =>
    list(
      'global.tokenOffers',
      NFTokenOffers.map((id) => ({
        kind: 'offer',
        type: 'NFTokenOffer',
        id: String(id),
        isOpen: NFTokenOffers.length === 1,
      })),
    ),

  NFTokenAcceptOffer: (item: offers.NFTokenAcceptOffer): Rows => [
    ...list('global.sellOffer', [accepted(item.NFTokenSellOffer)]),
    ...list('global.buyOffer', [accepted(item.NFTokenBuyOffer)]),
    price('global.brokerFee', item.NFTokenBrokerFee),
  ],

  URITokenMint: ({ URI, Digest, Amount, Destination }: uriTokens.URITokenMint): Rows => [
    text('global.uri', URI),
    text('global.digest', Digest),
    price('global.amount', Amount),
    account('global.destination', Destination),
  ],

  URITokenBurn: ({ URITokenID }: uriTokens.URITokenBurn): Rows => [uriToken(URITokenID)],

  URITokenBuy: ({ URITokenID, Amount }: uriTokens.URITokenBuy): Rows => [
    uriToken(URITokenID, true),
    required('Amount', amount('global.amount', Amount)),
  ],

  URITokenCreateSellOffer: ({ URITokenID, Destination, Amount }: uriTokens.URITokenCreateSellOffer): Rows => [
    uriToken(URITokenID),
    account('global.destination', Destination),
    price('global.amount', Amount),
  ],

  URITokenCancelSellOffer: ({ URITokenID }: uriTokens.URITokenCancelSellOffer): Rows =>
    list('global.uriTokenOffer', [
      URITokenID ? { kind: 'offer', type: 'URIToken', id: URITokenID, isOpen: true } : undefined,
    ]),

  Remit: (item: Remit): Rows => {
    const { URI, Digest, Flags } = Object(item.MintURIToken);
    return [
      account('global.destination', item.Destination, item.DestinationTag),
      ...list(
        'events.amounts',
        item.Amounts?.map((each) => amount('events.amounts', each)),
      ),
      ...list(
        'events.uriTokenIDs',
        item.URITokenIDs?.map((id) => text('events.uriTokenIDs', String(id))),
      ),
      ...list('events.mintURIToken', [
        item.MintURIToken && box([text('global.uri', URI), text('global.digest', Digest), text('global.flags', Flags)]),
      ]),
      blob(item.Blob),
      account('global.inform', item.Inform),
      text('global.invoiceID', item.InvoiceID),
    ];
  },

  SetHook: (_: plain.SetHook): Rows => [{ kind: 'hooks' }],

  Invoke: ({ Blob, Destination, InvoiceID }: Invoke): Rows => [
    text('global.blob', Blob),
    account('global.destination', Destination),
    text('global.invoiceID', InvoiceID || undefined),
  ],

  ClaimReward: ({ Issuer }: ClaimReward): Rows => [account('global.issuer', Issuer)],

  Import: ({ Blob, Issuer }: Import): Rows => [blob(Blob), account('global.issuer', Issuer)],

  CredentialCreate: ({ Subject, CredentialType, URI, Expiration }: plain.CredentialCreate): Rows => [
    account('global.subject', Subject),
    text('global.credentialType', CredentialType || undefined),
    text('global.uri', URI || undefined),
    date('global.expireAfter', Expiration),
  ],

  CredentialAccept: ({ Issuer, CredentialType }: plain.CredentialAccept): Rows => [
    account('global.issuer', Issuer),
    text('global.credentialType', CredentialType || undefined),
  ],

  CredentialDelete: ({ Subject, Issuer, CredentialType }: plain.CredentialDelete): Rows => [
    account('global.subject', Subject),
    account('global.issuer', Issuer),
    text('global.credentialType', CredentialType || undefined),
  ],

  SetRemarks: ({ ObjectID, Remarks }: plain.SetRemarks): Rows => [
    text('global.objectID', ObjectID),
    ...list(
      'global.remarks',
      Remarks?.map(({ RemarkName, RemarkValue, Flags }) => {
        const names = Object.entries(Object(Flags)).flatMap(([name, isSet]) => (isSet ? [name] : []));
        return chips([RemarkName, RemarkValue, ...names]);
      }),
    ),
  ],
};

/**
 * Tells who gets something by the signature of a transaction: money, tokens and things, or a right over the account.
 * People are warned of them before they sign, and read beside the passcode who it is.
 */
import { numberOf, recordOf, recordsOf, textOf } from '#/base/unknown';
import { needed } from '#/base/within';
import { LedgerService } from '#/ledger/network/ledger-service';
import type { BaseTransaction } from './transaction';
import type { DepositPreauth, SetRegularKey } from './transactions/account-keys';
import type { AccountSet } from './transactions/account-set';
import { type EscrowFinish, escrowIdOf } from './transactions/escrows';
import type { NFTokenAcceptOffer, NFTokenCreateOffer } from './transactions/nftoken-offers';
import type { CredentialCreate, SetHook, SignerListSet } from './transactions/plain';
import type { TrustSet } from './transactions/trust-set';
import type { URITokenBuy } from './transactions/uri-tokens';
import type { FallbackTypes, PseudoTransactionTypes, TransactionTypes } from './types';

export interface Receiver {
  address: string;
  tag?: number;
  /** "money" includes tokens. "thing": an NFT or a URI token. "key": may sign for the account. "right": any other right. */
  gets: 'money' | 'thing' | 'key' | 'right';
}

/** Somebody whom only an entry of the ledger names. */
interface Named extends Pick<Receiver, 'gets'> {
  /** The index of the entry. */
  index: string | undefined;
  member: 'Owner' | 'Destination';
}

/** Declared as a method, because only then can a row ask for the class of its type. */
type Row = { of(transaction: BaseTransaction): (Receiver | Named)[] }['of'];

const nobody: Row = () => [];

const each = (gets: Receiver['gets'], addresses: unknown[]): Receiver[] =>
  addresses.flatMap((address) => (address ? { address: String(address), gets } : []));

const payee: Row = ({ _tx: { Destination, DestinationTag } }) =>
  each('money', [Destination]).map((receiver) => ({ ...receiver, tag: numberOf(DestinationTag) }));

/** The only one who can accept the offer. */
const buyer: Row = ({ _tx }) => each('thing', [_tx.Destination]);

const payeeOfChannel: Row = ({ _tx }) => [{ gets: 'money', index: textOf(_tx.Channel), member: 'Destination' }];

/** The destination gets nothing, but its hooks run, and may answer. */
const called: Row = ({ _tx }) => each('right', [_tx.Destination]);

/**
 * Whoever trades with an order book or a pool deals with nobody in particular. Whoever may hold a token gets nothing
 * before it is paid. If a type is missing here, the compiler reports it.
 */
const rows: Readonly<Record<TransactionTypes | PseudoTransactionTypes | FallbackTypes, Row>> = {
  Payment: payee,
  TrustSet: ({ Swappable, Issuer }: TrustSet) => each('right', [Swappable && Issuer]),
  AccountDelete: payee,
  AccountSet: ({ NFTokenMinter }: AccountSet) => each('right', [NFTokenMinter]),
  OfferCreate: nobody,
  OfferCancel: nobody,
  EscrowCreate: payee,
  EscrowCancel: nobody,
  // Anybody can finish an escrow, but only its owner pays.
  EscrowFinish: (item: EscrowFinish) =>
    item.Owner === item.Account ? [{ gets: 'money', index: escrowIdOf(item), member: 'Destination' }] : [],
  SetRegularKey: ({ RegularKey }: SetRegularKey) => each('key', [RegularKey]),
  SignerListSet: ({ SignerEntries = [] }: SignerListSet) =>
    each(
      'key',
      SignerEntries.map(({ Account }) => Account),
    ),
  DepositPreauth: ({ Authorize, AuthorizeCredentials = [] }: DepositPreauth) =>
    each('right', [Authorize, ...AuthorizeCredentials.map(({ Issuer }) => Issuer)]),
  CheckCreate: payee,
  CheckCash: nobody,
  CheckCancel: nobody,
  TicketCreate: nobody,
  PaymentChannelCreate: payee,
  PaymentChannelClaim: payeeOfChannel,
  PaymentChannelFund: payeeOfChannel,
  NFTokenModify: nobody,
  NFTokenMint: buyer,
  NFTokenBurn: nobody,
  // The owner is paid for a bid, and so is a broker who accepts it.
  NFTokenCreateOffer: (item: NFTokenCreateOffer) =>
    item.isSellOffer ? buyer(item) : each('money', [item.Owner, item.Destination]),
  // A broker accepts one offer of each kind. He pays nobody, and the buyer gets the token.
  NFTokenAcceptOffer: ({ NFTokenSellOffer, NFTokenBuyOffer }: NFTokenAcceptOffer) => [
    NFTokenBuyOffer
      ? { gets: 'thing', index: NFTokenBuyOffer, member: 'Owner' }
      : { gets: 'money', index: NFTokenSellOffer, member: 'Owner' },
  ],
  NFTokenCancelOffer: nobody,
  SetHook: ({ Hooks }: SetHook) => {
    const grants = recordsOf(Hooks).flatMap(({ Hook }) => recordsOf(recordOf(Hook).HookGrants));
    return each(
      'right',
      grants.map(({ HookGrant }) => recordOf(HookGrant).Authorize),
    );
  },
  ClaimReward: nobody,
  Invoke: called,
  Import: called,
  URITokenMint: buyer,
  URITokenBurn: nobody,
  URITokenBuy: ({ URITokenID }: URITokenBuy) => [{ gets: 'money', index: URITokenID, member: 'Owner' }],
  URITokenCreateSellOffer: buyer,
  URITokenCancelSellOffer: nobody,
  GenesisMint: nobody,
  EnableAmendment: nobody,
  AMMBid: nobody,
  AMMCreate: nobody,
  AMMDelete: nobody,
  AMMDeposit: nobody,
  AMMVote: nobody,
  AMMWithdraw: nobody,
  Remit: payee,
  Clawback: nobody,
  DIDDelete: nobody,
  DIDSet: nobody,
  OracleSet: nobody,
  OracleDelete: nobody,
  MPTokenIssuanceCreate: nobody,
  MPTokenIssuanceDestroy: nobody,
  MPTokenIssuanceSet: nobody,
  MPTokenAuthorize: nobody,
  // It may allow the subject to pay into the account.
  CredentialCreate: ({ Subject }: CredentialCreate) => each('right', [Subject]),
  CredentialAccept: nobody,
  CredentialDelete: nobody,
  SetRemarks: nobody,
  SignIn: nobody,
  PaymentChannelAuthorize: payeeOfChannel,
  // In a type that the app doesn't know, these members mean the same. Whoever is authorized may sign.
  __fallback_transactions: (item) => [
    ...payee(item),
    ...each('money', [item._tx.OtherChainDestination]),
    ...each('key', [item._tx.Authorize]),
  ],
};

/**
 * Lists the receivers, the most important one first. Whoever is only named by an entry that wasn't loaded is left out:
 * `findReceivers` loads them.
 */
export function receiversOf(transaction: BaseTransaction): Receiver[] {
  return rows[transaction.Type](transaction).flatMap((found): Receiver[] => {
    if ('address' in found) return [found];
    const entry = transaction.NamedEntries.get(found.index ?? '');
    const tag = found.member === 'Destination' ? numberOf(entry?.DestinationTag) : undefined;
    return each(found.gets, [entry?.[found.member]]).map((receiver) => ({ ...receiver, tag }));
  });
}

/** Does the same, after it has loaded what the transaction only names. Rejects if the node doesn't answer. */
export async function findReceivers(transaction: BaseTransaction): Promise<Receiver[]> {
  const { NamedEntries } = transaction;
  const named = rows[transaction.Type](transaction).flatMap((found) => ('index' in found && found.index) || []);
  // If the ledger has no such entry, it refuses the transaction, and nobody gets anything.
  const load = async (index: string) =>
    NamedEntries.set(index, recordOf((await LedgerService.getLedgerEntry({ index })).node));
  await needed(Promise.all(named.filter((index) => !NamedEntries.has(index)).map(load)));
  return receiversOf(transaction);
}

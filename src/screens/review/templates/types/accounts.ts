/**
 * Rows for transactions that change the account itself: its settings, who may sign for it, and who may pay it.
 */
import { Localize } from '#/base/localize';
import type { AccountDelete } from '#/ledger/model/transactions/account-delete';
import type { DepositPreauth, SetRegularKey } from '#/ledger/model/transactions/account-keys';
import type { AccountSet } from '#/ledger/model/transactions/account-set';
import type { DIDDelete, DIDSet, SignerListSet } from '#/ledger/model/transactions/plain';
import type { SignIn } from '#/ledger/model/transactions/pseudo';
import type { TicketCreate } from '#/ledger/model/transactions/ticket-create';
import {
  account,
  box,
  cannotBeUndone,
  list,
  listOrEmpty,
  notice,
  type Rows,
  type TemplateRow,
  type Told,
  text,
} from '#/screens/review/templates/rows';

/**
 * Each key is the name of a transaction type, and each function files its rows under the members
 * that they show. A member without a row is `undefined`.
 */
export const accountRows = {
  /** A sign-in only has an account, which the account picker shows already. */
  SignIn: (_: SignIn): Told<SignIn> => ({}),

  // The tag goes into the row of the address, since both together say who receives the funds. A
  // tag of 0 is valid and is passed on as it is.
  AccountDelete: ({ Destination, DestinationTag }: AccountDelete): Told<AccountDelete> => ({
    Destination: account('global.to', Destination, DestinationTag),
  }),

  // A transaction that changes nothing gets a notice instead of settings, so that people don't
  // face a review without an explanation.
  AccountSet: (item: AccountSet): Told<AccountSet> =>
    item.isNoOperation() ? { notice: nothingChanges(item) } : settings(item),

  // Without a `RegularKey`, the transaction takes the present key away. The fallback keeps a row
  // under the same caption for that case.
  SetRegularKey: ({ RegularKey }: SetRegularKey): Told<SetRegularKey> => ({
    RegularKey: account('global.regularKey', RegularKey) ?? text('global.regularKey', ''),
  }),

  // A quorum of 0 without entries deletes the list, hence `listOrEmpty`. Weights and quorum belong
  // together: with a quorum of 2, a signer of weight 2 can sign alone, but one of weight 1 can't.
  SignerListSet: ({ SignerEntries, SignerQuorum }: SignerListSet): Told<SignerListSet> => ({
    SignerEntries: listOrEmpty(
      'global.signerEntries',
      SignerEntries?.map(({ Account, SignerWeight, WalletLocator }) =>
        box([
          account('global.address', Account),
          text('global.weight', SignerWeight),
          text('global.walletLocator', WalletLocator || undefined),
        ]),
      ),
    ),
    SignerQuorum: text('global.signerQuorum', SignerQuorum),
  }),

  // Granting and withdrawing have separate captions, because the rows look the same otherwise.
  DepositPreauth: (item: DepositPreauth): Told<DepositPreauth> => ({
    Authorize: account('global.authorize', item.Authorize),
    Unauthorize: account('global.unauthorize', item.Unauthorize),
    AuthorizeCredentials: list('global.authorizeCredentials', credentials(item.AuthorizeCredentials)),
    UnauthorizeCredentials: list('global.unauthorizeCredentials', credentials(item.UnauthorizeCredentials)),
  }),

  // `||` also catches 0, so a count of 0 reads the same as a missing one.
  TicketCreate: ({ TicketCount }: TicketCreate): Told<TicketCreate> => ({
    TicketCount: text('global.ticketCount', TicketCount || 'NOT PRESENT'),
  }),

  // An empty member deletes that part of the DID, while a missing one leaves it alone. The values
  // are passed on unchanged to keep this difference.
  DIDSet: ({ URI, DIDDocument, Data }: DIDSet): Told<DIDSet> => ({
    URI: text('global.uri', URI, { copied: Localize.t('payload.uriCopiedToClipboard') }),
    DIDDocument: text('global.didDocument', DIDDocument, {
      copied: Localize.t('payload.didDocumentCopiedToClipboard'),
    }),
    Data: text('global.data', Data, { copied: Localize.t('payload.dataCopiedToClipboard') }),
  }),

  // The transaction has no members of its own, so the warning is all that this type adds.
  DIDDelete: (_: DIDDelete): Told<DIDDelete> => ({ notice: notice('warning', Localize.t('payload.didDeleteWarning')) }),
};

/**
 * Only valid after `isNoOperation()` returned true. Such a transaction can still use up a ticket,
 * and then the notice names its number.
 */
const nothingChanges = (item: AccountSet): TemplateRow =>
  notice(
    'info',
    item.isCancelTicket()
      ? Localize.t('events.thisTransactionClearTicket', { ticketSequence: item.TicketSequence })
      : Localize.t('events.thisTransactionDoesNotEffectAnyAccountSettings'),
  );

/**
 * The flag that disables the master key must come first in `flagsSet`, as index 0 is marked.
 * Otherwise `dangerous` is `undefined`, which equals no index, and no flag turns red.
 */
function settings(item: AccountSet): Told<AccountSet> {
  // The index of a flag that can lock people out. It gets its name here, because the network may not have one for it.
  const dangerous = item.disablesMasterKey ? 0 : undefined;
  // `TransferRate` must already be a percentage, because it is only formatted here. The check for
  // `undefined` keeps a row for 0. The minter falls back to plain text if its value gives no
  // account row.
  return {
    Domain: text('global.domain', item.Domain),
    EmailHash: text('global.emailHash', item.EmailHash),
    MessageKey: text('global.messageKey', item.MessageKey),
    NFTokenMinter: account('global.mintAccount', item.NFTokenMinter) ?? text('global.mintAccount', item.NFTokenMinter),
    TransferRate: text(
      'global.transferRate',
      item.TransferRate === undefined ? undefined : `${Localize.formatNumber(item.TransferRate)} %`,
    ),
    TickSize: text('global.tickSize', item.TickSize),
    WalletLocator: text('global.walletLocator', item.WalletLocator),
    SetFlag: list(
      'global.setFlag',
      item.flagsSet.map((name, index) =>
        text('global.setFlag', index === dangerous ? 'asfDisableMaster' : name, { isDanger: index === dangerous }),
      ),
    ),
    ClearFlag: list(
      'global.clearFlag',
      item.flagsCleared.map((name) => text('global.clearFlag', name)),
    ),
    notice: item.isForGood ? cannotBeUndone() : undefined,
  };
}

/**
 * Issuer and type share a box because only both together identify a credential. Without entries
 * the result is `undefined`.
 */
const credentials = (entries: DepositPreauth['AuthorizeCredentials']): Rows | undefined =>
  entries?.map(({ Issuer, CredentialType }) =>
    box([account('global.issuer', Issuer), text('global.credentialType', CredentialType)]),
  );

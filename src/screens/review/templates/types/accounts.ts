/**
 * The account itself: its settings, who may sign for it, who may pay into it.
 */
import { Localize } from '#/base/localize';
import type { AccountDelete } from '#/ledger/model/transactions/account-delete';
import type { DepositPreauth, SetRegularKey } from '#/ledger/model/transactions/account-keys';
import type { AccountSet } from '#/ledger/model/transactions/account-set';
import type { DIDDelete, DIDSet, SignerListSet } from '#/ledger/model/transactions/plain';
import type { SignIn } from '#/ledger/model/transactions/pseudo';
import type { TicketCreate } from '#/ledger/model/transactions/ticket-create';
import { account, box, list, listOrEmpty, notice, type Row, type Rows, text } from '#/screens/review/templates/rows';

export const accountRows = {
  /** The account is all there is to it. */
  SignIn: (_: SignIn): Rows => [],

  AccountDelete: ({ Destination, DestinationTag }: AccountDelete): Rows => [
    account('global.to', Destination, DestinationTag),
  ],

  AccountSet: (item: AccountSet): Rows => (item.isNoOperation() ? [nothingChanges(item)] : settings(item)),

  SetRegularKey: ({ RegularKey }: SetRegularKey): Rows => [
    account('global.regularKey', RegularKey) ?? text('global.regularKey', ''),
  ],

  SignerListSet: ({ SignerEntries, SignerQuorum }: SignerListSet): Rows => [
    ...listOrEmpty(
      'global.signerEntries',
      SignerEntries?.map(({ Account, SignerWeight, WalletLocator }) =>
        box([
          account('global.address', Account),
          text('global.weight', SignerWeight),
          text('global.walletLocator', WalletLocator || undefined),
        ]),
      ),
    ),
    text('global.signerQuorum', SignerQuorum),
  ],

  DepositPreauth: (item: DepositPreauth): Rows => [
    account('global.authorize', item.Authorize),
    account('global.unauthorize', item.Unauthorize),
    ...list('global.authorizeCredentials', credentials(item.AuthorizeCredentials)),
    ...list('global.unauthorizeCredentials', credentials(item.UnauthorizeCredentials)),
  ],

  TicketCreate: ({ TicketCount }: TicketCreate): Rows => [text('global.ticketCount', TicketCount || 'NOT PRESENT')],

  DIDSet: ({ URI, DIDDocument, Data }: DIDSet): Rows => [
    text('global.uri', URI, { copied: Localize.t('payload.uriCopiedToClipboard') }),
    text('global.didDocument', DIDDocument, { copied: Localize.t('payload.didDocumentCopiedToClipboard') }),
    text('global.data', Data, { copied: Localize.t('payload.dataCopiedToClipboard') }),
  ],

  DIDDelete: (_: DIDDelete): Rows => [notice('warning', Localize.t('payload.didDeleteWarning'))],
};

const nothingChanges = (item: AccountSet): Row =>
  notice(
    'info',
    item.isCancelTicket()
      ? Localize.t('events.thisTransactionClearTicket', { ticketSequence: item.TicketSequence })
      : Localize.t('events.thisTransactionDoesNotEffectAnyAccountSettings'),
  );

function settings(item: AccountSet): Rows {
  // The network may not name it, and it locks people out.
  const dangerous = item.disablesMasterKey ? 0 : undefined;
  return [
    text('global.domain', item.Domain),
    text('global.emailHash', item.EmailHash),
    text('global.messageKey', item.MessageKey),
    text('global.mintAccount', item.NFTokenMinter),
    text('global.transferRate', item.TransferRate === undefined ? undefined : `${item.TransferRate} %`),
    text('global.tickSize', item.TickSize),
    text('global.walletLocator', item.WalletLocator),
    ...list(
      'global.setFlag',
      item.flagsSet.map((name, index) =>
        text('global.setFlag', index === dangerous ? 'asfDisableMaster' : name, { isDanger: index === dangerous }),
      ),
    ),
    ...list(
      'global.clearFlag',
      item.flagsCleared.map((name) => text('global.clearFlag', name)),
    ),
  ];
}

const credentials = (entries: DepositPreauth['AuthorizeCredentials']): Rows | undefined =>
  entries?.map(({ Issuer, CredentialType }) =>
    box([account('global.issuer', Issuer), text('global.credentialType', CredentialType)]),
  );

/**
 * Sends several amounts and tokens to one receiver.
 */
import { amountWords, type Explanation, line } from '#/ledger/model/explanation';
import { AccountID, Amounts, Blob, Hash256, STArray, STObject, UInt32 } from '#/ledger/model/fields';
import { transaction } from '#/ledger/model/transaction';

/**
 * `URITokenIDs` lists tokens that exist already, while `MintURIToken` is one object, so a
 * transaction can mint one new token at most.
 */
export class Remit extends transaction('Remit', {
  Amounts,
  URITokenIDs: STArray,
  MintURIToken: STObject,
  Destination: AccountID,
  DestinationTag: UInt32,
  InvoiceID: Hash256,
  Blob,
  Inform: AccountID,
}) {}

export const RemitInfo: Explanation<Remit> = {
  label: 'events.remit',
  // The empty defaults let the spreads work when a list is absent. Each amount and each token id
  // adds its own entry: two amounts and one id give seven entries, with the opening sentence and
  // the three closing ones.
  lines: ({ Type, Amounts = [], URITokenIDs = [], Destination, DestinationTag, InvoiceID }) => [
    `This is an ${Type} transaction`,
    ...Amounts.map((amount) => line('events.itWasInstructedToDeliver', amountWords(amount))),
    ...URITokenIDs.map((id) => line('events.theTokenIdIs', { tokenID: String(id) })),
    line('events.theTransactionHasADestination', { destination: Destination }),
    line('events.theTransactionHasADestinationTag', { tag: DestinationTag }),
    line('events.theTransactionHasAInvoiceId', { invoiceId: InvoiceID }),
  ],
};

/**
 * The codes that must be the same on every network. A node tells which bytes stand for which field, so a hostile node
 * could swap two fields, and people would sign something else than they read. The fields that move money are therefore
 * checked against this list.
 */
import type { DefinitionsDocument } from './document';
import type { FieldEntry } from './fields';
import { DEFAULT_DEFINITIONS, XrplDefinitionsBase } from './index';

const fields = `
    TransactionType Account Destination DestinationTag Amount SendMax DeliverMin Fee Sequence Flags LimitAmount TakerPays
    TakerGets RegularKey SigningPubKey TxnSignature Signers`;

const transactionTypes = `
    Payment EscrowCreate EscrowFinish AccountSet EscrowCancel SetRegularKey OfferCreate OfferCancel TicketCreate
    SignerListSet PaymentChannelCreate PaymentChannelFund PaymentChannelClaim CheckCreate CheckCash CheckCancel
    DepositPreauth TrustSet`;

/** Throws when the definitions of a network change the codes of such fields. Call it before you store definitions. */
export function checkCommonCodes(document: DefinitionsDocument): void {
  const theirFields = [...new XrplDefinitionsBase(document).field];
  for (const name of words(fields)) {
    const ours = DEFAULT_DEFINITIONS.field.get(name);
    // If the same bytes had a second name, that name could be a harmless one.
    const theirs = theirFields.filter(({ ordinal }) => ordinal === ours?.ordinal);
    check(name, theirs.map(descriptionOf).join(), descriptionOf(ours));
  }
  const theirTypes = Object.entries(document.TRANSACTION_TYPES);
  for (const name of words(transactionTypes)) {
    const code = DEFAULT_DEFINITIONS.transactionType.from(name)?.code;
    const theirs = theirTypes.filter(([, other]) => other === code);
    check(name, theirs.map(([other]) => other).join(), name);
  }
}

function check(name: string, theirs: string, ours: string): void {
  if (theirs !== ours) throw new Error(`The definitions change ${name}.`);
}

const words = (text: string) => text.trim().split(/\s+/);

function descriptionOf(field?: FieldEntry): string {
  const { name, type, isVariableLengthEncoded, isSerialized, isSigningField } = field ?? {};
  return JSON.stringify([name, type?.name, isVariableLengthEncoded, isSerialized, isSigningField]);
}

/**
 * Protects the codes that the app knows. A node tells which bytes stand for which name, so a hostile node could give a
 * harmless name to harmful bytes, and people would sign something else than they read.
 */
import { fieldsIn, lengthPrefixed } from './built-in';
import { Bytes, BytesLookup } from './code-table';
import type { DefinitionsDocument } from './document';
import { FieldEntry } from './fields';
import { builtInDefinitions, TRANSACTION_TYPE_WIDTH, TYPE_WIDTH } from './index';

/** Transaction types that only networks with hooks have. Some of their codes mean another type on the XRP Ledger. */
export const typesWithHooks = {
  SetHook: 22,
  URITokenMint: 45,
  URITokenBurn: 46,
  URITokenBuy: 47,
  URITokenCreateSellOffer: 48,
  URITokenCancelSellOffer: 49,
  SetRemarks: 94,
  Remit: 95,
  GenesisMint: 96,
  Import: 97,
  ClaimReward: 98,
  Invoke: 99,
};

/** Fields of networks with hooks whose names or codes mean something else on the XRP Ledger. */
const fieldsWithHooks = fieldsIn({
  UInt16: 'HookStateScale 21',
  Hash256: 'HookOn 20 OfferID 34',
  Blob: 'Blob 26',
  Vector256: 'HookNamespaces 5',
});

/**
 * The codec leaves out what a network lacks. Without these, a payment that the app itself writes could lose its tag, its
 * minimum or its end. Every network has them, and can lack later ones.
 */
const necessary = `
    Payment TransactionType Account Destination DestinationTag Amount SendMax DeliverMin Fee Sequence Flags LimitAmount
    TakerPays TakerGets RegularKey SigningPubKey TxnSignature Signers Paths InvoiceID Expiration LastLedgerSequence`
  .trim()
  .split(/\s+/);

/** A name, the bytes that stand for it, and how its value is written. */
interface Row {
  name: string;
  bytes: string;
  form?: string;
}

/**
 * Leaves out what has the name or the code of something that the app knows, and is something else. Only requests with it
 * are refused then. Results and types of ledger entries stay: nobody signs them, and networks number them as they like.
 *
 * Throws if the rest isn't enough for a payment.
 */
export function withKnownCodes(document: DefinitionsDocument): DefinitionsDocument {
  const ours = { ...builtInDefinitions, FIELDS: [...builtInDefinitions.FIELDS, ...fieldsWithHooks] };
  const isUsualField = agreeingWith(fieldsOf(ours).map(([, row]) => row));
  const isUsualType = agreeingWith([ours.TRANSACTION_TYPES, typesWithHooks].flatMap(Object.entries).map(rowOfType));

  const FIELDS = fieldsOf(document).flatMap(([field, row]) => (isUsualField(row) ? [field] : []));
  const types = Object.entries(document.TRANSACTION_TYPES).filter((type) => isUsualType(rowOfType(type)));
  const names = new Set([...types, ...FIELDS].map(([name]) => name));
  const lacking = necessary.find((name) => !names.has(name));
  if (lacking) throw new Error(`The definitions lack ${lacking}, or change it.`);
  return { ...document, FIELDS, TRANSACTION_TYPES: Object.fromEntries(types) };
}

/** Returns a function that accepts each of these rows, and any row that has neither a name nor a code of them. */
function agreeingWith(known: Row[]): (row: Row) => boolean {
  const taken = new Set(known.flatMap(({ name, bytes }) => [name, bytes]));
  const rows = new Set(known.map((row) => JSON.stringify(row)));
  return (row) => rows.has(JSON.stringify(row)) || !(taken.has(row.name) || taken.has(row.bytes));
}

/**
 * Lists the fields that the codec can write. Reads the list itself, because a lookup keeps only one of two fields with
 * the same name.
 */
function fieldsOf({ FIELDS, TYPES }: DefinitionsDocument): [DefinitionsDocument['FIELDS'][number], Row][] {
  const types = new BytesLookup(TYPES, TYPE_WIDTH);
  return FIELDS.flatMap((field) => {
    const [name, information] = field;
    const type = types.from(information.type);
    if (!type || !information.isSerialized) return [];
    const { header, ordinal, isSigningField, isVariableLengthEncoded } = new FieldEntry(name, type, information);
    // Without its length, a value could end early for the ledger, and the rest of it would be other fields.
    if (isVariableLengthEncoded !== lengthPrefixed.has(type.name)) return [];
    return [[field, { name, bytes: header.join(), form: JSON.stringify([type.name, ordinal, isSigningField]) }]];
  });
}

/** Compares bytes instead of codes, because a code that is too high ends up as the bytes of another one. */
const rowOfType = ([name, code]: [string, number]): Row => ({
  name,
  bytes: new Bytes(name, code, TRANSACTION_TYPE_WIDTH).toBytes().join(),
});

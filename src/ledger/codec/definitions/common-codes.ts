/**
 * Protects the codes that are the same on every network. A node tells which bytes stand for which name, so a hostile
 * node could give a harmless name to harmful bytes, and people would sign something else than they read.
 */
import { lengthPrefixed } from './built-in';
import { Bytes, BytesLookup } from './code-table';
import type { DefinitionsDocument } from './document';
import { FieldEntry } from './fields';
import { builtInDefinitions, TRANSACTION_TYPE_WIDTH, TYPE_WIDTH } from './index';

/**
 * Networks with hooks use these names, or their codes, for something else. Whatever else is built in has the same code
 * on every network that knows it.
 */
export const differing = words(`
    CredentialIDs DIDDocument DomainID HookOn LedgerFixType
    DIDSet XChainAddAccountCreateAttestation XChainAddClaimAttestation XChainCreateBridge XChainModifyBridge`);

/** Transaction types that only networks with hooks have. The XRP Ledger may use their codes for something else. */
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

/**
 * The codec leaves out what a network lacks. Without these fields, a payment that the app itself writes could lose its
 * tag, its minimum or its end. Every network has them, and can lack later ones.
 */
const necessary = words(`
    TransactionType Account Destination DestinationTag Amount SendMax DeliverMin Fee Sequence Flags LimitAmount TakerPays
    TakerGets RegularKey SigningPubKey TxnSignature Signers Paths InvoiceID Expiration LastLedgerSequence`);

/** A name, the bytes that stand for it, and how its value is written. */
interface Row {
  name: string;
  bytes: string;
  form?: string;
}

/**
 * Throws if the definitions of a network change a common code, or give it a second name. Results and types of ledger
 * entries are free: nobody signs them, and networks number them as they like. Call it before you use definitions.
 */
export function checkCommonCodes(document: DefinitionsDocument): void {
  const fields = fieldsOf(document);
  compare(fieldsOf(builtInDefinitions), fields);
  compare(typesOf(builtInDefinitions.TRANSACTION_TYPES), typesOf(document.TRANSACTION_TYPES), typesOf(typesWithHooks));
  const names = new Set(fields.map(({ name }) => name));
  const lacking = necessary.find((name) => !names.has(name));
  if (lacking) throw changed(lacking);
}

/** The names of `others` keep their codes, too, but those codes can have another name. */
function compare(ours: Row[], theirs: Row[], others: Row[] = []): void {
  const common = ours.filter(({ name }) => !differing.includes(name));
  const byName = new Map([...common, ...others].map((row) => [row.name, row]));
  const byBytes = new Map(common.map((row) => [row.bytes, row]));
  for (const { name, bytes, form } of theirs) {
    const own = byName.get(name) ?? byBytes.get(bytes);
    if (own && (own.name !== name || own.bytes !== bytes || own.form !== form)) throw changed(own.name);
  }
}

const changed = (name: string) => new Error(`The definitions change ${name}.`);

/** Reads the list itself, because a lookup keeps only one of two fields with the same name. */
function fieldsOf({ FIELDS, TYPES }: DefinitionsDocument): Row[] {
  const types = new BytesLookup(TYPES, TYPE_WIDTH);
  return FIELDS.flatMap(([name, information]) => {
    const type = types.from(information.type);
    // The codec can't write these.
    if (!type || !information.isSerialized) return [];
    const { header, ordinal, isSigningField, isVariableLengthEncoded } = new FieldEntry(name, type, information);
    // Without its length, a value could end early for the ledger, and the rest of it would be other fields.
    if (isVariableLengthEncoded !== lengthPrefixed.has(type.name)) throw changed(name);
    const form = JSON.stringify([type.name, ordinal, isSigningField]);
    return { name, bytes: header.join(), form };
  });
}

/** Compares bytes instead of codes, because a code that is too high ends up as the bytes of another one. */
const typesOf = (types: Record<string, number>): Row[] =>
  Object.entries(types).map(([name, code]) => ({
    name,
    bytes: new Bytes(name, code, TRANSACTION_TYPE_WIDTH).toBytes().join(),
  }));

function words(text: string): readonly string[] {
  return text.trim().split(/\s+/);
}

/**
 * The definitions of networks with hooks. The older half is the same as on the XRP Ledger. Some later codes stand for
 * other types and fields.
 */
import type { DefinitionsDocument } from '#/ledger/codec';
import { builtInDefinitions } from '#/ledger/codec/definitions';
import { typesWithHooks } from '#/ledger/codec/definitions/common-codes';

/** Transactions with lower codes are the same on all networks, and so are pseudo-transactions. */
const firstOwnTransaction = 30;
const firstPseudoTransaction = 100;

const entryTypes = {
  HookDefinition: 68,
  EmittedTxn: 69,
  Hook: 72,
  ImportVLSequence: 73,
  UNLReport: 82,
  URIToken: 85,
  HookState: 118,
};

const fieldsByType: Record<string, Record<string, number>> = {
  UInt16: { HookStateScale: 21 },
  UInt32: {
    LockCount: 49,
    FirstNFTokenSequence: 50,
    ImportSequence: 97,
    RewardTime: 98,
    RewardLgrFirst: 99,
    RewardLgrLast: 100,
  },
  UInt64: { AccountIndex: 98, AccountCount: 99, RewardAccumulator: 100 },
  Hash256: {
    HookOn: 20,
    OfferID: 34,
    EscrowID: 35,
    URITokenID: 36,
    // This number is only used in the sandbox.
    ObjectID: 96,
    EmittedTxnID: 97,
    GovernanceMarks: 98,
    GovernanceFlags: 99,
  },
  Amount: { LockedBalance: 21 },
  Blob: { Blob: 26, RemarkValue: 98, RemarkName: 99 },
  AccountID: { Inform: 99 },
  Vector256: { HookNamespaces: 5, URITokenIDs: 99 },
  STObject: {
    AmountEntry: 91,
    MintURIToken: 92,
    HookEmission: 93,
    ImportVLKey: 94,
    ActiveValidator: 95,
    GenesisMint: 96,
    Remark: 97,
  },
  STArray: {
    Amounts: 92,
    HookEmissions: 93,
    ImportVLKeys: 94,
    ActiveValidators: 95,
    GenesisMints: 96,
    Remarks: 97,
  },
};

const lengthPrefixed = new Set(['Blob', 'AccountID', 'Vector256']);

const ownFields: DefinitionsDocument['FIELDS'] = Object.entries(fieldsByType).flatMap(([type, fields]) =>
  Object.entries(fields).map(([name, nth]): DefinitionsDocument['FIELDS'][number] => [
    name,
    { nth, isVLEncoded: lengthPrefixed.has(type), isSerialized: true, isSigningField: true, type },
  ]),
);

/** The names and codes of the fields above. Fields of the XRP Ledger that have one of them are left out below. */
const taken = new Set(ownFields.flatMap(([name, { type, nth }]) => [name, `${type} ${nth}`]));

export const hooksDefinitions: DefinitionsDocument = {
  ...builtInDefinitions,
  FIELDS: [
    ...builtInDefinitions.FIELDS.filter(([name, { type, nth }]) => !taken.has(name) && !taken.has(`${type} ${nth}`)),
    ...ownFields,
  ],
  LEDGER_ENTRY_TYPES: { ...builtInDefinitions.LEDGER_ENTRY_TYPES, ...entryTypes },
  TRANSACTION_TYPES: {
    ...Object.fromEntries(
      Object.entries(builtInDefinitions.TRANSACTION_TYPES).filter(
        ([, code]) => code < firstOwnTransaction || code >= firstPseudoTransaction,
      ),
    ),
    ...typesWithHooks,
  },
  TRANSACTION_RESULTS: { ...builtInDefinitions.TRANSACTION_RESULTS, tecHOOK_REJECTED: 153 },
  TRANSACTION_FLAGS: {
    ...builtInDefinitions.TRANSACTION_FLAGS,
    ClaimReward: { tfOptOut: 1 },
    URITokenMint: { tfBurnable: 1 },
  },
  native_currency_code: 'XAH',
};

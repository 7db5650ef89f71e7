/**
 * The results of transactions, with the messages of nodes.
 */
import type { NetworkRules } from './network-rules';

/**
 * The keys of this table are the codes that the sandbox can refuse with, and `Result` is derived
 * from them. Giving the table a wider type, such as a record of strings, would turn `Result` into
 * plain `string` and end the checks of spelling. The prefix is the class of a code in the XRP
 * Ledger: "tec" claims the fee without doing what was asked, "tef" is a failure, "tel" a local
 * error, "tem" a malformed transaction, and "ter" may succeed on a later try.
 */
export const results = {
  tesSUCCESS: 'The transaction was applied. Only final in a validated ledger.',
  tecPATH_PARTIAL: 'Path could not send full amount.',
  tecUNFUNDED_OFFER: 'Insufficient balance to fund created offer.',
  tecUNFUNDED_PAYMENT: 'Insufficient XRP balance to send.',
  tecINSUF_RESERVE_LINE: 'Insufficient reserve to add trust line.',
  tecINSUF_RESERVE_OFFER: 'Insufficient reserve to create offer.',
  tecNO_DST: 'Destination does not exist. Send XRP to create it.',
  tecNO_DST_INSUF_XRP: 'Destination does not exist. Too little XRP sent to create it.',
  tecNO_LINE_INSUF_RESERVE: 'No such line. Too little reserve to create it.',
  tecNO_LINE_REDUNDANT: "Can't set non-existent line to default.",
  tecPATH_DRY: 'Path could not send partial amount.',
  tecUNFUNDED: 'Not enough XRP to satisfy the reserve requirement.',
  tecNO_ALTERNATIVE_KEY: 'The operation would remove the ability to sign transactions with the account.',
  tecOWNERS: 'Non-zero owner count.',
  tecNO_ISSUER: 'Issuer account does not exist.',
  tecNO_AUTH: 'Not authorized to hold asset.',
  tecNO_LINE: 'No such line.',
  tecFROZEN: 'Asset is frozen.',
  tecNO_TARGET: 'Target account does not exist.',
  tecNO_PERMISSION: 'No permission to perform requested operation.',
  tecNO_ENTRY: 'No matching entry found.',
  tecINSUFFICIENT_RESERVE: 'Insufficient reserve to complete requested operation.',
  tecNEED_MASTER_KEY: 'The operation requires the use of the Master Key.',
  tecDST_TAG_NEEDED: 'A destination tag is required.',
  tecCRYPTOCONDITION_ERROR: 'Malformed, invalid, or mismatched conditional or fulfillment.',
  tecEXPIRED: 'Expiration time is passed.',
  tecDUPLICATE: 'Ledger object already exists.',
  tecKILLED: 'No funds transferred and no offer created.',
  tecHAS_OBLIGATIONS: 'The account cannot be deleted since it has obligations.',
  tecTOO_SOON: 'It is too early to attempt the requested operation. Please wait.',
  tecHOOK_REJECTED: 'Rejected by hook on sending or receiving account.',
  tecNO_SUITABLE_NFTOKEN_PAGE: 'A suitable NFToken page could not be located.',
  tecNFTOKEN_OFFER_TYPE_MISMATCH: 'The type of NFToken offer is incorrect.',
  tecCANT_ACCEPT_OWN_NFTOKEN_OFFER: 'An NFToken offer cannot be claimed by its owner.',
  tecINSUFFICIENT_FUNDS: 'Not enough funds available to complete requested transaction.',
  tecOBJECT_NOT_FOUND: 'A requested object could not be located.',
  tecINSUFFICIENT_PAYMENT: 'The payment is not sufficient.',
  tecUNFUNDED_AMM: 'Insufficient balance to fund AMM.',
  tecAMM_BALANCE: 'AMM has invalid balance.',
  tecAMM_INVALID_TOKENS: 'AMM invalid LP tokens.',
  tecAMM_EMPTY: 'AMM is in empty state.',
  tecAMM_NOT_EMPTY: 'AMM is not in empty state.',
  tecEMPTY_DID: 'The DID object did not have a URI or DIDDocument field.',
  tecINVALID_UPDATE_TIME: 'The Oracle object has invalid LastUpdateTime field.',
  tefALREADY: 'The exact transaction was already in this ledger.',
  tefBAD_AUTH: "Transaction's public key is not authorized.",
  tefNFTOKEN_IS_NOT_TRANSFERABLE: 'The specified NFToken is not transferable.',
  tefPAST_SEQ: 'This sequence number has already passed.',
  tefWRONG_PRIOR: 'This previous transaction does not match.',
  tefMASTER_DISABLED: 'Master key is disabled.',
  tefMAX_LEDGER: 'Ledger sequence too high.',
  tefBAD_SIGNATURE: 'A signature is provided for a non-signer.',
  tefBAD_QUORUM: 'Signatures provided do not meet the quorum.',
  tefNOT_MULTI_SIGNING: 'Account has no appropriate list of multi-signers.',
  tefNO_TICKET: 'Ticket is not in ledger.',
  telINSUF_FEE_P: 'Fee insufficient.',
  telWRONG_NETWORK: 'Transaction specifies a Network ID that differs from that of the local node.',
  telREQUIRES_NETWORK_ID: 'Transactions submitted to this node/network must include a correct NetworkID field.',
  telNETWORK_ID_MAKES_TX_NON_CANONICAL:
    'Transactions submitted to this node/network must NOT include a NetworkID field.',
  temMALFORMED: 'Malformed transaction.',
  temBAD_AMOUNT: 'Malformed: Bad amount.',
  temBAD_CURRENCY: 'Malformed: Bad currency.',
  temBAD_EXPIRATION: 'Malformed: Bad expiration.',
  temBAD_FEE: 'Invalid fee, negative or not XRP.',
  temBAD_LIMIT: 'Limits must be non-negative.',
  temBAD_OFFER: 'Malformed: Bad offer.',
  temBAD_REGKEY: 'Malformed: Regular key cannot be same as master key.',
  temBAD_SEND_XRP_MAX: 'Malformed: Send max is not allowed for XRP to XRP.',
  temBAD_SEND_XRP_PARTIAL: 'Malformed: Partial payment is not allowed for XRP to XRP.',
  temBAD_SIGNATURE: 'Malformed: Bad signature.',
  temBAD_TRANSFER_RATE: 'Malformed: Transfer rate must be >= 1.0 and <= 2.0',
  temBAD_NFTOKEN_TRANSFER_FEE: 'Malformed: The NFToken transfer fee must be between 1 and 5000, inclusive.',
  temBAD_QUORUM: 'Malformed: Quorum is unreachable.',
  temBAD_SIGNER: 'Malformed: No signer may duplicate account or other signers.',
  temBAD_TICK_SIZE: 'Malformed: Tick size out of range.',
  temDISABLED: 'The transaction requires logic that is currently disabled.',
  temDST_IS_SRC: 'Destination may not be source.',
  temDST_NEEDED: 'Destination not specified.',
  temBAD_TRANSFER_FEE: 'Malformed: Transfer fee is outside valid range.',
  temBAD_AMM_TOKENS: 'Malformed: Invalid LPTokens.',
  temCANNOT_PREAUTH_SELF: 'Malformed: An account may not preauthorize itself.',
  temEMPTY_DID: 'Malformed: No DID data provided.',
  temARRAY_TOO_LARGE: 'Malformed: Array is too large.',
  temINVALID_COUNT: 'Malformed: Count field outside valid range.',
  temINVALID_FLAG: 'The transaction has an invalid flag.',
  temREDUNDANT: 'The transaction is redundant.',
  temSEQ_AND_TICKET: 'Transaction contains a TicketSequence and a non-zero Sequence.',
  terINSUF_FEE_B: "Account balance can't pay fee.",
  terNO_ACCOUNT: 'The source account does not exist.',
  terNO_AMM: "AMM doesn't exist for the asset pair.",
  terPRE_SEQ: 'Missing/inapplicable prior transaction.',
  terPRE_TICKET: 'Ticket is not yet in ledger.',
};

/**
 * A new code has to be entered in the table before `refuse`, `demand` or the `expected` of a
 * seeded transaction accept it. A misspelled one doesn't compile.
 */
export type Result = keyof typeof results;

/** The result as a node sends it. Tests may invent results. */
export function engineAnswer({ document }: NetworkRules, result: Result | (string & {})) {
  // The number comes from the definitions of the network, the message from the table above. Only
  // the message has a fallback: an invented "tecFOO" is its own message, while its number is
  // whatever the definitions hold under that name. The odd type `string & {}` admits such names
  // and still lets editors suggest the known ones.
  return {
    engine_result: result,
    engine_result_code: document.TRANSACTION_RESULTS[result],
    engine_result_message: results[result as Result] ?? result,
  };
}

/** Ends a transaction and drops its changes. */
export class Refusal extends Error {
  /**
   * The code stays readable as `result`, so whoever catches this needn't parse the message. The
   * `name` of the error isn't set and remains "Error", so it has to be recognised with
   * `instanceof`.
   */
  constructor(readonly result: Result) {
    // The lookup always finds a text, because the type admits only keys of the table. For
    // "tecNO_DST" the message is "Destination does not exist. Send XRP to create it."
    super(results[result]);
  }
}

/**
 * The return type `never` tells the compiler that nothing after a call runs. It also allows a call
 * inside an expression, such as `entry ?? refuse('tecNO_ENTRY')`, where the result then has the
 * type of `entry` without null and undefined.
 */
export function refuse(result: Result): never {
  // The throw itself undoes nothing. It only leaves the running code, so changes are dropped
  // because the code that would have kept them isn't reached.
  throw new Refusal(result);
}

/** Throws `otherwise` as a `Refusal` unless `rule` is true. */
export function demand(rule: unknown, otherwise: Result): asserts rule {
  // Any falsy value refuses, so 0, an empty string, null and undefined fail just as false does.
  // Pass a comparison when a plain number may rightly be 0; an object passes even if it stands for
  // zero, as a decimal does. After the call the compiler treats `rule` as true, so a demanded
  // entry needs no further check for undefined.
  if (!rule) refuse(otherwise);
}

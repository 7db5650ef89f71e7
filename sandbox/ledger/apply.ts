/**
 * Applies a transaction. The checks that all types share are here: keys, sequence number and fee. The rest is done by
 * the transaction's type.
 */
import { deriveAddress } from '#/ledger/codec/keypairs';
import { needsNetworkId } from '#/ledger/codec/network-id';
import { disown, findAccount, pay } from './accounts';
import { decimal } from './amounts';
import type { AccountRoot } from './entries';
import { accountFlags, has } from './flags';
import { type HookExecution, hookFees, runHooks } from './hooks';
import { signerListKey, ticketKey } from './keys';
import type { NetworkRules } from './network-rules';
import { demand, Refusal, type Result, refuse } from './results';
import type { SignedTransaction } from './signed-transaction';
import { transactionTypes } from './transactions';
import type { Outcome, TransactionType } from './transactions/transaction-type';
import { type State, View } from './view';

interface Circumstances {
  network: NetworkRules;
  ledgerIndex: number;
  now: number;
}

export interface Applied {
  result: Result;
  outcome: Outcome;
  hookExecutions: HookExecution[];
  /** The changes, or `undefined` if the transaction can't enter a ledger. */
  view?: View;
}

/** Leaves `state` unchanged. To keep the changes, keep the returned view. */
export function apply(state: State, { tx, hash }: SignedTransaction, circumstances: Circumstances): Applied {
  const view = new View(state);
  const outcome: Outcome = {};
  const { executions: hookExecutions, isRejected } = runHooks(view, circumstances.network, tx);
  let result: Result = 'tesSUCCESS';
  let hasBegun = false;
  try {
    const type = transactionTypes[tx.TransactionType] ?? refuse('temDISABLED');
    demand(!type.asset || type.asset === circumstances.network.asset, 'temDISABLED');
    demand(!Object.values(tx).some(isMultiPurpose), 'temDISABLED');
    const { account, ...details } = begin(view, tx, type, circumstances);
    if (account.AccountTxnID) account.AccountTxnID = hash;
    hasBegun = true;
    demand(!isRejected, 'tecHOOK_REJECTED');
    const own = new View(view);
    const sender = findAccount(own, tx.Account) ?? account;
    type.apply({ ...circumstances, ...details, tx, view: own, account: sender, outcome });
    own.keep();
  } catch (error) {
    if (!(error instanceof Refusal)) throw error;
    result = error.result;
  }
  // With a "tec" result, the fee is taken and nothing else happens.
  const counts = hasBegun && /^te[sc]/.test(result);
  return { result, outcome: result === 'tesSUCCESS' ? outcome : {}, hookExecutions, view: counts ? view : undefined };
}

/**
 * This ledger has no amounts of multi-purpose tokens. They have no issuer, like the native asset, so they need this
 * check.
 */
const isMultiPurpose = (value: unknown) => Object.hasOwn(Object(value), 'mpt_issuance_id');

type Transaction = SignedTransaction['tx'];

function begin(view: View, tx: Transaction, type: TransactionType, { network, ledgerIndex }: Circumstances) {
  checkNetwork(tx, network);
  const account = findAccount(view, tx.Account) ?? refuse('terNO_ACCOUNT');
  const isMasterKey = checkKeys(view, tx, account);
  const sequence = takeNumber(view, tx, account);
  demand(!tx.AccountTxnID || tx.AccountTxnID === account.AccountTxnID, 'tefWRONG_PRIOR');
  demand(!tx.LastLedgerSequence || tx.LastLedgerSequence >= ledgerIndex, 'tefMAX_LEDGER');
  demand(decimal(tx.Fee).gte(feeOf(tx, type, network)), 'telINSUF_FEE_P');
  const balanceBefore = account.Balance;
  demand(decimal(balanceBefore).gte(tx.Fee), 'terINSUF_FEE_B');
  pay(account, decimal(tx.Fee).negated().toFixed());
  return { account, sequence, balanceBefore, isMasterKey, flags: tx.Flags ?? 0 };
}

/** Returns the lowest fee for this transaction, in drops. */
export function feeOf(tx: Transaction, type: TransactionType | undefined, network: NetworkRules): number {
  const signatures = 1 + (tx.Signers?.length ?? 0);
  return network.baseFee * signatures + (type?.extraFee?.(tx, network) ?? 0) + hookFees(network, tx);
}

function checkNetwork({ NetworkID }: Transaction, { id }: NetworkRules): void {
  const isTold = NetworkID !== undefined;
  if (!needsNetworkId(id)) demand(!isTold, 'telNETWORK_ID_MAKES_TX_NON_CANONICAL');
  else {
    demand(isTold, 'telREQUIRES_NETWORK_ID');
    demand(NetworkID === id, 'telWRONG_NETWORK');
  }
}

/** Returns `true` if the account signed with its own key. */
function checkKeys(view: View, { SigningPubKey, Signers }: Transaction, account: AccountRoot): boolean {
  if (Signers) {
    checkSigners(view, Signers, account.Account);
    return false;
  }
  const signer = deriveAddress(SigningPubKey);
  if (signer === account.RegularKey) return false;
  demand(signer === account.Account, 'tefBAD_AUTH');
  demand(!has(account.Flags, accountFlags.disableMasterKey), 'tefMASTER_DISABLED');
  return true;
}

function checkSigners(view: View, signers: NonNullable<Transaction['Signers']>, address: string): void {
  const list = view.find('SignerList', signerListKey(address));
  demand(list, 'tefNOT_MULTI_SIGNING');
  const weights = signers.map(({ Signer }) => {
    const entry = list.SignerEntries.find(({ SignerEntry }) => SignerEntry.Account === Signer.Account);
    const key = deriveAddress(Signer.SigningPubKey);
    const isOwnKey = key === Signer.Account || key === findAccount(view, Signer.Account)?.RegularKey;
    demand(entry && isOwnKey, 'tefBAD_SIGNATURE');
    return entry.SignerEntry.SignerWeight;
  });
  const weight = weights.reduce((sum, each) => sum + each, 0);
  demand(weight >= list.SignerQuorum, 'tefBAD_QUORUM');
}

/**
 * Uses up the sequence number or the ticket of the transaction, and returns it. New entries are named by this number.
 */
function takeNumber(view: View, { Account, Sequence, TicketSequence }: Transaction, account: AccountRoot): number {
  if (TicketSequence === undefined) {
    demand(Sequence >= account.Sequence, 'tefPAST_SEQ');
    demand(Sequence === account.Sequence, 'terPRE_SEQ');
    account.Sequence += 1;
    return Sequence;
  }
  demand(Sequence === 0, 'temSEQ_AND_TICKET');
  const ticket = ticketKey(Account, TicketSequence);
  if (!view.find('Ticket', ticket)) refuse(TicketSequence < account.Sequence ? 'tefNO_TICKET' : 'terPRE_TICKET');
  view.delete(ticket);
  disown(view, Account);
  account.TicketCount = (account.TicketCount ?? 1) - 1 || undefined;
  return TicketSequence;
}

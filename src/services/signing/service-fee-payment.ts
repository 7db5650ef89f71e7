/**
 * The service fee is paid by a transaction of its own, signed together with the one that it is for.
 */
import { AppConfig } from '#/base/constants';
import { AccessLevels, AccountTypes } from '#/base/enums';
import { HexEncoding } from '#/base/strings';
import { AccountLib, type XRPL_Account } from '#/ledger/account';
import type { XrplDefinitionsBase } from '#/ledger/codec';
import type { SignableTransaction } from '#/ledger/model/factory';
import type { SigningResult } from '#/ledger/model/sign';
import { getNextNumber } from '#/ledger/network/next-number';
import { recordOf } from '#/ledger/network/reply';
import { CalculateAvailableBalance } from '#/ledger/network/reserve';
import { BigNumber } from '#/platform/decimal';
import type { Account } from '#/storage/models/account';
import { AccountRepository } from '#/storage/repositories';
import type { AuthMethods } from './signature';
import { findSigners } from './signers';

/** Drops. */
const HIGHEST_FEE = 100;
const DROPS_PER_UNIT = 1_000_000;

const asfDisableMaster = 4;
/** They spend their `Amount`. */
const SPENDING = new Set(['Payment', 'EscrowCreate', 'PaymentChannelCreate', 'PaymentChannelFund']);

/**
 * Whether a service fee of so many drops can still be paid when its transaction has succeeded. Only then may it be
 * announced.
 */
export function canPayServiceFee(account: Account, transaction: object, drops: BigNumber.Value): boolean {
  const { TransactionType, SetFlag, Amount } = recordOf(transaction);
  const keys = AccountRepository.isSignable(account) ? findSigners(account) : undefined;
  // A card signs one transaction at a time. Whoever only holds the regular key of an account isn't charged.
  const isOnCard = [keys?.signer, keys?.signerDelegate].some((holder) => holder?.type === AccountTypes.Tangem);
  if (!keys || isOnCard || account.accessLevel !== AccessLevels.Full) return false;
  // Afterwards the account is gone, or the key that signs both no longer counts.
  if (TransactionType === 'AccountDelete') return false;
  if (TransactionType === 'AccountSet' && Number(SetFlag) === asfDisableMaster) return false;
  if (TransactionType === 'SetRegularKey' && keys.signerDelegate) return false;

  const isSpent = SPENDING.has(String(TransactionType)) && typeof Amount === 'string';
  const due = new BigNumber(drops).plus(isSpent ? Amount : 0).div(DROPS_PER_UNIT);
  return due.lte(CalculateAvailableBalance(account));
}

/** Nothing when no service fee was accepted. */
export async function getServiceFeeTx(
  transaction: SignableTransaction,
  signedResult: Pick<SigningResult, 'id'>,
  signingAccount: XRPL_Account,
  definitions: XrplDefinitionsBase,
  signMethod: AuthMethods,
): Promise<SigningResult | undefined> {
  const serviceFee = Number(transaction.ServiceFee);
  if (!(serviceFee > 0)) return undefined;
  const { Account, Sequence, TicketCount, Fee, NetworkID, LastLedgerSequence } = transaction.JsonForSigning;
  const payment = {
    TransactionType: 'Payment',
    Account,
    InvoiceID: signedResult.id,
    Memos: [{ Memo: { MemoData: HexEncoding.toHex('Kelvo Service Fee').toUpperCase() } }],
    Destination: AppConfig.feeAccount,
    // A transaction with a ticket leaves the account's number alone. New tickets are its next numbers.
    Sequence: (Sequence ? Number(Sequence) + 1 : await getNextNumber(String(Account))) + Number(TicketCount ?? 0),
    // The backend has it from now on. Without an end it would count at any later day, and on other networks.
    LastLedgerSequence: Number(LastLedgerSequence) + transaction.DefaultLastLedgerOffset,
    ...(NetworkID !== undefined && { NetworkID }),
    Amount: String(serviceFee),
    Fee: String(Math.min(Number(Fee) || HIGHEST_FEE, HIGHEST_FEE)),
  };
  return signedBy(signingAccount, AccountLib.sign(payment, signingAccount, definitions), signMethod);
}

/** The library's result, in the form in which signatures travel through the app. */
export function signedBy(
  { keypair }: XRPL_Account,
  { id, signedTransaction, signers }: ReturnType<typeof AccountLib.sign>,
  signMethod: AuthMethods,
): SigningResult {
  const addresses = signers.filter((signer) => typeof signer === 'string');
  return { id, signedTransaction, signers: addresses, signerPubKey: keypair.publicKey ?? '', signMethod };
}

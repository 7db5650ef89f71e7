/**
 * The service fee is paid by a transaction of its own, signed together with the one that it is for.
 */
import { AppConfig } from '#/base/constants';
import { DROPS_PER_UNIT } from '#/base/drops';
import { AccessLevels, AccountTypes } from '#/base/enums';
import { HexEncoding } from '#/base/strings';
import { recordOf } from '#/base/unknown';
import { AccountLib, type XRPL_Account } from '#/ledger/account';
import type { XrplDefinitionsBase } from '#/ledger/codec';
import type { SignableTransaction } from '#/ledger/model/factory';
import type { SigningResult } from '#/ledger/model/sign';
import { highestOutlay } from '#/ledger/model/transactions/outlay';
import { getNextNumber } from '#/ledger/network/next-number';
import { CalculateAvailableBalance } from '#/ledger/network/reserve';
import { BigNumber } from '#/platform/decimal';
import type { Account } from '#/storage/models/account';
import { AccountRepository } from '#/storage/repositories';
import type { AuthMethods } from './signature';
import { findSigners } from './signers';

/** Drops. */
const HIGHEST_FEE = 100;
const HIGHEST_LEDGER = 0xffff_ffff;

const asfDisableMaster = 4;

/**
 * How many drops of a service fee can still be paid when its transaction has succeeded, whatever that has spent by then. No
 * more may be announced. Below zero there is to be none at all.
 */
export async function affordableServiceFee(account: Account, transaction: object): Promise<BigNumber> {
  if (!isCharged(account, transaction)) return new BigNumber(-1);
  const available = new BigNumber(CalculateAvailableBalance(account)).times(DROPS_PER_UNIT);
  return available.minus(await highestOutlay(recordOf(transaction)));
}

function isCharged(account: Account, transaction: object): boolean {
  const { TransactionType, SetFlag, Delegate } = recordOf(transaction);
  const keys = AccountRepository.isSignable(account) ? findSigners(account) : undefined;
  // A card signs one transaction at a time. Whoever only holds the regular key of an account isn't charged.
  const isOnCard = [keys?.signer, keys?.signerDelegate].some((holder) => holder?.type === AccountTypes.Tangem);
  if (!keys || isOnCard || account.accessLevel !== AccessLevels.Full) return false;
  // It would be taken from the account that he signs for.
  if (Delegate) return false;
  // Afterwards the key that signs both no longer counts.
  if (TransactionType === 'AccountSet' && Number(SetFlag) === asfDisableMaster) return false;
  return TransactionType !== 'SetRegularKey' || !keys.signerDelegate;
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
    LastLedgerSequence: Math.min(Number(LastLedgerSequence) + transaction.DefaultLastLedgerOffset, HIGHEST_LEDGER),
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

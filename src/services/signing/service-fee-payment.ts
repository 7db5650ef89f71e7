/**
 * Makes the payment of the service fee. It is a second transaction, signed together with the one that the fee is for.
 */
import { AppConfig } from '#/base/constants';
import { DROPS_PER_UNIT } from '#/base/drops';
import { hasOwnKey } from '#/base/enums';
import { HexEncoding } from '#/base/strings';
import { recordOf } from '#/base/unknown';
import { AccountLib, type XRPL_Account } from '#/ledger/account';
import type { XrplDefinitionsBase } from '#/ledger/codec';
import type { SignableTransaction } from '#/ledger/model/factory';
import type { SigningResult } from '#/ledger/model/sign';
import { highestOutlay } from '#/ledger/model/transactions/highest-outlay';
import { getNextNumber } from '#/ledger/network/next-number';
import { CalculateAvailableBalance } from '#/ledger/network/reserve';
import { BigNumber } from '#/platform/decimal';
import type { Account } from '#/storage/models/account';
import { AccountRepository } from '#/storage/repositories';
import { type AuthMethods, signedBy } from './signature';
import { mayNeedCard } from './signers';

/** Drops. */
const HIGHEST_FEE = 100;
const HIGHEST_LEDGER = 0xffff_ffff;

const asfDisableMaster = 4;

/**
 * Returns how many drops the account can still pay after the transaction, even if that spends as much as it can. A
 * higher service fee must not be shown. A negative result means that there must be no fee at all.
 */
export async function affordableServiceFee(account: Account, transaction: object): Promise<BigNumber> {
  if (!isCharged(account, transaction)) return new BigNumber(-1);
  const available = new BigNumber(CalculateAvailableBalance(account)).times(DROPS_PER_UNIT);
  return available.minus(await highestOutlay(recordOf(transaction)));
}

function isCharged(account: Account, transaction: object): boolean {
  const { TransactionType, SetFlag, Delegate } = recordOf(transaction);
  const { signer, signerDelegate } = AccountRepository.getKeyHolders(account);
  // There is no fee if a card signs, because it signs one transaction at a time, or if the signer only has the regular
  // key.
  if (!(signer ?? signerDelegate) || mayNeedCard(account) || !hasOwnKey(account)) return false;
  // The fee would be paid by the account that has delegated the signing.
  if (Delegate) return false;
  // After this transaction, the key that signs both is disabled.
  if (TransactionType === 'AccountSet' && Number(SetFlag) === asfDisableMaster) return false;
  return TransactionType !== 'SetRegularKey' || !signerDelegate;
}

/** Returns `undefined` if no service fee was accepted. */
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
    // The payment uses the next sequence number. A transaction with a ticket doesn't use one up, and new tickets use up
    // several.
    Sequence: (Sequence ? Number(Sequence) + 1 : await getNextNumber(String(Account))) + Number(TicketCount ?? 0),
    // The backend gets this payment at once. Without an end, it could be submitted on any later day, or on another
    // network.
    LastLedgerSequence: Math.min(Number(LastLedgerSequence) + transaction.DefaultLastLedgerOffset, HIGHEST_LEDGER),
    ...(NetworkID !== undefined && { NetworkID }),
    Amount: String(serviceFee),
    Fee: String(Math.min(Number(Fee) || HIGHEST_FEE, HIGHEST_FEE)),
  };
  return signedBy(signingAccount, AccountLib.sign(payment, signingAccount, definitions), signMethod);
}

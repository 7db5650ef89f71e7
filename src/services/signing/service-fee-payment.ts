/**
 * The service fee is paid by a transaction of its own, signed together with the one that it is for.
 */
import { AppConfig } from '#/base/constants';
import { HexEncoding } from '#/base/strings';
import { AccountLib, type XRPL_Account } from '#/ledger/account';
import type { XrplDefinitionsBase } from '#/ledger/codec';
import type { SignableTransaction } from '#/ledger/model/factory';
import type { SigningResult } from '#/ledger/model/sign';
import { LedgerService } from '#/ledger/network/ledger-service';
import type { AuthMethods } from './signature';

/** Drops. */
const HIGHEST_FEE = 100;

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
  const { Account, Sequence, Fee, NetworkID } = transaction.JsonForSigning;
  const payment = {
    TransactionType: 'Payment',
    Account,
    InvoiceID: signedResult.id,
    Memos: [{ Memo: { MemoData: HexEncoding.toHex('Kelvo Service Fee').toUpperCase() } }],
    Destination: AppConfig.feeAccount,
    // A transaction with a ticket leaves the account's number alone.
    Sequence: Sequence ? Number(Sequence) + 1 : await LedgerService.getAccountSequence(String(Account)),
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

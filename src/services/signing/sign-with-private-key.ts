/**
 * Signs with a key from the phone's vault.
 */
import { hasOwnKey } from '#/base/enums';
import { AccountLib } from '#/ledger/account';
import { NetworkService } from '#/ledger/network/network-service';
import type { Account } from '#/storage/models/account';
import { Vault } from '#/storage/vault';
import { getServiceFeeTx } from './service-fee-payment';
import { type AuthMethods, announced, type Signature, signedBy, type VaultRequest } from './signature';

/** Resolves to `undefined` if the key doesn't open the signer's vault. */
export async function signWithPrivateKey(
  { transaction, account, multiSign, confirm }: VaultRequest,
  { publicKey, accessLevel }: Account,
  encryptionKey: string,
  method: AuthMethods,
): Promise<Signature | undefined> {
  if (!encryptionKey) throw new Error('Encryption key is required for signing with private key!');
  if (!publicKey || !hasOwnKey({ accessLevel })) throw new Error('Preferred signer is required!');
  const privateKey = await Vault.open(publicKey, encryptionKey);
  if (!privateKey) return undefined;
  // This comes after the vault has opened, so a wrong key is never confirmed, and before anything
  // is signed: if it rejects, no signature is made.
  await confirm(publicKey);

  const signingAccount = AccountLib.derive.privatekey(privateKey);
  // Either step must come before `AccountLib.sign`. With `signAs`, the signature counts for
  // `account`, even if the key belongs to the holder of its regular key. Several signers must sign
  // the same content, so no fields are filled in for them here.
  if (multiSign) signingAccount.signAs(account.address);
  else transaction.populateFields({ publicKey });
  const definitions = NetworkService.getNetworkDefinitions();
  const signed = AccountLib.sign(announced(transaction), signingAccount, definitions);
  const result = signedBy(signingAccount, signed, method);
  // With several signers, there is no payment of a service fee.
  if (multiSign) return { result };
  // The payment reads its sequence number and expiry from the same transaction and carries the
  // `id` of the signature as its invoice, so it can only be made now.
  return { result, serviceFeeTx: await getServiceFeeTx(transaction, result, signingAccount, definitions, method) };
}

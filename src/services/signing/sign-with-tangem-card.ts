/**
 * Signs with a key that never leaves its card.
 */
import { askCard, type TangemCard, TangemSdk } from '#/base/card';
import { AccountLib } from '#/ledger/account';
import { CARD_LEDGERS } from '#/ledger/model/sign';
import { NetworkService } from '#/ledger/network/network-service';
import { openCardSession } from '#/services/cards/card-session';
import { TangemHelpers } from '#/services/cards/tangem-helpers';
import { AuthMethods, announced, type Signature, type VaultRequest } from './signature';

/** The milliseconds for which the card's confirmation stays on the screen, and the reader stays open. */
const CONFIRMATION_MS = 2000;
const SESSION_MS = 10_000;

export async function signWithTangemCard(
  { transaction, account, multiSign, confirm }: VaultRequest,
  card?: TangemCard,
): Promise<Signature> {
  if (!card) throw new Error('No card details provided for signing!');
  const signerPubKey = TangemHelpers.GetWalletDerivedPublicKey(card);
  // The card is already at the phone, so this must not ask the user anything.
  await confirm(signerPubKey);
  if (!multiSign) transaction.populateFields({ lastLedgerOffset: CARD_LEDGERS, publicKey: signerPubKey });
  const definitions = NetworkService.getNetworkDefinitions();
  const json = announced(transaction);
  const signAs = multiSign ? account.address : undefined;
  const prepared = AccountLib.rawSigning.prepare(json, signerPubKey, multiSign, definitions, signAs);

  const signature = await askCard(async () => {
    const answer = await signHash(card, prepared.hashToSign);
    await new Promise((resolve) => setTimeout(resolve, CONFIRMATION_MS));
    return answer;
  });
  // The user may have searched for the card for many minutes.
  if (!multiSign) await transaction.checkTime();
  const { id, signedTransaction } = signAs
    ? AccountLib.rawSigning.completeMultiSigned(json, [{ pubKey: signerPubKey, signature, signAs }], definitions)
    : AccountLib.rawSigning.complete(prepared, signature, definitions);
  const signers = [account.address];
  return { result: { id, signedTransaction, signers, signerPubKey, signMethod: AuthMethods.TANGEM } };
}

async function signHash(card: TangemCard, hash: string): Promise<string> {
  const closeSession = openCardSession({ attestationMode: 'offline' }, 'Unexpected error in startSession TangemSDK');
  try {
    const { signatures } = await TangemSdk.sign(TangemHelpers.GetSignOptions(card, hash));
    return [signatures].flat()[0] ?? '';
  } finally {
    closeSession(SESSION_MS);
  }
}

/**
 * Finds out what has changed since people have accepted a transaction. Everything here rejects with a message for
 * people if the transaction must not be signed any more.
 */
import { Localize } from '#/base/localize';
import { recordOf } from '#/base/unknown';
import { helpful } from '#/base/within';
import { AccountLib } from '#/ledger/account';
import { Overtaken } from '#/ledger/model/sign';
import { LedgerService } from '#/ledger/network/ledger-service';
import { NetworkService } from '#/ledger/network/network-service';
import type { Payload } from '#/services/payload/payload';
import { SignedRequests } from '#/services/payload/signed-requests';
import { runChecks } from './run-checks';
import type { Accepted } from './signing-run';

/** Call it when the key is ready. `publicKey` belongs to that key. */
export async function checkAgain(accepted: Accepted, publicKey: string): Promise<void> {
  const { transaction, source, payload } = accepted;
  const isPseudo = transaction.isPseudo();
  const forLedger = isPseudo ? [] : [() => checkKey(source.address, publicKey), () => checkFee(accepted)];
  // If the requester has withdrawn the request, that is the best reason.
  const checks = [() => checkRequest(payload), () => transaction.checkPlace(source), ...forLedger];
  await runChecks(checks, async () => {});
  // The connection may have been lost meanwhile. Without the latest ledger, nobody can say when the signature expires.
  if (!isPseudo) await LedgerService.whenLastLedgerIsKnown();
}

/**
 * Rejects if the request was signed or withdrawn. Also rejects if the backend can't be reached, but with another
 * message, because the request may still be valid then.
 */
export async function checkRequest(payload?: Payload): Promise<void> {
  if (payload && (await SignedRequests.restore(payload.getPayloadUUID()))) {
    throw new Error(Localize.t('payload.payloadAlreadySigned'));
  }
  await payload?.validate().catch((cause) => {
    throw payload.isInvalid ? cause : new Error(Localize.t('payload.notSignedWithoutAnswer'), { cause });
  });
}

/** The account may have removed the key. The sequence number doesn't show that, because there are tickets. */
async function checkKey(address: string, publicKey: string): Promise<void> {
  // If the ledger doesn't know the account, or the node doesn't answer, the stored keys are used.
  const reply = recordOf(await LedgerService.getAccountInfo(address).catch(() => undefined));
  const holder = AccountLib.rawSigning.accountAddress(publicKey);
  const isRemoved =
    holder === address
      ? recordOf(reply.account_flags).disableMasterKey
      : reply.account_data && recordOf(reply.account_data).RegularKey !== holder;
  if (isRemoved) throw new Overtaken();
}

/** The fee that the user chose may be too low now. A fee that came with the request can't be changed by the user. */
async function checkFee({ transaction, payload }: Accepted): Promise<void> {
  if (payload && (payload.isMultiSign() || !payload.leavesOpen('Fee'))) return;
  const answer = NetworkService.getAvailableNetworkFee(transaction.JsonForSigning);
  const offer = await helpful(answer).catch(() => undefined);
  const [least] = offer?.availableFees ?? [];
  if (!least || Number(transaction._tx.Fee) >= Number(least.value)) return;
  NetworkService.emit('feeRise');
  throw new Error(`${Localize.t('payload.notSignedFeeRise')} ${Localize.t('payload.feeKeepsRising')}`);
}

/**
 * Asks before a transaction is signed whose fees are high. The requester, a node or the backend may have set them.
 */
import { Localize } from '#/base/localize';
import { helpful } from '#/base/within';
import { NetworkService } from '#/ledger/network/network-service';
import { nativeAmount } from '#/screens/components/native-amount';
import type { SigningCheck } from '#/services/signing/signing-run';
import { acceptServiceFee, findHighFees, payerOf } from './high-fee';

export const warnOfCost: SigningCheck = async ({ transaction, source }, ask) => {
  const { _tx: json, ServiceFee: serviceFee = 0 } = transaction;
  const cost = { fee: Number(json.Fee ?? 0), transaction: json, payer: payerOf(transaction, source), serviceFee };
  if (findHighFees(cost).length === 0) return;
  // Only a node knows whether the network is busy, or what the hooks cost.
  const answer = NetworkService.getAvailableNetworkFee(transaction.JsonForSigning);
  const offer = await helpful(answer).catch(() => undefined);
  const high = findHighFees({ ...cost, least: offer?.availableFees[0]?.value });
  if (high.length === 0) return;
  const fees = high.map(({ name, drops }) => `${nativeAmount(drops)} (${Localize.t(name)})`).join(', ');
  await ask({
    type: 'warning',
    title: Localize.t('global.warning'),
    text: Localize.t('payload.highFees', { fees }),
    back: Localize.t('global.back'),
    proceed: Localize.t('global.continue'),
  });
  await acceptServiceFee(serviceFee);
};

/**
 * Asks before a transaction is signed whose fees are high. The requester, a node or the backend may have set them.
 */
import { Localize } from '#/base/localize';
import { helpful } from '#/base/within';
import { NetworkService } from '#/ledger/network/network-service';
import { BigNumber } from '#/platform/decimal';
import { nativeAmount } from '#/screens/components/native-amount';
import type { SigningCheck } from '#/services/signing/signing-run';
import { beyondLedgerFee, isCostHigh, payerOf } from './high-fee';

export const warnOfCost: SigningCheck = async ({ transaction, source }, ask) => {
  const { _tx: json, ServiceFee = 0 } = transaction;
  const fee = new BigNumber(Number(json.Fee ?? 0));
  const payer = payerOf(transaction, source);
  const isHigh = (least?: string) => isCostHigh(beyondLedgerFee(fee, json, { least, payer }).plus(ServiceFee), payer);
  if (!isHigh()) return;
  // Only a node knows whether the network is busy, or what the hooks cost.
  const answer = NetworkService.getAvailableNetworkFee(transaction.JsonForSigning);
  const offer = await helpful(answer).catch(() => undefined);
  if (!isHigh(offer?.availableFees[0]?.value)) return;
  await ask({
    type: 'warning',
    title: Localize.t('global.warning'),
    text: Localize.t('payload.highFees', { fees: nativeAmount(fee.plus(ServiceFee)) }),
    back: Localize.t('global.back'),
    proceed: Localize.t('global.continue'),
  });
};

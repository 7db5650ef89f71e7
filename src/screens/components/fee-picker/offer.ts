/**
 * What a transaction costs: the levels that the ledger offers, and what the maker asks for its service.
 */
import { LoggerService } from '#/base/logger';
import type { FeeLevels } from '#/ledger/network/network-fee';
import { NetworkService } from '#/ledger/network/network-service';
import type { ServiceFee } from '#/services/backend-replies';
import { BackendService } from '#/services/backend-service';
import type { Payload } from '#/services/payload/payload';
import { canPayServiceFee } from '#/services/signing/service-fee-payment';
import type { Account } from '#/storage/models/account';

const logger = LoggerService.createLogger('Fees');

export const noServiceFee: ServiceFee = { type: 'LOW', value: '0', note: undefined };

export interface ServiceOffer {
  fee: ServiceFee;
  /** Where the fee is a share of the amount. */
  percentage: number;
}

const free: ServiceOffer = { fee: noServiceFee, percentage: 0 };

/** Nothing when the backend has no answer. */
export async function getServiceOffer(
  txJson: object,
  source?: Account,
  payload?: Payload,
): Promise<ServiceOffer | undefined> {
  const isPossible = (drops: string) => !source || canPayServiceFee(source, txJson, drops);
  if (payload?.isMultiSign() || !isPossible('0')) return free;
  try {
    const reply = await BackendService.getServiceFee(txJson, payload?.getPayloadUUID());
    const { availableFees, suggested, feePercentage = 0 } = reply;
    const fee = availableFees.find(({ type }) => type === suggested) ?? availableFees[0];
    if (!fee) return undefined;
    return isPossible(fee.value) ? { fee, percentage: feePercentage } : free;
  } catch (failure) {
    logger.warn('getServiceFee', failure);
  }
}

export const getNetworkOffer = (txJson: object): Promise<FeeLevels> => NetworkService.getAvailableNetworkFee(txJson);

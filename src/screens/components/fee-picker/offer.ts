/**
 * What a transaction costs: the levels that the ledger offers, and what the maker asks for its service.
 */
import { LoggerService } from '#/base/logger';
import { recordOf } from '#/base/unknown';
import type { FeeLevels } from '#/ledger/network/network-fee';
import { NetworkService } from '#/ledger/network/network-service';
import { BigNumber } from '#/platform/decimal';
import type { ServiceFee } from '#/services/backend-replies';
import { BackendService } from '#/services/backend-service';
import type { Payload } from '#/services/payload/payload';
import { affordableServiceFee } from '#/services/signing/service-fee-payment';
import type { Account } from '#/storage/models/account';

const logger = LoggerService.createLogger('Fees');

export const noServiceFee: ServiceFee = { type: 'LOW', value: '0', note: undefined };

export interface ServiceOffer {
  fee: ServiceFee;
  /** Where the fee is a share of the amount. */
  percentage: number;
}

const free: ServiceOffer = { fee: noServiceFee, percentage: 0 };

/** None when the backend has no answer, and none that couldn't be paid beside the transaction and its fee. */
export async function getServiceOffer(txJson: object, source?: Account, payload?: Payload): Promise<ServiceOffer> {
  if (payload?.isMultiSign()) return free;
  const affordable = source && (await affordableServiceFee(source, { ...txJson, Fee: undefined }));
  if (affordable?.lt(0)) return free;
  const [offer, fee] = await Promise.all([askBackend(txJson, payload), highestFee(txJson, payload)]);
  return affordable?.minus(fee).lt(offer.fee.value) ? free : offer;
}

async function askBackend(txJson: object, payload?: Payload): Promise<ServiceOffer> {
  try {
    const reply = await BackendService.getServiceFee(txJson, payload?.getPayloadUUID());
    const { availableFees, suggested, feePercentage = 0 } = reply;
    const fee = availableFees.find(({ type }) => type === suggested) ?? availableFees[0];
    if (fee) return { fee, percentage: feePercentage };
  } catch (failure) {
    logger.warn('getServiceFee', failure);
  }
  return free;
}

/** Where people choose it, the most that they can choose. */
async function highestFee(txJson: object, payload?: Payload): Promise<BigNumber> {
  const { Fee } = recordOf(txJson);
  if (Fee !== undefined && !payload?.leavesOpen('Fee')) return new BigNumber(String(Fee));
  const { availableFees } = await getNetworkOffer(txJson);
  return BigNumber.max(0, ...availableFees.map(({ value }) => value));
}

const underWay = new WeakMap<object, Promise<FeeLevels>>();

/** The service's offer needs it, too: both wait for one answer. */
export function getNetworkOffer(txJson: object): Promise<FeeLevels> {
  const asked =
    underWay.get(txJson) ?? NetworkService.getAvailableNetworkFee(txJson).finally(() => underWay.delete(txJson));
  underWay.set(txJson, asked);
  return asked;
}

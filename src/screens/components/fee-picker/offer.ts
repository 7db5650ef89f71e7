/**
 * What a transaction costs: the levels that the ledger offers, and what the maker asks for its service.
 */
import { LoggerService } from '#/base/logger';
import { recordOf } from '#/base/unknown';
import { within } from '#/base/within';
import type { FeeLevels } from '#/ledger/network/network-fee';
import { NetworkService } from '#/ledger/network/network-service';
import { BigNumber } from '#/platform/decimal';
import type { ServiceFee } from '#/services/backend-replies';
import { BackendService } from '#/services/backend-service';
import type { Payload } from '#/services/payload/payload';
import { affordableServiceFee } from '#/services/signing/service-fee-payment';
import type { Account } from '#/storage/models/account';

const logger = LoggerService.createLogger('Fees');

export interface ServiceOffer {
  fee: ServiceFee;
  /** Where the fee is a share of the amount. */
  percentage: number;
}

export const free: ServiceOffer = { fee: { type: 'LOW', value: '0', note: undefined }, percentage: 0 };

interface Question {
  txJson: object;
  /** Who signs: some accounts pay none. */
  source?: Account;
  payload?: Payload;
  /** The offer that shows. It stays as long as the backend doesn't say anything else. */
  known?: ServiceOffer;
}

/** Seconds. People wait for it before they can pay. */
const patience = 5;

/** None that couldn't be paid beside the transaction and its fee. */
export async function getServiceOffer({ txJson, source, payload, known = free }: Question): Promise<ServiceOffer> {
  if (payload && !payload.shouldSubmit()) return free;
  const affordable = source && (await affordableServiceFee(source, { ...txJson, Fee: undefined }));
  if (affordable?.lt(0)) return free;
  const { Fee } = recordOf(txJson);
  const settledFee = payload?.leavesOpen('Fee') ? undefined : Fee;
  const [offer = known, fee] = await Promise.all([
    askBackend(txJson, settledFee !== undefined, payload),
    settledFee === undefined ? highestFee(txJson) : new BigNumber(String(settledFee)),
  ]);
  return affordable?.minus(fee).lt(offer.fee.value) ? free : offer;
}

/** Nothing without an answer. Its first offer goes with a fee that people choose, the suggested one with a settled fee. */
async function askBackend(txJson: object, isSettled: boolean, payload?: Payload): Promise<ServiceOffer | undefined> {
  try {
    const answer = BackendService.getServiceFee(txJson, payload?.getPayloadUUID());
    const { availableFees, suggested, feePercentage = 0 } = await within(patience, answer, 'No service fee in time');
    const fee = (isSettled && availableFees.find(({ type }) => type === suggested)) || availableFees[0];
    return fee && { fee, percentage: feePercentage };
  } catch (failure) {
    logger.warn('getServiceFee', failure);
  }
}

/** The most that people can choose. */
async function highestFee(txJson: object): Promise<BigNumber> {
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

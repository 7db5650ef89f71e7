/**
 * Finds out what a transaction costs: the levels of the network fee, and the service fee of the app's maker.
 */
import { LoggerService } from '#/base/logger';
import { recordOf } from '#/base/unknown';
import { helpful } from '#/base/within';
import type { FeeLevels } from '#/ledger/network/network-fee';
import { NetworkService } from '#/ledger/network/network-service';
import { BigNumber } from '#/platform/decimal';
import { meetServiceFee } from '#/screens/components/fee-list/high-fee';
import type { ServiceFeeLevel } from '#/services/backend-replies';
import { BackendService } from '#/services/backend-service';
import type { Payload } from '#/services/payload/payload';
import { affordableServiceFee } from '#/services/signing/service-fee-payment';
import type { Account } from '#/storage/models/account';

const logger = LoggerService.createLogger('Fees');

/** Milliseconds to wait after a change of the transaction before its fees are loaded again. */
export const PAUSE = 750;

export interface ServiceOffer {
  fee: ServiceFeeLevel;
  /** 0 unless the fee is a share of the amount. */
  percentage: number;
}

export const free: ServiceOffer = { fee: { type: 'LOW', value: '0', note: undefined }, percentage: 0 };

interface Question {
  txJson: object;
  /** The account that signs. Some accounts pay no service fee. */
  source?: Account;
  payload?: Payload;
  /** The offer on the screen. It stays if the backend has no other one. */
  known?: ServiceOffer;
}

/** Returns no service fee if the account can't pay it in addition to the transaction and the network fee. */
export async function fetchServiceFee({ txJson, source, payload, known = free }: Question): Promise<ServiceOffer> {
  if (payload && !payload.shouldSubmit()) return free;
  const affordable = source && (await affordableServiceFee(source, { ...txJson, Fee: undefined }));
  if (affordable?.lt(0)) return free;
  const { Fee } = recordOf(txJson);
  const settledFee = payload?.leavesOpen('Fee') ? undefined : Fee;
  const [offer = known, fee] = await Promise.all([
    askBackend(txJson, settledFee !== undefined, payload),
    settledFee === undefined ? suggestedFee(txJson) : new BigNumber(String(settledFee)),
  ]);
  if (affordable?.minus(fee).lt(offer.fee.value)) return free;
  await meetServiceFee(Number(offer.fee.value));
  return offer;
}

/**
 * Resolves to `undefined` if the backend doesn't answer. Its first fee is meant for transactions whose network fee
 * people choose, and the suggested one for those whose network fee is set already.
 */
async function askBackend(txJson: object, isSettled: boolean, payload?: Payload): Promise<ServiceOffer | undefined> {
  try {
    const answer = BackendService.getServiceFee(txJson, payload?.getPayloadUUID());
    const { availableFees, suggested, feePercentage = 0 } = await helpful(answer);
    const fee = (isSettled && availableFees.find(({ type }) => type === suggested)) || availableFees[0];
    return fee && { fee, percentage: feePercentage };
  } catch (failure) {
    logger.warn('getServiceFee', failure);
  }
}

/** Returns the drops that people pay unless they choose another fee. The highest one is huge when ledgers are full. */
async function suggestedFee(txJson: object): Promise<BigNumber> {
  const { availableFees, suggested } = await fetchFees(txJson);
  return new BigNumber(availableFees.find(({ type }) => type === suggested)?.value ?? 0);
}

const underWay = new WeakMap<object, Promise<FeeLevels>>();

/** The service fee depends on this answer, too, so both use the same request. */
export function fetchFees(txJson: object): Promise<FeeLevels> {
  const asked =
    underWay.get(txJson) ?? NetworkService.getAvailableNetworkFee(txJson).finally(() => underWay.delete(txJson));
  underWay.set(txJson, asked);
  return asked;
}

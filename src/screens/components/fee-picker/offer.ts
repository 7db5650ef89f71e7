/**
 * What a transaction costs: the levels that the ledger offers, and what the maker asks for its service.
 */
import { AccessLevels, AccountTypes } from '#/base/enums';
import { LoggerService } from '#/base/logger';
import type { FeeLevels } from '#/ledger/network/network-fee';
import { NetworkService } from '#/ledger/network/network-service';
import type { ServiceFee } from '#/services/backend-replies';
import { BackendService } from '#/services/backend-service';
import type { Payload } from '#/services/payload/payload';
import type { Account } from '#/storage/models/account';

const logger = LoggerService.createLogger('Fees');

export const noServiceFee: ServiceFee = { type: 'LOW', value: '0', note: undefined };

export interface ServiceOffer {
  fee: ServiceFee;
  /** Where the fee is a share of the amount. */
  percentage: number;
}

/** A card can't sign the payment of a service fee, and whoever signs for an account by its regular key isn't charged. */
const isCharged = ({ accessLevel, type }: Account) => accessLevel === AccessLevels.Full && type !== AccountTypes.Tangem;

/** Nothing when the backend has no answer. */
export async function getServiceOffer(
  txJson: object,
  source?: Account,
  payload?: Payload,
): Promise<ServiceOffer | undefined> {
  if (source && !isCharged(source)) return { fee: noServiceFee, percentage: 0 };
  try {
    const reply = await BackendService.getServiceFee(txJson, payload?.getPayloadUUID());
    const { availableFees, suggested, feePercentage = 0 } = reply;
    const fee = availableFees.find(({ type }) => type === suggested) ?? availableFees[0];
    return fee && { fee, percentage: feePercentage };
  } catch (failure) {
    logger.warn('getServiceFee', failure);
  }
}

export const getNetworkOffer = (txJson: object): Promise<FeeLevels> => NetworkService.getAvailableNetworkFee(txJson);

/**
 * Codes of issuers that add their token to the wallet of whoever scans them.
 */

import { Localize } from '#/base/localize';
import { needsNetworkId } from '#/ledger/codec/network-id';
import { TrustSet } from '#/ledger/model/transactions/trust-set';
import { NetworkService } from '#/ledger/network/network-service';
import { Payload } from '#/services/payload/payload';

/** A local request. Of the template only what the review shows is taken over. */
export function requestOfTemplate(template: Record<string, unknown>): Payload {
  const { TransactionType, NetworkID, Account, LimitAmount, Flags, Memos } = template;
  const networkId = NetworkService.getNetworkId();
  const isOfThisNetwork = NetworkID ? NetworkID === networkId : !needsNetworkId(networkId);
  if (!isOfThisNetwork) throw new Error(Localize.t('payload.payloadForceNetworkError'));
  if (TransactionType !== 'TrustSet') throw new Error(Localize.t('scan.theQRIsNotWhatWeExpect'));

  const given = Object.entries({ Account, LimitAmount, Flags, Memos }).filter(([, value]) => value !== undefined);
  const trustSet = new TrustSet(Object.fromEntries(given));
  const instruction = Localize.t('asset.addingAssetReserveDescription', {
    ownerReserve: NetworkService.getNetworkReserve().OwnerReserve,
    nativeAsset: NetworkService.getNativeAsset(),
  });
  return Payload.build(trustSet.JsonForSigning, instruction);
}

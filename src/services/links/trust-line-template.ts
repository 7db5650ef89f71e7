/**
 * Codes with which issuers let people add their token to the wallet.
 */

import { Localize } from '#/base/localize';
import { needsNetworkId } from '#/ledger/codec/network-id';
import { TrustSet } from '#/ledger/model/transactions/trust-set';
import { NetworkService } from '#/ledger/network/network-service';
import { Payload } from '#/services/payload/payload';

/** A code can't set these members. */
const setByApp = [
  'Fee',
  'Sequence',
  'LastLedgerSequence',
  'NetworkID',
  'SigningPubKey',
  'TxnSignature',
  'Signers',
  'hash',
];

/** Makes a request of the app itself. */
export function requestOfTemplate(template: Record<string, unknown>): Payload {
  const { TransactionType, NetworkID } = template;
  const networkId = NetworkService.getNetworkId();
  // A template that names a network must match the current one strictly, so the text "5" doesn't
  // match the number 5. Without a `NetworkID`, or with 0, it only passes on networks that don't
  // need one in their transactions.
  const isOfThisNetwork = NetworkID ? NetworkID === networkId : !needsNetworkId(networkId);
  if (!isOfThisNetwork) throw new Error(Localize.t('payload.payloadForceNetworkError'));
  if (TransactionType !== 'TrustSet') throw new Error(Localize.t('scan.theQRIsNotWhatWeExpect'));

  // Filters by exact name into a new object, so the caller's template stays as it was. Everything
  // else, such as `Flags` or `QualityIn`, reaches the transaction that the user signs.
  const given = Object.entries(template).filter(([name]) => !setByApp.includes(name));
  const trustSet = new TrustSet(Object.fromEntries(given));
  const instruction = Localize.t('asset.addingAssetReserveDescription', {
    ownerReserve: NetworkService.getNetworkReserve().OwnerReserve,
    nativeAsset: NetworkService.getNativeAsset(),
  });
  return Payload.build(trustSet.JsonForSigning, instruction);
}

/**
 * Makes sure that the network and the node in use aren't removed.
 */
import { NetworkRailsChangesType } from '#/base/enums';
import { Localize } from '#/base/localize';
import { NetworkService } from '#/ledger/network/network-service';
import type { NetworkChanges } from '#/storage/repositories/network-repository';

const { RemovedNetwork, RemovedNode } = NetworkRailsChangesType;

/** Returns the reason why the changes can't be made now, if there is one. */
export function refusalOf(changes: NetworkChanges): string | undefined {
  const { key, name: currentNetwork, defaultNode } = NetworkService.getNetwork();
  const connectedNode = defaultNode?.endpoint;
  if (changes[key]?.some(({ type }) => type === RemovedNetwork)) {
    return Localize.t('settings.syncRailsRemoveNetworkWarning', { currentNetwork });
  }
  const all = Object.values(changes).flat();
  if (all.some(({ type, value }) => type === RemovedNode && value === connectedNode)) {
    return Localize.t('settings.syncRailsRemoveNodeWarning', { connectedNode });
  }
}

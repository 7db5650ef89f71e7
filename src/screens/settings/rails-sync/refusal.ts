/**
 * Nobody's network or node is taken away while it is in use.
 */
import { NetworkRailsChangesType } from '#/base/enums';
import { Localize } from '#/base/localize';
import { NetworkService } from '#/ledger/network/network-service';
import type { NetworkChanges } from '#/storage/repositories/network-repository';

const { RemovedNetwork, RemovedNode } = NetworkRailsChangesType;

/** Why the changes can't be made now, if they can't. */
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

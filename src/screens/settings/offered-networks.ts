/**
 * The networks that people can choose from. Only developers see test networks.
 */
import { NetworkType } from '#/base/enums';
import type { Network } from '#/storage/models/network';
import { CoreRepository, NetworkRepository } from '#/storage/repositories';

export function offeredNetworks(): Network[] {
  const isDeveloper = CoreRepository.isDeveloperModeEnabled();
  return [...NetworkRepository.getNetworks(isDeveloper ? undefined : { type: NetworkType.Main })];
}

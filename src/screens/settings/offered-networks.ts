/**
 * The networks that people can choose from: only those that deal in real money, unless they develop.
 */
import { NetworkType } from '#/base/enums';
import type { Network } from '#/storage/models/network';
import { CoreRepository, NetworkRepository } from '#/storage/repositories';

export function offeredNetworks(): Network[] {
  const isDeveloper = CoreRepository.isDeveloperModeEnabled();
  return [...NetworkRepository.getNetworks(isDeveloper ? undefined : { type: NetworkType.Main })];
}

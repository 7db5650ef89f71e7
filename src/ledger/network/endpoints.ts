/**
 * The addresses at which the app connects to the nodes of a network.
 */
import { Platform } from 'react-native';
import { GetAppVersionCode } from '#/base/app-utils';
import { NetworkConfig } from '#/base/constants';
import { isOwnNode } from '#/base/endpoints';
import type { Network } from '#/storage/models/network';

const builtIn = new Set(NetworkConfig.networks.flatMap(({ nodes }) => nodes));
const clusters = new Set(NetworkConfig.clusterEndpoints.filter(isOwnNode));

/** The path with which the app introduces itself to the maker's own nodes. */
const originPath = () => `/kelvo/${GetAppVersionCode()}/${Platform.OS}`;

/** The default node comes first. */
export function endpointsOf({ nodes, defaultNode }: Network, userId?: string): string[] {
  const first = defaultNode?.endpoint;
  const stored = nodes.map(({ endpoint }) => endpoint);
  const ordered = first ? [first, ...stored.filter((endpoint) => endpoint !== first)] : stored;
  return ordered.map((endpoint) => addressOf(endpoint, userId));
}

/** Returns the name of the node as people know it. `address` is where the app connects to. */
export const nodeAt = ({ nodes }: Network, address: string, userId?: string): string =>
  nodes.find(({ endpoint }) => addressOf(endpoint, userId) === address)?.endpoint ?? '';

function addressOf(endpoint: string, userId?: string): string {
  const user = userId ? `?user_id=${userId}` : '';
  if (clusters.has(endpoint)) return endpoint + originPath() + user;
  if (builtIn.has(endpoint)) return endpoint;
  return `${NetworkConfig.customNodeProxy}/${endpoint.replace(/^wss?:\/\//i, '')}${user}`;
}

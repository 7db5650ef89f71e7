/**
 * Networks with a higher id are named in each of their transactions. Those up to here are named in none.
 */
const lastSilentNetworkId = 1024;

export const needsNetworkId = (networkId = 0): boolean => networkId > lastSilentNetworkId;

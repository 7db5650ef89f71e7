/**
 * Transactions contain the id of their network if it is higher than this one. Networks up to this id are never named.
 */
const lastSilentNetworkId = 1024;

export const needsNetworkId = (networkId = 0): boolean => networkId > lastSilentNetworkId;

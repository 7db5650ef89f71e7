/**
 * Ids of the ledger amendments that the app knows: the first half of the SHA-512 of the name, in upper-case hex.
 */
import { sha512 } from '@noble/hashes/sha2.js';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';

const names = [
  'Hooks',
  'Flow',
  'FlowCross',
  'DepositAuth',
  'Checks',
  'DepositPreauth',
  'MultiSignReserve',
  'DeletableAccounts',
  'RequireFullyCanonicalSig',
  'HardenedValidations',
  'NegativeUNL',
  'TicketBatch',
  'FlowSortStrands',
  'CheckCashMakesTrustLine',
  'ExpandedSignerList',
  'NonFungibleTokensV1_1',
  'NonFungibleTokensV1',
  'BalanceRewards',
  'PaychanAndEscrowForTokens',
  'URIToken',
  'CryptoConditionsSuite',
  'Import',
  'fix1781',
  'fix1513',
  'fix1571',
  'fix1543',
  'fix1623',
  'fix1515',
  'fix1578',
  'fixQualityUpperBound',
  'fixTakerDryOfferRemoval',
  'fixMasterKeyAsRegularKey',
  'fixCheckThreading',
  'fixPayChanRecipientOwnerDir',
  'fixAmendmentMajorityCalc',
  'fixSTAmountCanonicalize',
  'fixRmSmallIncreasedQOffers',
  'fixUniversalNumber',
  'fixNonFungibleTokensV1_2',
  'fixNFTokenRemint',
  'fixNFTokenDirV1',
  'fixNFTokenNegOffer',
];

function amendmentId(name: string): string {
  return bytesToHex(sha512(utf8ToBytes(name)).slice(0, 32)).toUpperCase();
}

/** Worked out when asked for: hashing them all would hold up the start of the app. */
export const Amendments: Readonly<Record<string, string>> = Object.defineProperties(
  {},
  Object.fromEntries(names.map((name) => [name, { get: () => amendmentId(name), enumerable: true }])),
);

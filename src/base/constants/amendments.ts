/**
 * The ledger amendments that the app knows.
 */
import { sha512 } from '@noble/hashes/sha2.js';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';

/** The index of the entry that lists the enabled amendments. It is the same in every ledger. */
export const amendmentsEntry = '7DB0788C020F02780A673DC74757F23823FA3014C1866E72CC4CD8B226CD6EF4';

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

/** The id is the first half of the SHA-512 hash of the name, in upper-case hexadecimal. */
function amendmentId(name: string): string {
  return bytesToHex(sha512(utf8ToBytes(name)).slice(0, 32)).toUpperCase();
}

/** Calculated on first use, because hashing all names would delay the start of the app. */
export const Amendments: Readonly<Record<string, string>> = Object.defineProperties(
  {},
  Object.fromEntries(names.map((name) => [name, { get: () => amendmentId(name), enumerable: true }])),
);

/**
 * The definitions that the codec starts with: the fields, types and codes of the XRP Ledger, as short lists. What only
 * other networks have comes from their nodes.
 */
import type { DefinitionsDocument, FieldInformation } from './document';
import { transactionFlags } from './transaction-flags';

/**
 * The code of a type is the first part of the header of its fields, so changing one changes the
 * bytes of every field of that type. Some types, such as UInt96 and Hash512, are listed although
 * no field below uses them. The types below 0 and above 10000 either have no fields or only fields
 * that are never serialized.
 */
const types = codes(`
    Unknown -2 Done -1 NotPresent 0 UInt16 1 UInt32 2 UInt64 3 Hash128 4 Hash256 5 Amount 6 Blob 7 AccountID 8
    Number 9 STObject 14 STArray 15 UInt8 16 Hash160 17 PathSet 18 Vector256 19 UInt96 20 Hash192 21
    Hash384 22 Hash512 23 Issue 24 XChainBridge 25 Currency 26 Transaction 10001 LedgerEntry 10002
    Validation 10003 Metadata 10004`);

/** The names and codes of all fields, sorted by type. */
const fieldsByType: Record<string, string> = {
  Unknown: 'Invalid -1 Generic 0',
  UInt16: `
    LedgerEntryType 1 TransactionType 2 SignerWeight 3 TransferFee 4 TradingFee 5 DiscountedFee 6 Version 16
    HookStateChangeCount 17 HookEmitCount 18 HookExecutionIndex 19 HookApiVersion 20 LedgerFixType 21`,
  UInt32: `
    NetworkID 1 Flags 2 SourceTag 3 Sequence 4 PreviousTxnLgrSeq 5 LedgerSequence 6 CloseTime 7
    ParentCloseTime 8 SigningTime 9 Expiration 10 TransferRate 11 WalletSize 12 OwnerCount 13
    DestinationTag 14 LastUpdateTime 15 HighQualityIn 16 HighQualityOut 17 LowQualityIn 18 LowQualityOut 19
    QualityIn 20 QualityOut 21 StampEscrow 22 BondAmount 23 LoadFee 24 OfferSequence 25 FirstLedgerSequence 26
    LastLedgerSequence 27 TransactionIndex 28 OperationLimit 29 ReferenceFeeUnits 30 ReserveBase 31
    ReserveIncrement 32 SetFlag 33 ClearFlag 34 SignerQuorum 35 CancelAfter 36 FinishAfter 37 SignerListID 38
    SettleDelay 39 TicketCount 40 TicketSequence 41 NFTokenTaxon 42 MintedNFTokens 43 BurnedNFTokens 44
    HookStateCount 45 EmitGeneration 46 VoteWeight 48 FirstNFTokenSequence 50 OracleDocumentID 51`,
  UInt64: `
    IndexNext 1 IndexPrevious 2 BookNode 3 OwnerNode 4 BaseFee 5 ExchangeRate 6 LowNode 7 HighNode 8
    DestinationNode 9 Cookie 10 ServerVersion 11 NFTokenOfferNode 12 EmitBurden 13 HookOn 16
    HookInstructionCount 17 HookReturnCode 18 ReferenceCount 19 XChainClaimID 20 XChainAccountCreateCount 21
    XChainAccountClaimCount 22 AssetPrice 23 MaximumAmount 24 OutstandingAmount 25 MPTAmount 26 IssuerNode 27
    SubjectNode 28`,
  Hash128: 'EmailHash 1',
  Hash256: `
    LedgerHash 1 ParentHash 2 TransactionHash 3 AccountHash 4 PreviousTxnID 5 LedgerIndex 6 WalletLocator 7
    RootIndex 8 AccountTxnID 9 NFTokenID 10 EmitParentTxnID 11 EmitNonce 12 EmitHookHash 13 AMMID 14
    BookDirectory 16 InvoiceID 17 Nickname 18 Amendment 19 Digest 21 Channel 22 ConsensusHash 23 CheckID 24
    ValidatedHash 25 PreviousPageMin 26 NextPageMin 27 NFTokenBuyOffer 28 NFTokenSellOffer 29 HookStateKey 30
    HookHash 31 HookNamespace 32 HookSetTxnID 33 DomainID 34 hash 257 index 258`,
  Amount: `
    Amount 1 Balance 2 LimitAmount 3 TakerPays 4 TakerGets 5 LowLimit 6 HighLimit 7 Fee 8 SendMax 9
    DeliverMin 10 Amount2 11 BidMin 12 BidMax 13 MinimumOffer 16 RippleEscrow 17 DeliveredAmount 18
    NFTokenBrokerFee 19 BaseFeeDrops 22 ReserveBaseDrops 23 ReserveIncrementDrops 24 LPTokenOut 25
    LPTokenIn 26 EPrice 27 Price 28 SignatureReward 29 MinAccountCreateAmount 30 LPTokenBalance 31
    taker_gets_funded 258 taker_pays_funded 259`,
  Blob: `
    PublicKey 1 MessageKey 2 SigningPubKey 3 TxnSignature 4 URI 5 Signature 6 Domain 7 FundCode 8 RemoveCode 9
    ExpireCode 10 CreateCode 11 MemoType 12 MemoData 13 MemoFormat 14 Fulfillment 16 Condition 17
    MasterSignature 18 UNLModifyValidator 19 ValidatorToDisable 20 ValidatorToReEnable 21 HookStateData 22
    HookReturnString 23 HookParameterName 24 HookParameterValue 25 DIDDocument 26 Data 27 AssetClass 28
    Provider 29 MPTokenMetadata 30 CredentialType 31`,
  AccountID: `
    Account 1 Owner 2 Destination 3 Issuer 4 Authorize 5 Unauthorize 6 RegularKey 8 NFTokenMinter 9
    EmitCallback 10 Holder 11 HookAccount 16 OtherChainSource 18 OtherChainDestination 19
    AttestationSignerAccount 20 AttestationRewardAccount 21 LockingChainDoor 22 IssuingChainDoor 23 Subject 24`,
  Number: 'Number 1',
  STObject: `
    ObjectEndMarker 1 TransactionMetaData 2 CreatedNode 3 DeletedNode 4 ModifiedNode 5 PreviousFields 6
    FinalFields 7 NewFields 8 TemplateEntry 9 Memo 10 SignerEntry 11 NFToken 12 EmitDetails 13 Hook 14
    Signer 16 Majority 18 DisabledValidator 19 EmittedTxn 20 HookExecution 21 HookDefinition 22
    HookParameter 23 HookGrant 24 VoteEntry 25 AuctionSlot 26 AuthAccount 27 XChainClaimProofSig 28
    XChainCreateAccountProofSig 29 XChainClaimAttestationCollectionElement 30
    XChainCreateAccountAttestationCollectionElement 31 PriceData 32 Credential 33`,
  STArray: `
    ArrayEndMarker 1 Signers 3 SignerEntries 4 Template 5 Necessary 6 Sufficient 7 AffectedNodes 8 Memos 9
    NFTokens 10 Hooks 11 VoteSlots 12 Majorities 16 DisabledValidators 17 HookExecutions 18 HookParameters 19
    HookGrants 20 XChainClaimAttestations 21 XChainCreateAccountAttestations 22 PriceDataSeries 24
    AuthAccounts 25 AuthorizeCredentials 26 UnauthorizeCredentials 27 AcceptedCredentials 28`,
  UInt8: `
    CloseResolution 1 Method 2 TransactionResult 3 Scale 4 AssetScale 5 TickSize 16 UNLModifyDisabling 17
    HookResult 18 WasLockingChainSend 19`,
  Hash160: 'TakerPaysCurrency 1 TakerPaysIssuer 2 TakerGetsCurrency 3 TakerGetsIssuer 4',
  PathSet: 'Paths 1',
  Vector256: 'Indexes 1 Hashes 2 Amendments 3 NFTokenOffers 4 CredentialIDs 5',
  Hash192: 'MPTokenIssuanceID 1',
  Issue: 'LockingChainIssue 1 IssuingChainIssue 2 Asset 3 Asset2 4',
  XChainBridge: 'XChainBridge 1',
  Currency: 'BaseAsset 1 QuoteAsset 2',
  Transaction: 'Transaction 257',
  LedgerEntry: 'LedgerEntry 257',
  Validation: 'Validation 257',
  Metadata: 'Metadata 257',
};

/**
 * Names are unique only inside their own table. `DepositPreauth` is 112 here and 19 among the
 * transactions, and `Amendments` is also the name of a field, so a name must be looked up in the
 * table that belongs to the field at hand.
 */
const ledgerEntryTypes = codes(`
    Invalid -1 NFTokenOffer 55 Check 67 DID 73 NegativeUNL 78 NFTokenPage 80 SignerList 83 Ticket 84
    AccountRoot 97 DirectoryNode 100 Amendments 102 LedgerHashes 104 Bridge 105 Offer 111 DepositPreauth 112
    XChainOwnedClaimID 113 RippleState 114 FeeSettings 115 XChainOwnedCreateAccountClaimID 116 Escrow 117
    PayChannel 120 AMM 121 MPTokenIssuance 126 MPToken 127 Oracle 128 Credential 129 PermissionedDomain 130`);

/**
 * The numbers have gaps, for instance at 6, 9 and 11, so each code is written out instead of being
 * counted up as the results are. A code ends up in the blob as two bytes: UNLModify, 102, is
 * written as 0066.
 */
const transactionTypes = codes(`
    Invalid -1 Payment 0 EscrowCreate 1 EscrowFinish 2 AccountSet 3 EscrowCancel 4 SetRegularKey 5
    OfferCreate 7 OfferCancel 8 TicketCreate 10 SignerListSet 12 PaymentChannelCreate 13 PaymentChannelFund 14
    PaymentChannelClaim 15 CheckCreate 16 CheckCash 17 CheckCancel 18 DepositPreauth 19 TrustSet 20
    AccountDelete 21 NFTokenMint 25 NFTokenBurn 26 NFTokenCreateOffer 27 NFTokenCancelOffer 28
    NFTokenAcceptOffer 29 Clawback 30 AMMClawback 31 AMMCreate 35 AMMDeposit 36 AMMWithdraw 37 AMMVote 38
    AMMBid 39 AMMDelete 40 XChainCreateClaimID 41 XChainCommit 42 XChainClaim 43 XChainAccountCreateCommit 44
    XChainAddClaimAttestation 45 XChainAddAccountCreateAttestation 46 XChainModifyBridge 47
    XChainCreateBridge 48 DIDSet 49 DIDDelete 50 OracleSet 51 OracleDelete 52 LedgerStateFix 53
    MPTokenIssuanceCreate 54 MPTokenIssuanceDestroy 55 MPTokenIssuanceSet 56 MPTokenAuthorize 57
    CredentialCreate 58 CredentialAccept 59 CredentialDelete 60 NFTokenModify 61 PermissionedDomainSet 62
    PermissionedDomainDelete 63 EnableAmendment 100 SetFee 101 UNLModify 102`);

/** Results in groups. Inside a group each code is one higher than the one before. */
const resultRuns: [first: number, names: string][] = [
  [0, 'tesSUCCESS'],
  [
    100,
    `
    tecCLAIM tecPATH_PARTIAL tecUNFUNDED_ADD tecUNFUNDED_OFFER tecUNFUNDED_PAYMENT tecFAILED_PROCESSING`,
  ],
  [
    121,
    `
    tecDIR_FULL tecINSUF_RESERVE_LINE tecINSUF_RESERVE_OFFER tecNO_DST tecNO_DST_INSUF_XRP
    tecNO_LINE_INSUF_RESERVE tecNO_LINE_REDUNDANT tecPATH_DRY tecUNFUNDED tecNO_ALTERNATIVE_KEY
    tecNO_REGULAR_KEY tecOWNERS tecNO_ISSUER tecNO_AUTH tecNO_LINE tecINSUFF_FEE tecFROZEN tecNO_TARGET
    tecNO_PERMISSION tecNO_ENTRY tecINSUFFICIENT_RESERVE tecNEED_MASTER_KEY tecDST_TAG_NEEDED tecINTERNAL
    tecOVERSIZE tecCRYPTOCONDITION_ERROR tecINVARIANT_FAILED tecEXPIRED tecDUPLICATE tecKILLED
    tecHAS_OBLIGATIONS tecTOO_SOON`,
  ],
  [
    154,
    `
    tecMAX_SEQUENCE_REACHED tecNO_SUITABLE_NFTOKEN_PAGE tecNFTOKEN_BUY_SELL_MISMATCH
    tecNFTOKEN_OFFER_TYPE_MISMATCH tecCANT_ACCEPT_OWN_NFTOKEN_OFFER tecINSUFFICIENT_FUNDS tecOBJECT_NOT_FOUND
    tecINSUFFICIENT_PAYMENT tecUNFUNDED_AMM tecAMM_BALANCE tecAMM_FAILED tecAMM_INVALID_TOKENS tecAMM_EMPTY
    tecAMM_NOT_EMPTY tecAMM_ACCOUNT tecINCOMPLETE tecXCHAIN_BAD_TRANSFER_ISSUE tecXCHAIN_NO_CLAIM_ID
    tecXCHAIN_BAD_CLAIM_ID tecXCHAIN_CLAIM_NO_QUORUM tecXCHAIN_PROOF_UNKNOWN_KEY
    tecXCHAIN_CREATE_ACCOUNT_NONXRP_ISSUE tecXCHAIN_WRONG_CHAIN tecXCHAIN_REWARD_MISMATCH
    tecXCHAIN_NO_SIGNERS_LIST tecXCHAIN_SENDING_ACCOUNT_MISMATCH tecXCHAIN_INSUFF_CREATE_AMOUNT
    tecXCHAIN_ACCOUNT_CREATE_PAST tecXCHAIN_ACCOUNT_CREATE_TOO_MANY tecXCHAIN_PAYMENT_FAILED
    tecXCHAIN_SELF_COMMIT tecXCHAIN_BAD_PUBLIC_KEY_ACCOUNT_PAIR tecXCHAIN_CREATE_ACCOUNT_DISABLED tecEMPTY_DID
    tecINVALID_UPDATE_TIME tecTOKEN_PAIR_NOT_FOUND tecARRAY_EMPTY tecARRAY_TOO_LARGE tecLOCKED
    tecBAD_CREDENTIALS`,
  ],
  [
    -199,
    `
    tefFAILURE tefALREADY tefBAD_ADD_AUTH tefBAD_AUTH tefBAD_LEDGER tefCREATED tefEXCEPTION tefINTERNAL
    tefNO_AUTH_REQUIRED tefPAST_SEQ tefWRONG_PRIOR tefMASTER_DISABLED tefMAX_LEDGER tefBAD_SIGNATURE
    tefBAD_QUORUM tefNOT_MULTI_SIGNING tefBAD_AUTH_MASTER tefINVARIANT_FAILED tefTOO_BIG tefNO_TICKET
    tefNFTOKEN_IS_NOT_TRANSFERABLE tefINVALID_LEDGER_FIX_TYPE`,
  ],
  [
    -399,
    `
    telLOCAL_ERROR telBAD_DOMAIN telBAD_PATH_COUNT telBAD_PUBLIC_KEY telFAILED_PROCESSING telINSUF_FEE_P
    telNO_DST_PARTIAL telCAN_NOT_QUEUE telCAN_NOT_QUEUE_BALANCE telCAN_NOT_QUEUE_BLOCKS
    telCAN_NOT_QUEUE_BLOCKED telCAN_NOT_QUEUE_FEE telCAN_NOT_QUEUE_FULL telWRONG_NETWORK
    telREQUIRES_NETWORK_ID telNETWORK_ID_MAKES_TX_NON_CANONICAL telENV_RPC_FAILED`,
  ],
  [
    -299,
    `
    temMALFORMED temBAD_AMOUNT temBAD_CURRENCY temBAD_EXPIRATION temBAD_FEE temBAD_ISSUER temBAD_LIMIT
    temBAD_OFFER temBAD_PATH temBAD_PATH_LOOP temBAD_REGKEY temBAD_SEND_XRP_LIMIT temBAD_SEND_XRP_MAX
    temBAD_SEND_XRP_NO_DIRECT temBAD_SEND_XRP_PARTIAL temBAD_SEND_XRP_PATHS temBAD_SEQUENCE temBAD_SIGNATURE
    temBAD_SRC_ACCOUNT temBAD_TRANSFER_RATE temDST_IS_SRC temDST_NEEDED temINVALID temINVALID_FLAG
    temREDUNDANT temRIPPLE_EMPTY temDISABLED temBAD_SIGNER temBAD_QUORUM temBAD_WEIGHT temBAD_TICK_SIZE
    temINVALID_ACCOUNT_ID temCANNOT_PREAUTH_SELF temINVALID_COUNT temUNCERTAIN temUNKNOWN temSEQ_AND_TICKET
    temBAD_NFTOKEN_TRANSFER_FEE temBAD_AMM_TOKENS temXCHAIN_EQUAL_DOOR_ACCOUNTS temXCHAIN_BAD_PROOF
    temXCHAIN_BRIDGE_BAD_ISSUES temXCHAIN_BRIDGE_NONDOOR_OWNER temXCHAIN_BRIDGE_BAD_MIN_ACCOUNT_CREATE_AMOUNT
    temXCHAIN_BRIDGE_BAD_REWARD_AMOUNT temEMPTY_DID temARRAY_EMPTY temARRAY_TOO_LARGE temBAD_TRANSFER_FEE`,
  ],
  [
    -99,
    `
    terRETRY terFUNDS_SPENT terINSUF_FEE_B terNO_ACCOUNT terNO_AUTH terNO_LINE terOWNERS terPRE_SEQ terLAST
    terNO_RIPPLE terQUEUED terPRE_TICKET terNO_AMM`,
  ],
];

/**
 * These numbers are plain codes, not bits, and cannot be combined. In the second list, joining 1
 * and 2 bit by bit would give 3, which is `asfMPTCanLock` and not the first two flags together.
 */
const transactionFlagIndices: Record<string, string> = {
  AccountSet: `
    asfAccountTxnID 5 asfAuthorizedNFTokenMinter 10 asfDefaultRipple 8 asfDepositAuth 9 asfDisableMaster 4
    asfDisallowIncomingCheck 13 asfDisallowIncomingNFTokenOffer 12 asfDisallowIncomingPayChan 14
    asfAllowTrustLineClawback 16 asfDisallowIncomingTrustline 15 asfDisallowXRP 3 asfGlobalFreeze 7
    asfNoFreeze 6 asfRequireAuth 2 asfRequireDest 1 asfTshCollect 11`,
  MPTokenIssuanceCreate: 'asfMPTRequireAuth 1 asfMPTCanTransfer 2 asfMPTCanLock 3 asfMPTCanClawback 4',
};

/** The length of these values is written before them. */
export const lengthPrefixed = new Set(['Blob', 'AccountID', 'Vector256']);
/**
 * `fieldsIn` compares these with names of fields, not of types, although `Transaction` and three
 * others are both. Every field listed here has a code below 1 or above 255, while the serialized
 * fields stay between 1 and 51. A new field with a code outside one byte would have to be added
 * here too.
 */
const onlyInJson = new Set(
  'Generic Invalid taker_gets_funded taker_pays_funded hash index Transaction LedgerEntry Validation Metadata'.split(
    ' ',
  ),
);
/**
 * Contains the whole set above, because what is never written cannot be signed either. The other
 * four hold signatures, which cannot be part of the bytes that they sign. Leaving one of them out
 * of this set would change the signed bytes as soon as a signature is added, and the signature
 * would no longer match.
 */
const unsigned = new Set([...onlyInJson, 'TxnSignature', 'Signature', 'MasterSignature', 'Signers']);

/**
 * This has to stand below `lengthPrefixed`, `onlyInJson` and `unsigned`: `fieldsIn` runs right
 * here and reads all three, and a `const` can't be read before its line has run. The helper
 * functions may stay further down, since function declarations are available from the start. For
 * the results, each name gets the first code of its group plus its position: `tecCLAIM` is 100 and
 * `tecFAILED_PROCESSING` 105. A name inserted in the middle would thus shift all codes after it,
 * and a gap, such as 153, needs a new group.
 */
export const builtInDefinitions: DefinitionsDocument = {
  FIELDS: fieldsIn(fieldsByType),
  LEDGER_ENTRY_TYPES: sorted(ledgerEntryTypes),
  TRANSACTION_RESULTS: sorted(
    Object.fromEntries(
      resultRuns.flatMap(([first, names]) => words(names).map((name, index) => [name, first + index])),
    ),
  ),
  TRANSACTION_TYPES: sorted(transactionTypes),
  TYPES: sorted(types),
  TRANSACTION_FLAGS_INDICES: codesOfEach(transactionFlagIndices),
  TRANSACTION_FLAGS: transactionFlags,
};

/** Spreads out a table such as the one at the top of this file. */
export function fieldsIn(table: Record<string, string>): DefinitionsDocument['FIELDS'] {
  // Each pair of name and code becomes one entry, and everything else about it follows from the
  // type or from the sets above. `PublicKey 1` under `Blob` gives the code 1, a length prefix
  // because of its type, and true for both serialized and signed. A table passed in from elsewhere
  // is judged by the same sets. The entries keep the order of the table, unlike the sorted
  // records.
  return Object.entries(table).flatMap(([type, list]) =>
    Object.entries(codes(list)).map(([name, nth]): [string, FieldInformation] => [
      name,
      {
        nth,
        isVLEncoded: lengthPrefixed.has(type),
        isSerialized: !onlyInJson.has(name),
        isSigningField: !unsigned.has(name),
        type,
      },
    ]),
  );
}

/**
 * Any run of spaces and line breaks separates two words, so the lists can be wrapped and indented
 * freely. Trimming matters because most lists start with a line break: without it the first word
 * would be empty, names and codes would swap places in `codes`, and each result would get a code
 * that is one too high.
 */
function words(text: string): string[] {
  return text.trim().split(/\s+/);
}

/** Turns "Payment 0 EscrowCreate 1" into a record. */
function codes(text: string): Record<string, number> {
  // A name that occurs twice keeps its last code, without an error.
  const found: Record<string, number> = {};
  const list = words(text);
  // Steps through the list in pairs, a name and then its code, and `Number` also reads the
  // negative ones, so "Invalid -1" gives -1. A name without a code at the end of the list would
  // get `NaN`, and a code forgotten in the middle would shift all pairs behind it.
  for (let index = 0; index < list.length; index += 2) found[list[index] ?? ''] = Number(list[index + 1]);
  return found;
}

/**
 * Keeps one record for each type of transaction, so the same flag name could have different codes
 * under two types. Neither level is sorted.
 */
function codesOfEach(lists: Record<string, string>): Record<string, Record<string, number>> {
  return Object.fromEntries(Object.entries(lists).map(([name, list]) => [name, codes(list)]));
}

function sorted(table: Record<string, number>): Record<string, number> {
  // Compares by character code and not by the rules of a language, so the order is the same on
  // every machine, with capitals before small letters. The comparison never needs to return 0,
  // because the keys of a record differ from each other. Only the order of the entries changes;
  // each name keeps its code.
  return Object.fromEntries(Object.entries(table).sort(([a], [b]) => (a < b ? -1 : 1)));
}

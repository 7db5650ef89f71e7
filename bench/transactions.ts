/**
 * Measures how long the events list takes to explain a page of transactions.
 */
import { ExplainerFactory, TransactionFactory } from '#/ledger/model/factory';
import { compare, type Result } from './measure';

const viewer = 'rG1QQv2nh2gr7RCZ1P8YYcBUKCCN633jCn';
const bank = 'rhub8VRN55s94qWKDv6jmDy1pUykJzF3wq';
const hash = 'E3FE6EA3D48F0C2B639448020EA4F03D4F4F8FFDB243A852A0F59177921B4879';

const usd = (value: string, issuer = bank) => ({ currency: 'USD', issuer, value });

/**
 * One hash serves for all IDs, as nothing here looks them up. If `PreviousFields` is left out, its
 * key is undefined and `JSON.stringify` drops it, as happens with the `DirectoryNode` below.
 */
const modified = (LedgerEntryType: string, FinalFields: object, PreviousFields?: object) => ({
  ModifiedNode: {
    LedgerEntryType,
    LedgerIndex: hash,
    FinalFields,
    PreviousFields,
    PreviousTxnID: hash,
    PreviousTxnLgrSeq: 90_000_000,
  },
});

/**
 * The ledger states the balance of a trust line from the view of its low account. The holder is on
 * the low side here, so a positive balance is what the holder owns, and `before` and `after` need
 * no change of sign.
 */
const trustLine = (holder: string, before: string, after: string) =>
  modified(
    'RippleState',
    {
      Balance: usd(after, 'rrrrrrrrrrrrrrrrrrrrBZbvji'),
      Flags: 1114112,
      HighLimit: usd('0'),
      HighNode: '0',
      LowLimit: usd('1000000000', holder),
      LowNode: '0',
    },
    { Balance: usd(before, 'rrrrrrrrrrrrrrrrrrrrBZbvji') },
  );

const common = {
  Account: viewer,
  Fee: '12',
  Flags: 0,
  Sequence: 7,
  LastLedgerSequence: 90_000_020,
  SigningPubKey: `ED${hash}`,
  TxnSignature: hash + hash,
  hash,
  date: 788_000_000,
  ledger_index: 90_000_001,
};

/**
 * Four types of transaction share one set of metadata. In it, the viewer's balance falls from
 * 100000000 to 74999988 drops, which is the 25000000 of the escrow plus the fee of 12. The
 * viewer's trust line falls from 12.5 to 10.000000000000001, and the other holder gains exactly
 * the difference, 2.499999999999999.
 */
const page = [
  { TransactionType: 'EscrowCreate', Destination: bank, Amount: '25000000', FinishAfter: 788_100_000 },
  { TransactionType: 'TrustSet', LimitAmount: usd('1000000000') },
  { TransactionType: 'EscrowFinish', Owner: bank, OfferSequence: 5, Memos: [{ Memo: { MemoData: '48656C6C6F' } }] },
  { TransactionType: 'AMMDeposit', Asset: { currency: 'XRP' }, Asset2: { currency: 'USD', issuer: bank } },
].map((own) => ({
  tx: { ...common, ...own },
  meta: {
    AffectedNodes: [
      modified(
        'AccountRoot',
        { Account: viewer, Balance: '74999988', Flags: 0, OwnerCount: 3, Sequence: 8 },
        { Balance: '100000000', OwnerCount: 2, Sequence: 7 },
      ),
      trustLine(viewer, '12.5', '10.000000000000001'),
      trustLine('rHb9CJAWyB4rj91VRWn96DkukG4bwdtyTh', '0', '2.499999999999999'),
      modified('DirectoryNode', { Flags: 0, Owner: viewer, RootIndex: hash }),
    ],
    TransactionIndex: 5,
    TransactionResult: 'tesSUCCESS',
  },
}));

export function measureTransactions(): Result[] {
  // 250 copies of the four make 1,000 records. The copies are the same objects at first; the trip
  // through JSON gives each record its own, and the text serves as the yardstick, too.
  const text = JSON.stringify(Array.from({ length: 250 }, () => page).flat());
  const records: typeof page = JSON.parse(text);
  const explain = () => {
    for (const record of records) {
      // Each run builds the transaction and its explainer anew, so the time includes creating them
      // and not only the five calls below.
      const explainer = ExplainerFactory.fromInstance(TransactionFactory.fromLedger(record), { address: viewer });
      explainer.getEventsLabel();
      explainer.generateDescription();
      explainer.getParticipants();
      explainer.getMonetaryDetails();
      explainer.getAssetDetails();
    }
  };
  return [compare('Explaining 1,000 transactions, against JSON.parse', explain, () => JSON.parse(text), 1, 3.5, 20)];
}

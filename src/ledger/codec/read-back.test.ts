/*
 * Runs the codec in both directions and checks that values keep their meaning on the way. Recorded
 * transactions must give bytes whose id is the recorded hash, and must survive being decoded and
 * encoded again. The other tests mostly pass in members or blobs that couldn't be read back as
 * they were meant, and expect an error that begins with the name of the field. The last one brings
 * its own definitions, to make two fields collide.
 */
import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { hexToBytes } from './bytes';
import { builtInDefinitions } from './definitions';
import { transactionID } from './hashes';
import { BinaryCodec } from './index';

const { encode, decode } = BinaryCodec;
const genesis = 'rHb9CJAWyB4rj91VRWn96DkukG4bwdtyTh';
const nobody = 'rrrrrrrrrrrrrrrrrrrrrhoLvTp';
const [usd, xrp] = [{ currency: 'USD', issuer: genesis }, { currency: 'XRP' }];
const hop = { account: genesis };
/**
 * Keeps both doors the same, so that the cases differ only in the two issues.
 */
const bridge = (LockingChainIssue: object, IssuingChainIssue: object) => ({
  LockingChainDoor: genesis,
  LockingChainIssue,
  IssuingChainDoor: genesis,
  IssuingChainIssue,
});

/**
 * There is one JSON object per line. `trim` removes a final line break, which would otherwise
 * leave an empty line that `JSON.parse` rejects.
 */
const transactions = readFileSync('src/ledger/codec/ledger-transactions.jsonl', 'utf8').trim().split('\n');

test.each(transactions.map((line) => JSON.parse(line)))(
  '$TransactionType $hash has the bytes that the ledger has',
  (transaction) => {
    const blob = encode(transaction);
    // The id is a hash of the whole blob, so a single wrong byte shows up here.
    expect(transactionID(hexToBytes(blob)).toHex()).toBe(transaction.hash);
    // Compares blobs and not objects, because `transaction` also has a `hash`, which can't be part
    // of the bytes that it is computed from.
    expect(encode(decode(blob))).toBe(blob);
  },
);

/**
 * This message is expected where a value could be written but would come back as another one; the
 * next, where the field itself can't stand in that position.
 */
const elsewhere = 'The value would be read as something else.';
const misplaced = 'It has no place here.';

/** The reader would find the end of the last value elsewhere, or read another value. */
test.each<[object, string]>([
  [{ Asset: { currency: 'USD' }, Asset2: usd }, `Asset: ${elsewhere}`],
  [{ Asset: { currency: 'XRP', issuer: genesis } }, `Asset: ${elsewhere}`],
  [{ XChainBridge: bridge({ currency: 'USD' }, xrp) }, `XChainBridge: ${elsewhere}`],
  // They are as long as valid ones.
  [{ XChainBridge: bridge({ currency: 'USD' }, { currency: 'EUR', issuer: nobody }) }, `XChainBridge: ${elsewhere}`],
  [{ Paths: [[]] }, `Paths: ${elsewhere}`],
  [{ Paths: [[hop], []] }, `Paths: ${elsewhere}`],
  [{ Paths: [[hop, {}]] }, `Paths: ${elsewhere}`],
  [{ Amount: { mpt_issuance_id: 'AB'.repeat(24), value: ['5'] } }, `Amount: ${elsewhere}`],
  [{ Amount: { ...usd, value: ['5'] } }, 'Amount: The value of the amount is no number.'],
  [{ Amount: { ...usd, issuer: '', value: '5' } }, `Amount: ${elsewhere}`],
  // They begin like a number but mean another one, or none.
  ...['12abc', '1e3', '0x10', '4.5', ' 7', '+7', ''].map((text): [object, string] => [
    { DestinationTag: text },
    `DestinationTag: ${elsewhere}`,
  ]),
  // It would be read as the account that has no owner.
  [{ RegularKey: '' }, `RegularKey: ${elsewhere}`],
  [{ SignerEntries: [{ SignerEntry: { Account: '' } }] }, `Account: ${elsewhere}`],
  [{ MPTokenIssuanceID: '' }, `MPTokenIssuanceID: ${elsewhere}`],
  [{ TransactionType: 'Invalid' }, `TransactionType: ${elsewhere}`],
  [{ ObjectEndMarker: {}, Paths: [[hop]] }, `ObjectEndMarker: ${misplaced}`],
  [{ ArrayEndMarker: [] }, `ArrayEndMarker: ${misplaced}`],
  [{ SignerEntries: [{ ArrayEndMarker: [] }] }, `ArrayEndMarker: ${misplaced}`],
  [{ Memos: [{ Asset: xrp }] }, `Asset: ${misplaced}`],
  [{ Memos: [{ Memo: { NFTokenID: 'AB' } }] }, 'NFTokenID: The value has 1 bytes instead of 32.'],
])('refuses to encode %j', (members, message) => {
  // Signing has to refuse the same members as encoding, or a signature could cover something other
  // than what was passed in. With an `Error` as its argument, `toThrow` compares the whole
  // message; a string would only have to be contained in it.
  for (const write of [encode, BinaryCodec.encodeForSigning]) expect(() => write(members)).toThrow(new Error(message));
});

test('accepts numbers as text, and empty fields where they are allowed', () => {
  // '0123' has nothing but digits, so it is accepted and comes back as the number 123. These two
  // fields may be empty, unlike `RegularKey` or `MPTokenIssuanceID` above.
  const members = { DestinationTag: '0123', EmailHash: '', Domain: '' };
  expect(decode(encode(members))).toEqual({ ...members, DestinationTag: 123 });
});

// The second blob ends an array that was never begun. In the last, the length 05 promises five
// bytes for `MemoData`, but only AB, E1 and F1 follow.
test.each([
  ['F978', `FundCode: ${misplaced}`],
  ['F1', `ArrayEndMarker: ${misplaced}`],
  ['F9EA7D05ABE1F1', 'MemoData: The data ends too early.'],
])('refuses to decode %s', (blob, message) => expect(() => decode(blob)).toThrow(new Error(message)));

test('refuses a field whose header belongs to another field, too', () => {
  // `Tip` takes over the whole description of `Amount` and with it the same header, so a reader
  // can't tell the two apart.
  const [, amount] = builtInDefinitions.FIELDS.find(([name]) => name === 'Amount') ?? [];
  const FIELDS = [...builtInDefinitions.FIELDS, ['Tip', amount]] as typeof builtInDefinitions.FIELDS;
  const definitions = new BinaryCodec.XrplDefinitions({ ...builtInDefinitions, FIELDS });
  // `Amount` itself is refused, although it is a built-in field, because its header no longer
  // stands for one name.
  expect(() => encode({ Amount: '1' }, definitions)).toThrow(new Error(`Amount: ${elsewhere}`));
});

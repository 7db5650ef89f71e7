/*
 * Checks the codec from the outside, mostly by encoding an object, decoding the hexadecimal text
 * and comparing the two. Fixed blobs pin the exact bytes, because a round trip alone would not
 * notice a mistake made the same way in both directions. The block on damaged input builds its
 * transactions from a seeded generator while the tests are being collected, and its tests then
 * share that list. There an error is an accepted outcome, as long as its message doesn't come from
 * a crash inside the codec.
 */
import { describe, expect, test } from 'vitest';
import { classicAddressToXAddress, xAddressToClassicAddress } from './address';
import { BinaryParser, sha512Half, transactionID } from './binary';
import { bytesToHex, hexToBytes } from './bytes';
import { builtInDefinitions, DEFAULT_DEFINITIONS } from './definitions';
import { BinaryCodec } from './index';
import { encodeLength, readLength } from './length-prefix';

/**
 * Both functions are called without `BinaryCodec` in front, so neither can rely on `this`.
 */
const { encode, decode } = BinaryCodec;
const genesis = 'rHb9CJAWyB4rj91VRWn96DkukG4bwdtyTh';

/** A real transaction of the main network, with its blob and id. */
const offer = {
  Account: 'rMBzp8CgpE441cp5PVyA9rpVV7oT8hP3ys',
  Expiration: 595640108,
  Fee: '10',
  Flags: 524288,
  OfferSequence: 1752791,
  Sequence: 1752792,
  SigningPubKey: '03EE83BB432547885C219634A1BC407A9DB0474145D69737D09CCDC63E1DEE7FE3',
  TakerGets: '15000000000',
  TakerPays: { currency: 'USD', issuer: 'rvYAfWj5gh67oV6fW32ZzP3Aw4Eubs59B', value: '7072.8' },
  TransactionType: 'OfferCreate',
  TxnSignature:
    '30440220143759437C04F7B61F012563AFE90D8DAFC46E86035E1D965A9CED282C97D4CE02204CFD241E86F17E011298FC1A39B63386C74306A5DE047E213B0F29EFA4571C2C',
};
const offerBlob =
  '120007220008000024001ABED82A2380BF2C2019001ABED764D55920AC9391400000000000000000000000000055534400000000000A20B3C85F482532A9578DBB3950B85CA06594D165400000037E11D60068400000000000000A732103EE83BB432547885C219634A1BC407A9DB0474145D69737D09CCDC63E1DEE7FE3744630440220143759437C04F7B61F012563AFE90D8DAFC46E86035E1D965A9CED282C97D4CE02204CFD241E86F17E011298FC1A39B63386C74306A5DE047E213B0F29EFA4571C2C8114DD76483FACDEE26E60D8A586BB58D09F27045C46';

test('encodes and decodes a real transaction, and finds its id', () => {
  // Four kinds of members must leave the blob unchanged: a field that exists only in JSON, a name
  // without a definition, an undefined value and an empty path set.
  expect(encode({ ...offer, hash: 'left out', unknown: 1, Memos: undefined, Paths: [] })).toBe(offerBlob);
  expect(decode(offerBlob)).toEqual(offer);
  expect(decode(offerBlob.toLowerCase())).toEqual(offer);
  expect(bytesToHex(transactionID(hexToBytes(offerBlob)).bytes)).toBe(
    '73734B611DDA23D3F5F62E20A173B78AB8406AC5015094DA53F53D39B9EDB06C',
  );
});

describe('the bytes to sign', () => {
  test('have a prefix and only the fields that are signed', () => {
    // `Signers` is added and `TxnSignature` is already there; neither is a signing field, so both
    // have to be missing from the result.
    const blob = BinaryCodec.encodeForSigning({ ...offer, Signers: [{ Signer: { Account: genesis } }] });
    expect(blob.startsWith('53545800120007')).toBe(true);
    // Eight hexadecimal digits are the four bytes of the prefix, which is not part of the object.
    // `toEqual` treats an undefined member like a missing one, so this line demands that the
    // signature is gone.
    expect(decode(blob.slice(8))).toEqual({ ...offer, TxnSignature: undefined });
  });

  test('end with the account of the signer if there are several', () => {
    const payment = {
      TransactionType: 'Payment',
      Account: 'r9LqNeG6qHxjeUocjvVki2XR35weJ9mZgQ',
      Destination: genesis,
      Amount: '1000',
      Fee: '10',
      Flags: 2147483648,
      Sequence: 1,
      SigningPubKey: '',
    };
    const blob = BinaryCodec.encodeForMultisigning(payment, 'rJZdUusLDtY9NEsGea7ijqhVrXv98rYBYN');
    expect(blob).toBe(
      '534D5400120000228000000024000000016140000000000003E868400000000000000A730081145B812C9D57731E27A2DA8B1830195F88EF32A3B68314B5F762798A53D543A014CAF8B297CFF8F2F937E8C0A5ABEF242802EFED4B041E8F2D4A8CC86AE3D1',
    );
    // For several signers the transaction must have a `SigningPubKey` without content. Leaving the
    // member out is refused just like a key that has bytes.
    for (const SigningPubKey of [undefined, '02']) {
      expect(() => BinaryCodec.encodeForMultisigning({ ...payment, SigningPubKey }, genesis)).toThrow(new Error(''));
    }
  });

  test('of a payment channel claim have its channel and amount', () => {
    const channel = 'AB'.repeat(32);
    // The amount becomes eight bytes, highest first: 1000000 is F4240 in hexadecimal, filled up
    // with zeros. The member `more` is ignored.
    expect(BinaryCodec.encodeForSigningClaim({ channel, amount: '1000000', more: 1 })).toBe(
      `434C4D00${channel}00000000000F4240`,
    );
  });
});

// Each row is address, tag and whether it belongs to the test network. The tag `false` means that
// there is none, which differs from a tag of 0. All rows share one classic address, so tag and
// network alone change the text.
test.each([
  ['X7AcgcsBL6XDcUb289X4mJ8djcdyKaB5hJDWMArnXr61cqZ', false, false],
  ['T719a5UwUCnEs54UsxG9CJYYDhwmFCqkr7wxCcNcfZ6p5GZ', false, true],
  ['X7AcgcsBL6XDcUb289X4mJ8djcdyKaGZMhc9YTE92ehJ2Fu', 1, false],
] as const)('the X-address %s', (address, tag, test) => {
  const classicAddress = 'r9cZA1mLK5R5Am25ArfXFmqgNwjZgnfk59';
  expect(xAddressToClassicAddress(address)).toEqual({ classicAddress, tag, test });
  expect(classicAddressToXAddress(classicAddress, tag, test)).toBe(address);
});

test('splits X-addresses into address and tag', () => {
  const [tagged, plain] = [classicAddressToXAddress(genesis, 5, false), classicAddressToXAddress(genesis, false, true)];
  const read = (members: object) => decode(encode(members));
  // The tag of `Account` moves to `SourceTag` and that of `Destination` to `DestinationTag`.
  // `Owner` has no such partner, so only an X-address without a tag is accepted there.
  expect(read({ Account: tagged, Destination: tagged, Owner: plain })).toEqual({
    SourceTag: 5,
    DestinationTag: 5,
    Account: genesis,
    Owner: genesis,
    Destination: genesis,
  });
  // The explicit tag is 0 so that a check for truthiness, which would overlook it, fails this
  // test.
  expect(() => read({ Account: tagged, SourceTag: 0 })).toThrow('Cannot have Account X-Address and SourceTag');
  expect(() => read({ Owner: tagged })).toThrow('Owner cannot have an associated tag');
});

test('writes an UNLModify with an empty account field', () => {
  // 12 is the header of `TransactionType` and 0066 is 102, the code of UNLModify. 81 is the header
  // of `Account`, and 00 says that no content follows. The given account is therefore lost, which
  // is why the random transactions further down leave this type out.
  const blob = '1200668100';
  for (const Account of [genesis, '']) expect(encode({ TransactionType: 'UNLModify', Account })).toBe(blob);
  expect(decode(blob).Account).toBe('rrrrrrrrrrrrrrrrrrrrrhoLvTp');
});

// The rows sit on the borders between one, two and three bytes. Two bytes stand for 193 + (first -
// 193) * 256 + second, so F0FF is 193 + 47 * 256 + 255 = 12480. Three bytes continue at 12481 and
// end at 918744.
test.each<[number, string]>([
  [0, '00'],
  [192, 'C0'],
  [193, 'C100'],
  [12480, 'F0FF'],
  [12481, 'F10000'],
  [918744, 'FED417'],
])('writes the length %i as %s', (length, hex) => {
  expect(bytesToHex(Uint8Array.from(encodeLength(length)))).toBe(hex);
  const parser = new BinaryParser(hex);
  expect(readLength(() => parser.readUInt8())).toBe(length);
});

test('reads the fields after a long value correctly', () => {
  // 20,000 bytes need a length of three bytes and 200 bytes one of two. If either were read
  // wrongly, the next header would be looked for in the wrong place.
  const memo = { Memos: [{ Memo: { MemoData: 'AB'.repeat(20_000), MemoFormat: 'CD'.repeat(200) } }] };
  expect(decode(encode(memo))).toEqual(memo);
  // One byte more than the longest length that can be written.
  expect(() => encode({ MemoData: 'AB'.repeat(918_745) })).toThrow('Overflow error');
});

// The first byte is the exponent plus 100, the other seven are the digits as a whole number. For
// "1" that is 85 - 100 = -15 and 10^15; for "0.5" it is -16 and 5 * 10^15.
test.each<[string, string]>([
  ['1', '55038D7EA4C68000'],
  ['0.5', '5411C37937E08000'],
  ['0', '5500000000000000'],
])('writes the quality %s as %s, and reads it back', (text, hex) => {
  expect(BinaryCodec.encodeQuality(text)).toBe(hex);
  // The 24 bytes in front show that only the last eight bytes of a longer text count.
  expect(BinaryCodec.decodeQuality('AB'.repeat(24) + hex)).toBe(text);
});

test('the built-in definitions have all fields, types and results', () => {
  const { FIELDS, ...tables } = builtInDefinitions;
  const sizes = Object.fromEntries(Object.entries(tables).map(([name, table]) => [name, Object.keys(table).length]));
  // These counts have to be changed together with the built-in lists. They catch a name that was
  // lost or written twice, since a repeated name in a list collapses into one entry.
  expect(sizes).toEqual({
    LEDGER_ENTRY_TYPES: 27,
    TRANSACTION_RESULTS: 180,
    TRANSACTION_TYPES: 59,
    TYPES: 29,
    TRANSACTION_FLAGS: 15,
    TRANSACTION_FLAGS_INDICES: 2,
  });
  const serialized = FIELDS.filter(([, { isSerialized }]) => isSerialized);
  const signed = FIELDS.filter(([, { isSigningField }]) => isSigningField);
  // The differences match the two sets in the definitions: 10 fields exist only in JSON, and 4
  // more are serialized but not signed.
  expect([FIELDS.length, serialized.length, signed.length]).toEqual([287, 277, 273]);
  expect(BinaryCodec.TRANSACTION_TYPES).toHaveLength(58);
  const header = (name: string) => bytesToHex(DEFAULT_DEFINITIONS.field.get(name)?.header ?? new Uint8Array());
  // Type and field code share one byte if both are below 16: `Account` is type 8, code 1. A larger
  // one moves to a byte of its own and leaves a 0 behind. `LastLedgerSequence` (2, 27) gives 20
  // 1B, `Paths` (18, 1) gives 01 12, and `TickSize` (16, 16) needs 00 10 10.
  expect(['Account', 'LastLedgerSequence', 'Paths', 'TickSize', 'Signer'].map(header)).toEqual([
    '81',
    '201B',
    '0112',
    '001010',
    'E010',
  ]);
});

test('reads and writes the fields that only one network has', () => {
  const Vote = { nth: 77, type: 'UInt32', isVLEncoded: false, isSerialized: true, isSigningField: true };
  // `Odd` has a type that `TYPES` doesn't list. Creating the definitions must still succeed, so
  // that one unfamiliar field doesn't make the rest unusable.
  const document = {
    ...builtInDefinitions,
    FIELDS: [...builtInDefinitions.FIELDS, ['Vote', Vote], ['Odd', { ...Vote, type: 'Missing' }]] as never,
    TRANSACTION_TYPES: { ...builtInDefinitions.TRANSACTION_TYPES, Invoke: 99 },
    native_currency_code: 'XAH',
  };
  const definitions = new BinaryCodec.XrplDefinitions(document);
  const transaction = { TransactionType: 'Invoke', Vote: 3 };
  const blob = encode(transaction, definitions);
  expect(decode(blob, definitions)).toEqual(transaction);
  // The same blob and transaction fail with the default definitions, which shows that the added
  // names stay within the object that was passed in.
  expect(() => decode(blob)).toThrow(Error);
  expect(() => encode(transaction)).toThrow(new TypeError('Unable to interpret "TransactionType: Invoke".'));
  expect([definitions.getNativeAsset(), BinaryCodec.nativeAsset.get()]).toEqual(['XAH', 'XRP']);
  expect(() => new BinaryCodec.XrplDefinitions({ ...document, TYPES: undefined as never })).toThrow(Error);
});

describe('hostile and damaged input', () => {
  // One sequence feeds everything in this block, so an added, removed or moved call changes all
  // values drawn after it.
  const random = generator(7);
  const pick = <T>(list: readonly T[]) => list[Math.floor(random() * list.length)] as T;
  const hex = (bytes: number) => bytesToHex(Uint8Array.from({ length: bytes }, () => random() * 256));
  const token = () => ({ currency: pick(['USD', 'XAH', hex(20)]), issuer: genesis });
  const drops = () => String(Math.floor(random() * 1e17));
  const members = (names: string[]) => Object.fromEntries(names.map((name) => [name, valueFor(name)]));
  const values: Record<string, () => unknown> = {
    UInt8: () => Math.floor(random() * 256),
    UInt16: () => Math.floor(random() * 65536),
    UInt32: () => Math.floor(random() * 4294967296),
    UInt64: () => hex(8),
    Hash128: () => hex(16),
    Hash160: () => hex(20),
    Hash192: () => hex(24),
    Hash256: () => hex(32),
    Blob: () => hex(Math.floor(random() * 300)),
    AccountID: () => pick([genesis, offer.Account]),
    // The appended 1 keeps the decimal text from ending in zeros, which would not survive a round
    // trip: 0.25 becomes "0.2500000000001".
    Amount: () => pick([drops(), { value: `${random() < 0.5 ? '-' : ''}${random().toFixed(12)}1`, ...token() }]),
    Currency: () => token().currency,
    Issue: () => pick([{ currency: 'XRP' }, token()]),
    PathSet: () => [[token(), { account: genesis }], [{ currency: 'XRP' }]],
    Vector256: () => [hex(32), hex(32)],
    XChainBridge: () => ({
      LockingChainDoor: genesis,
      LockingChainIssue: token(),
      IssuingChainDoor: genesis,
      IssuingChainIssue: { currency: 'XRP' },
    }),
    // The members named here are all of simple types. A name with an object or array type could
    // make `valueFor` and `members` call each other without end.
    STObject: () => members(['Sequence', 'Account', 'Amount', 'URI']),
    STArray: () => [{ Memo: members(['MemoData', 'MemoType']) }, { Signer: members(['Account', 'TxnSignature']) }],
  };
  // By their types these fields would get a generator. Being left out here keeps them from both
  // the random transactions and the test with wrong types.
  const special = new Set(['ObjectEndMarker', 'ArrayEndMarker', 'MaximumAmount', 'OutstandingAmount', 'MPTAmount']);
  const fields = builtInDefinitions.FIELDS.filter(([name, { type }]) => values[type] && !special.has(name));

  // The three names come before the lookup by type, because these fields hold names in JSON
  // although their types are whole numbers.
  function valueFor(name: string): unknown {
    if (name === 'TransactionType') return pick(BinaryCodec.TRANSACTION_TYPES.filter((type) => type !== 'UNLModify'));
    if (name === 'LedgerEntryType') return 'Offer';
    if (name === 'TransactionResult') return 'tecCLAIM';
    const [, information] = fields.find(([field]) => field === name) ?? [];
    return values[information?.type ?? '']?.();
  }

  const generated = BinaryCodec.TRANSACTION_TYPES.filter((type) => type !== 'UNLModify').map((TransactionType) => {
    const chosen = fields.filter(([, { isSerialized }]) => isSerialized && random() < 0.2).map(([name]) => name);
    // `TransactionType` stands last so that it replaces a random one, which `members` adds when
    // that field is among the chosen.
    return { ...members(chosen), TransactionType };
  });

  test('decodes each type of transaction to what was encoded', () => {
    for (const transaction of generated) {
      const blob = encode(transaction);
      expect(decode(blob)).toEqual(transaction);
      // Comparing blobs as well shows that the order of members in the decoded object doesn't
      // change the bytes.
      expect(encode(decode(blob))).toBe(blob);
    }
  });

  test('damaged bytes give a result or an error, never a crash', () => {
    for (const transaction of generated) {
      const bytes = hexToBytes(encode(transaction));
      for (let round = 0; round < 20; round++) {
        // About three in ten rounds also cut the bytes off. A cut may leave nothing; the writes to
        // index 0 are then ignored, and decoding starts from an empty text.
        const damaged = bytes.slice(0, random() < 0.3 ? random() * bytes.length : bytes.length);
        for (let count = 0; count < 3; count++) damaged[Math.floor(random() * damaged.length)] = random() * 256;
        expectResultOrError(() => decode(bytesToHex(damaged)));
      }
    }
  });

  test('members of the wrong type give a result or an error, never a crash', () => {
    const odd = [
      null,
      true,
      -1,
      1.5,
      Number.NaN,
      '',
      'x',
      '-',
      '1e9999999999',
      [],
      [[]],
      [[[]]],
      {},
      { value: {} },
      [{}],
    ];
    for (const [name] of fields) for (const value of odd) expectResultOrError(() => encode({ [name]: value }));
    for (const input of odd) expectResultOrError(() => encode(input));
  });

  test('refuses objects that are nested too deeply', () => {
    // The object is built in a loop, since a recursive builder would itself run out of stack at
    // this depth.
    let nested: object = {};
    for (let depth = 0; depth < 50_000; depth++) nested = { Memo: nested };
    expect(() => encode(nested)).toThrow('nested too deeply');
    // EA opens a `Memo`, and F9 opens `Memos`. The first text nests objects directly, the second
    // alternates arrays and objects, so the limit has to hold across both.
    expect(() => decode('EA'.repeat(50_000))).toThrow('nested too deeply');
    expect(() => decode('F9EA'.repeat(50_000))).toThrow('nested too deeply');
  });

  test('refuses very long texts quickly', () => {
    // The x at the end lets a pattern match 100,000 digits before it fails, the worst case for one
    // that then tries shorter matches.
    const digits = `${'1'.repeat(100_000)}x`;
    const start = performance.now();
    expect(() => encode({ Amount: digits })).toThrow(Error);
    expect(() => encode({ Amount: { value: digits, currency: 'USD', issuer: genesis } })).toThrow(Error);
    expect(() => encode({ Account: digits })).toThrow(Error);
    // If the time grew with the square of the length, this would take half a minute.
    expect(performance.now() - start).toBeLessThan(2000);
  });

  test.each([undefined, 1, '1', 'xy'])('decode refuses %j', (input) => expect(() => decode(input)).toThrow(Error));
});

test('hashes an empty input, and gives the same hash when bytes come in pieces', () => {
  expect(sha512Half(Uint8Array.of(1), Uint8Array.of(2))).toEqual(sha512Half(Uint8Array.of(1, 2)));
  expect(bytesToHex(sha512Half()).startsWith('CF83E1357EEFB8BD')).toBe(true);
});

/** Passes if `run` returns or throws one of our own errors. A crash inside would name a property or a function. */
function expectResultOrError(run: () => unknown): void {
  // A normal return needs no check; only what is thrown gets examined.
  try {
    run();
  } catch (error) {
    expect(error).toBeInstanceOf(Error);
    expect((error as Error).message).not.toMatch(/undefined|not a function|call stack|BigInt|of null/);
  }
}

/** Random numbers that are the same in every run. */
function generator(seed: number): () => number {
  let state = seed;
  return () => {
    // `Math.imul` keeps the low 32 bits of the product, and `>>> 0` makes the sum an unsigned
    // number. The result is therefore at least 0 and below 1, so an index such as
    // `Math.floor(random() * length)` stays inside its list.
    state = (Math.imul(state, 1_664_525) + 1_013_904_223) >>> 0;
    return state / 4_294_967_296;
  };
}

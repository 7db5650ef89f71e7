/*
 * Signs with accounts derived from passphrases, then decodes the results to check who signed and
 * whether the signatures fit. `sign` is run with one account, with several, and on blobs that are
 * already signed. The card tests take the longer way: `rawSigning` prepares a hash, `cardSign`
 * signs it as a card would, and `rawSigning` completes the result, which is compared with that of
 * `sign` where both can do the same. The three accounts are shared by the tests, while `payment()`
 * gives a new object at each call.
 */
import { secp256k1 } from '@noble/curves/secp256k1.js';
import { describe, expect, test } from 'vitest';
import { BinaryCodec } from '#/ledger/codec';
import { bytesToHex, hexToBytes } from '#/ledger/codec/bytes';
import { AccountLib, type XRPL_Account } from './index';

const { derive, rawSigning, sign, utils } = AccountLib;
/**
 * `signAs` changes the account that it is called on. Tests that need it derive an account of their
 * own, so that these three keep signing for themselves.
 */
const [alice, bob, carol] = ['alice', 'bob', 'carol'].map((name) => derive.passphrase(name)) as [
  XRPL_Account,
  XRPL_Account,
  XRPL_Account,
];
const channel = 'AB'.repeat(32);
/**
 * `SendMax` is there but undefined. `sign` turns the request into JSON, which drops such a member
 * before it is encoded.
 */
const payment = () => ({
  TransactionType: 'Payment',
  Account: alice.address,
  Destination: bob.address,
  Amount: '1000000',
  Fee: '12',
  Sequence: 1,
  SendMax: undefined,
});
const signersOf = (blob: string) =>
  (BinaryCodec.decode(blob).Signers as { Signer: { Account: string } }[]).map(({ Signer }) => Signer.Account);

/** Checks that a blob has the valid signature of a single signer. */
function expectSigned(blob: string): void {
  // The signature can't be part of the message that it signs, so it is taken out. The public key
  // is part of that message and goes back in.
  const { TxnSignature, SigningPubKey, ...rest } = BinaryCodec.decode(blob);
  const message = BinaryCodec.encodeForSigning({ ...rest, SigningPubKey });
  expect(utils.verifySignature(message, String(TxnSignature), String(SigningPubKey))).toBe(true);
}

test.each([alice, derive.familySeed('sEdTM1uX8pu2do5XvTnutH6HsouMaM2')])('signs alone with %s', (account) => {
  const transaction = payment();
  const result = sign(transaction, [account]);
  expect(result).toMatchObject({ type: 'SignedTx', signers: [account.address] });
  expect(result.id).toBe(utils.computeBinaryTransactionHash(result.signedTransaction.toLowerCase()));
  expectSigned(result.signedTransaction);
  // `sign` works on a copy, so the caller's object must look as it did before.
  expect(transaction).toEqual(payment());
});

describe('several signers', () => {
  test('are sorted by their account ids', () => {
    const result = sign(payment(), [alice, bob, carol]);
    const [order, reversed] = [
      signersOf(result.signedTransaction),
      signersOf(sign(payment(), [carol, bob, alice]).signedTransaction),
    ];
    expect(result).toMatchObject({ type: 'MultiSignedTx', txJson: { SigningPubKey: '' } });
    expect(order).toHaveLength(3);
    expect(order).toEqual(reversed);
  });

  test('are added to those who signed before, each of them once', () => {
    // Signing as oneself still gives the form for several signers: the public key at the top is
    // empty, and the old `TxnSignature` is dropped. The type stays `SignedTx` because only one
    // account was passed.
    const first = sign({ ...payment(), TxnSignature: 'AB' }, derive.passphrase('alice').signAs(String(alice.address)));
    expect(first).toMatchObject({ type: 'SignedTx', signers: [alice.address], txJson: { SigningPubKey: '' } });
    expect(first.txJson.TxnSignature).toBeUndefined();
    const all = sign(first.txJson, [bob, carol]);
    expect(new Set(signersOf(all.signedTransaction))).toEqual(new Set([alice.address, bob.address, carol.address]));
    // The set above would hide a signer who appears twice, so the length is checked too.
    expect(signersOf(all.signedTransaction)).toHaveLength(3);
    // A signer who signs again, perhaps after a change of the transaction, replaces his own signature.
    const signAgain = (Signers?: unknown) => {
      const signer = derive.passphrase('bob').signAs(String(bob.address));
      // `Signers` comes last and replaces the list in `all.txJson`. Without an argument it is
      // undefined, and the result holds Bob's new entry alone.
      return sign({ ...all.txJson, Amount: '2', Signers }, signer).txJson.Signers as object[];
    };
    const again = signAgain(all.txJson.Signers);
    expect(again).toHaveLength(3);
    // There are still three entries, and one of them equals Bob's signature for the new amount, so
    // his old one is gone.
    expect(again).toEqual(expect.arrayContaining(signAgain()));
  });

  test('are combined from several blobs', () => {
    const blobs = [alice, bob].map((account) => {
      // `signAs` is needed here even for the own address: it gives the form that can be combined.
      // The lower case checks that blobs are accepted in either case.
      const signer = derive.privatekey(String(account.keypair.privateKey)).signAs(String(account.address));
      return sign(payment(), signer).signedTransaction.toLowerCase();
    });
    expect(sign(blobs)).toEqual(sign(payment(), [alice, bob]));
    expect(sign(blobs.map((signedTransaction) => ({ signedTransaction })))).toEqual(sign(blobs));
    // One string in the list makes `blobsOf` treat all items as strings, so the object fails.
    expect(() => sign([blobs[0] ?? '', { signedTransaction: 'AB' }])).toThrow('TX Blob for multiSign not an array of');
    for (const nothing of [payment(), []]) expect(() => sign(nothing)).toThrow('There is no account to sign with.');
  });
});

describe('sign-ins and claims', () => {
  test('a sign-in never signs a claim', () => {
    // `channel` and `amount` would make this a claim if the type didn't decide first.
    const result = sign({ TransactionType: 'SIGNIN', channel, amount: '1000000' }, alice);
    expect(result).toMatchObject({ type: 'SignedTx', txJson: { SignIn: true } });
    expect(result.txJson.TransactionType).toBeUndefined();
    expectSigned(result.signedTransaction);
    const prepared = rawSigning.prepare(
      { TransactionType: 'SignIn', channel, amount: '1' },
      String(alice.keypair.publicKey),
    );
    // The first bytes keep this message apart from that of a claim, so the signature can't be used
    // to claim from the channel.
    expect(prepared.message.startsWith('53545800')).toBe(true);
  });

  test.each<[string, object]>([
    ['its type', { TransactionType: 'PaymentChannelAuthorize', channel, amount: '1000000' }],
    ['its command', { command: 'channel_authorize', channel, amount: '1000000' }],
    ['its members', { Channel: channel, Amount: '1000000' }],
  ])('a claim is recognised by %s', (_, request) => {
    const result = sign(request, alice);
    // All three requests must lead to this one message, whichever way they spell the members.
    const message = BinaryCodec.encodeForSigningClaim({ channel, amount: '1000000' });
    expect(result).toMatchObject({ type: 'SignedPayChanAuth', id: '', txJson: { channel, amount: '1000000' } });
    expect(utils.verifySignature(message, result.signedTransaction, String(alice.keypair.publicKey))).toBe(true);
    expect(() => sign(request, [alice, bob])).toThrow('Payment channel authorization: multi-signing not supported');
    // A single account passes the check for several signers, so this reaches the check of
    // `_signAs`.
    const other = derive.passphrase('x').signAs(String(alice.address));
    expect(() => sign(request, other)).toThrow('Payment channel authorization: cannot Sign As');
  });

  test('a transaction that also has the members of a claim is signed as a transaction', () => {
    const request = { ...payment(), command: 'channel_authorize', channel, amount: '1' };
    expect(sign(request, alice).type).toBe('SignedTx');
  });
});

test("the native asset has the name that the transaction's network uses", () => {
  const asset = {
    TransactionType: 'AMMDelete',
    Asset: { currency: 'XAH' },
    Asset2: { currency: 'USD', issuer: bob.address },
  };
  const signed = sign({ ...asset, NetworkID: 21338 }, alice);
  expect(BinaryCodec.decode(signed.signedTransaction).Asset).toEqual({ currency: 'XAH' });
  // The blob doesn't hold the asset's name. Signing without the `NetworkID` sets the name back,
  // and the same blob then decodes as XRP. Decode before signing for another network.
  sign(payment(), alice);
  expect(BinaryCodec.decode(signed.signedTransaction).Asset).toEqual({ currency: 'XRP' });
});

describe('a card', () => {
  // The private key starts with a byte `00`, which the curve library doesn't take: it wants the 32
  // bytes alone.
  const secret = hexToBytes(String(alice.keypair.privateKey).slice(2));
  const uncompressed = bytesToHex(secp256k1.getPublicKey(secret, false));
  /** Cards return the two raw halves of a signature. They may use either of the two valid forms. */
  const cardSign = (hash: string, high = false) => {
    // `prehash: false` is needed because the input is a hash already. Otherwise it would be hashed
    // once more.
    const signature = secp256k1.Signature.fromBytes(secp256k1.sign(hexToBytes(hash), secret, { prehash: false }));
    // If `s` is valid, the curve's order minus `s` is valid too. The library returns the low one,
    // so the subtraction gives the high one.
    const s = high ? secp256k1.Point.Fn.ORDER - signature.s : signature.s;
    // A half with leading zeros has fewer digits. Without the padding, the signature wouldn't have
    // its 128 digits.
    return [signature.r, s].map((half) => half.toString(16).padStart(64, '0')).join('');
  };

  test.each([false, true])('signs a transaction (high half: %s)', (high) => {
    const prepared = rawSigning.prepare({ ...payment(), TxnSignature: '', SigningPubKey: '02' }, uncompressed);
    const result = rawSigning.complete(prepared, cardSign(prepared.hashToSign, high));
    expect(result).toMatchObject({ type: 'SignedTx', signatureVerifies: true });
    // Equal blobs show that the high half was turned into the low one, the key was compressed, and
    // the old signing fields were replaced.
    expect(result.signedTransaction).toBe(sign(payment(), alice).signedTransaction);
    expect(rawSigning.accountAddress(uncompressed)).toBe(alice.address);
  });

  test('signs a claim', () => {
    const request = { Channel: channel, Amount: '1000000' };
    const prepared = rawSigning.prepare(request, uncompressed);
    const { signedTransaction, type } = rawSigning.complete(prepared, cardSign(prepared.hashToSign));
    expect([type, signedTransaction]).toEqual(['SignedPayChanAuth', sign(request, alice).signedTransaction]);
    expect(() => rawSigning.prepare(request, uncompressed, true)).toThrow('cannot Sign As');
  });

  test('signs as one of several signers, also for another account', () => {
    const signAs = String(bob.address);
    const own = rawSigning.prepare(payment(), uncompressed, true);
    // The signer's account is part of the message, so the same key needs another hash, and another
    // signature, to sign for Bob.
    const other = rawSigning.prepare(payment(), uncompressed, true, undefined, signAs);
    const result = rawSigning.completeMultiSigned({ ...payment(), TxnSignature: 'AB' }, [
      { pubKey: uncompressed, signature: cardSign(own.hashToSign) },
      { pubKey: uncompressed, signature: cardSign(other.hashToSign), signAs },
    ]);
    expect(result.txJson.TxnSignature).toBeUndefined();
    expect(new Set(signersOf(result.signedTransaction))).toEqual(new Set([alice.address, bob.address]));
    const { txJson } = sign(payment(), derive.passphrase('carol').signAs(String(carol.address)));
    const joined = rawSigning.completeMultiSigned(txJson, [
      { pubKey: uncompressed, signature: cardSign(own.hashToSign) },
    ]);
    expect(new Set(signersOf(joined.signedTransaction))).toEqual(new Set([alice.address, carol.address]));
    // This signature was made for Alice's own account. Naming Bob as the signer changes the
    // message, so it no longer fits.
    const wrong = [{ pubKey: uncompressed, signature: cardSign(own.hashToSign), signAs }];
    expect(() => rawSigning.completeMultiSigned(payment(), wrong)).toThrow(`Invalid signature by/for ${signAs}`);
  });

  test.each([false, true])('signs a sign-in (as one of several signers: %s)', (multiSign) => {
    const request = { TransactionType: 'SignIn', channel, amount: '1000000' };
    const prepared = rawSigning.prepare(request, uncompressed, multiSign);
    const signature = cardSign(prepared.hashToSign);
    const result = multiSign
      ? rawSigning.completeMultiSigned(request, [{ pubKey: uncompressed, signature }])
      : rawSigning.complete(prepared, signature);
    expect(result).toMatchObject({ type: multiSign ? 'MultiSignedTx' : 'SignedTx', signatureVerifies: true });
    expect(BinaryCodec.decode(result.signedTransaction).TransactionType).toBeUndefined();
  });

  test('throws for a wrong signature', () => {
    const prepared = rawSigning.prepare(payment(), uncompressed);
    // The first is a real signature of another hash. The others have halves outside the curve's
    // range: zero, and more than its order. `complete` reports all three in its result, while a
    // wrong length throws.
    for (const signature of [cardSign('AB'.repeat(32)), '0'.repeat(128), 'F'.repeat(128)]) {
      expect(rawSigning.complete(prepared, signature)).toMatchObject({
        signatureVerifies: false,
        signedTransaction: '',
        id: '',
      });
    }
    expect(() => rawSigning.complete(prepared, 'AB')).toThrow('signature: incorrect length');
    expect(() => rawSigning.prepare(payment(), '05'.repeat(65))).toThrow('Uncompressed PubKey: should start with "04"');
  });
});

/**
 * Measures how long it takes to encode, decode and sign a transaction.
 */
import { secp256k1 } from '@noble/curves/secp256k1.js';
import { AccountLib } from '#/ledger/account';
import { hexToBytes } from '#/ledger/codec/bytes';
import { compare, type Result } from './measure';

const { binary, derive, sign, utils } = AccountLib;
const sender = derive.passphrase('sender');
const [shop, bank] = [derive.passphrase('shop').address, derive.passphrase('bank').address];

const payment = {
  TransactionType: 'Payment',
  Account: sender.address,
  Destination: shop,
  Amount: { currency: 'USD', value: '12.5', issuer: bank },
  SendMax: '25000000',
  Fee: '12',
  Flags: 131072,
  Sequence: 7,
  LastLedgerSequence: 90000000,
  Paths: [[{ account: bank }, { currency: 'EUR', issuer: bank }], [{ currency: 'USD', issuer: bank }]],
};

export function measureCodec(): Result[] {
  const { signedTransaction, txJson } = sign(payment, sender);
  const text = JSON.stringify(txJson);
  const secret = hexToBytes(String(sender.keypair.privateKey).slice(2));
  const hash = utils.hash(binary.encodeForSigning(payment));
  return [
    compare(
      // The yardstick writes and reads, because the encoder also reads back what it has written.
      'Encoding a payment with paths, against writing and reading its JSON',
      () => binary.encode(txJson),
      () => JSON.parse(JSON.stringify(txJson)),
      100,
      6,
    ),
    compare(
      'Decoding it, against JSON.parse',
      () => binary.decode(signedTransaction),
      () => JSON.parse(text),
      100,
      7,
    ),
    // This runs last, when the encoder is warm. `sign` encodes the payment twice, and checks five addresses each time.
    // That takes a tenth to a fifth of the time of a signature. The share is larger on machines that are fast with
    // large numbers.
    compare(
      'Signing a payment, against the bare signature of its hash',
      () => sign(payment, sender),
      () => secp256k1.sign(hash, secret, { prehash: false }),
      3,
      1.3,
    ),
  ];
}

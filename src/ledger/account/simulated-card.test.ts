/**
 * Checks that the simulated cards of the demo sign like real ones: the library can't tell them apart.
 */
import { expect, test } from 'vitest';
import { type ModelName, SimulatedCard } from '#/platform/modules/card-sdk/card';
import { AccountLib } from './index';

const { derive, rawSigning } = AccountLib;
const path = "m/44'/144'/0'/0/0";

// The lengths count hex digits: 66 for a compressed key, 130 for an uncompressed one, and 64 for
// an ed25519 key without its prefix.
test.each<[ModelName, keyLength: number, derivationPath?: string]>([
  ['New card', 66, path],
  ['Older card', 130],
  ['Small card', 64],
])('the %s signs a payment', (model, keyLength, derivationPath) => {
  const card = SimulatedCard.make(model);
  // Creates a wallet only if the card has none yet.
  const [wallet = card.createWallet('secp256k1', path)] = card.read(path).wallets ?? [];
  expect(wallet.publicKey).toHaveLength(keyLength);
  const derived = Object(wallet.derivedKeys)[JSON.stringify({ rawPath: path })];
  // With a path, the card signs with the derived key, so the payment must be prepared with that
  // key and not with the wallet's.
  const publicKey = derivationPath ? derived.publicKey : wallet.publicKey;

  const payment = {
    TransactionType: 'Payment',
    Account: rawSigning.accountAddress(publicKey),
    Destination: derive.passphrase('shop').address,
    Amount: '1',
  };
  const prepared = rawSigning.prepare(payment, publicKey);
  // `flat()` accepts both a single signature and a list.
  const signature = [card.sign(wallet.publicKey, [prepared.hashToSign], derivationPath)].flat()[0];
  expect(rawSigning.complete(prepared, String(signature))).toMatchObject({ type: 'SignedTx', signatureVerifies: true });
});

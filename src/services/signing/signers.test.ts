/*
 * Checks which key signs for an account, and when a signature must come from a certain key. The
 * accounts are plain objects with just the members that matter, and `keep` decides which other
 * account the app has. The first tests call `findSigners` without and with a public key. The later
 * ones call `findRequiredKey`, for account settings and for claims on a payment channel, whose key
 * is read from a mocked ledger entry.
 */
import { expect, test, vi } from 'vitest';
import { TransactionFactory } from '#/ledger/model/factory';
import { LedgerService } from '#/ledger/network/ledger-service';
import { NetworkService } from '#/ledger/network/network-service';
import type { Account } from '#/storage/models/account';
import type { Network } from '#/storage/models/network';
import { AccountRepository } from '#/storage/repositories';
import { findRequiredKey, findSigners } from './signers';

const full = { accessLevel: 'Full' };
const readonly = { accessLevel: 'Readonly' };
/**
 * This is the address that the other account gets in the first table. A regular key is matched to
 * its holder by address, not by public key.
 */
const withKey = { regularKey: 'holder' };

/** The other account in the app. */
const keep = (holder?: object) =>
  vi.spyOn(AccountRepository, 'findAll').mockReturnValue((holder ? [holder] : []) as never);

// The third column is the other account in the app, if there is one. An object in the last column
// lists the addresses that are found; a string is a part of the error that people read instead.
test.each<[string, object, object | undefined, object | string]>([
  ['its own key', full, undefined, { signer: 'account', preferred: 'account' }],
  [
    'its own key, when the other is only looked at',
    { ...full, ...withKey },
    readonly,
    { signer: 'account', preferred: 'account' },
  ],
  ['either key', { ...full, ...withKey }, full, { signer: 'account', delegate: 'holder', preferred: 'account' }],
  [
    'the other key, when its own is disabled',
    { ...full, ...withKey, flags: { disableMasterKey: true } },
    full,
    { delegate: 'holder', preferred: 'holder' },
  ],
  [
    'no key, when its own is disabled',
    { ...full, flags: { disableMasterKey: true } },
    undefined,
    'import the Regular Key',
  ],
  ['the other key alone', { ...readonly, ...withKey }, full, { delegate: 'holder', preferred: 'holder' }],
  ['no key that is here', { ...readonly, ...withKey }, readonly, 'was not imported with sign access'],
  ['no key at all', readonly, undefined, 'can only be signed by'],
])('an account is signed for with %s', (_, account, holder, expected) => {
  keep(holder && { address: 'holder', ...holder });
  const signers = () => {
    const found = findSigners({ address: 'account', ...account } as unknown as Account);
    return {
      signer: found.signer?.address,
      delegate: found.signerDelegate?.address,
      preferred: found.preferredSigner.address,
    };
  };
  // `toEqual` ignores members that are `undefined`, so a row simply leaves out the signer or the
  // delegate that it doesn't expect.
  if (typeof expected === 'string') expect(signers).toThrow(expected);
  else expect(signers()).toEqual(expected);
});

// The key 'ed02' is in lower case on purpose: keys are compared without regard to case. Nobody has
// 'ED03', so it ends with an error although both accounts could sign.
test.each([
  ['ED01', 'account'],
  ['ed02', 'holder'],
  ['ED03', undefined],
])('if the signature must come from the key %s, the signer is %s', (key, expected) => {
  keep({ address: 'holder', accessLevel: 'Full', publicKey: 'ED02' });
  const account = { address: 'account', accessLevel: 'Full', publicKey: 'ED01', regularKey: 'holder' } as Account;
  // With a key, the result has one holder and the same account again as the preferred signer,
  // hence the same address twice.
  if (!expected) expect(() => findSigners(account, key)).toThrow();
  else expect(Object.values(findSigners(account, key)).map(({ address }) => address)).toEqual([expected, expected]);
});

const holderOf = (publicKey: string, flags = {}) => ({ publicKey, accessLevel: 'Full', flags }) as Account;

// Settings 4 and 6 need the account's own key, and 8 doesn't. Once the own key is disabled, 6 no
// longer asks for it, because the ledger then accepts others.
test.each([
  [4, {}, 'ED01'],
  [6, {}, 'ED01'],
  [8, {}, undefined],
  [6, { disableMasterKey: true }, undefined],
])('for setting %i and the account flags %j, the required key is %s', async (SetFlag, flags, key) => {
  // The factory is needed here: the setting is recognised with `instanceof`, so a plain object
  // would never require a key.
  const transaction = TransactionFactory.getTransaction({ TransactionType: 'AccountSet', SetFlag });
  expect(await findRequiredKey(transaction, holderOf('ED01', flags), false)).toBe(key);
  // One of several signers may use any of his keys.
  expect(await findRequiredKey(transaction, holderOf('ED01', flags), true)).toBe(undefined);
});

test.each([
  ['AB', 'ED01', 'signed by its key'],
  ['AB', 'ED02', 'refused: Only the key of the payment channel'],
  ['CD', 'ED01', 'refused: There is no such payment channel on XRPL'],
])('a claim on the channel %s with the key %s is %s', async (Channel, publicKey, expected) => {
  vi.spyOn(NetworkService, 'getNetwork').mockReturnValue({ name: 'XRPL' } as Network);
  // The channel 'AB' exists and belongs to the key 'ED01'. For another channel the answer has an
  // error and no `node`, so no key is found, and the claim is refused before the app's own keys
  // are compared.
  vi.spyOn(LedgerService, 'getLedgerEntry').mockImplementation(async (request) => {
    const isKnown = Object(request).payment_channel === 'AB';
    return { id: 1, __networkId: 0, ...(isKnown ? { node: { PublicKey: 'ED01' } } : { error: 'entryNotFound' }) };
  });
  const claim = TransactionFactory.getPseudoTransaction({ Channel, Amount: '1000000' }, 'PaymentChannelAuthorize');
  const found = findRequiredKey(claim, holderOf(publicKey), false);
  // 'signed by its key' has no such prefix, so the split gives one part and `refusal` stays
  // `undefined`.
  const [, refusal] = expected.split('refused: ');
  if (refusal) await expect(found).rejects.toThrow(refusal);
  else expect(await found).toBe('ED01');
});

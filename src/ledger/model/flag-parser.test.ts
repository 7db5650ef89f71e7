/*
 * Stores definitions with conflicting names for two networks, then checks which names `FlagParser`
 * accepts from them. The parser asks for the present network's definitions at each lookup, so they
 * must be stored before the first test, and the network must be switched before a name is read.
 */
import { beforeAll, expect, test } from 'vitest';
import { builtInDefinitions } from '#/ledger/codec/definitions';
import { NetworkService } from '#/ledger/network/network-service';
import { connectApp, networkOf } from '#/ledger/network/testing';
import { NetworkRepository } from '#/storage/repositories';
import { FlagParser } from './flag-parser';
import { AccountSet } from './transactions/account-set';

beforeAll(async () => {
  await connectApp();
  // `tfFriendly` and `asfFriendly` claim numbers that are taken, and `tfNoRippleDirect` and
  // `asfDefaultRipple` give known names other numbers, so all four must be ignored. Only the
  // entries with "Later" are new in both respects.
  const document = {
    ...builtInDefinitions,
    TRANSACTION_FLAGS: { Payment: { tfFriendly: 0x20000, tfNoRippleDirect: 0x40000, tfLater: 0x80000 } },
    TRANSACTION_FLAGS_INDICES: {
      AccountSet: {
        ...{ asfFriendly: 6, asfDefaultRipple: 4, asfLater: 99 },
        ...{ asfDisallowIncomingRemit: 16, asfAllowTrustLineClawback: 17 },
      },
    },
  };
  // The Xahau test network gets no document, because the last row below needs a network without
  // names of its own.
  for (const key of ['MAINNET', 'XAHAU']) {
    await NetworkRepository.update({ id: networkOf(key).id, definitionsString: JSON.stringify(document) });
  }
});

test('a node can add names of flags, but not change those that are built in', () => {
  const flags = { tfNoRippleDirect: false, tfPartialPayment: true, tfLimitQuality: false, tfLater: true };
  // 0xa0000 is 0x20000 for `tfPartialPayment` plus 0x80000 for `tfLater`.
  expect(new FlagParser('Payment', 0xa0000).get()).toEqual(flags);
  const settings = [4, 6, 99].map((index) => new FlagParser('AccountSet', index).getIndices());
  expect(settings).toEqual(['asfDisableMaster', 'asfNoFreeze', 'asfLater']);
});

// With names from a Xahau node, the built-in clawback entry is left out first, which frees 16 for
// `asfDisallowIncomingRemit` and lets 17 in. `isForGood` has to follow, so 16 is permanent on one
// network and not on the other.
test.each([
  ['MAINNET', 6, 'asfNoFreeze', true],
  ['MAINNET', 16, 'asfAllowTrustLineClawback', true],
  ['XAHAU', 6, 'asfNoFreeze', true],
  ['XAHAU', 16, 'asfDisallowIncomingRemit', false],
  ['XAHAU', 17, 'asfAllowTrustLineClawback', true],
  // Its node has sent no names.
  ['XAHAUTESTNET', 16, 'asfAllowTrustLineClawback', true],
])('on %s, the setting %i is %s', (network, SetFlag, name, isForGood) => {
  NetworkService.network = networkOf(network);
  const change = new AccountSet({ TransactionType: 'AccountSet', SetFlag });
  expect([change.flagsSet, change.isForGood]).toEqual([[name], isForGood]);
});

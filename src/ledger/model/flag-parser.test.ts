import { beforeAll, expect, test } from 'vitest';
import { builtInDefinitions } from '#/ledger/codec/definitions';
import { connectApp, networkOf } from '#/ledger/network/testing';
import { NetworkRepository } from '#/storage/repositories';
import { FlagParser } from './flag-parser';

beforeAll(async () => {
  await connectApp();
  const document = {
    ...builtInDefinitions,
    TRANSACTION_FLAGS: { Payment: { tfFriendly: 0x20000, tfNoRippleDirect: 0x40000, tfLater: 0x80000 } },
    TRANSACTION_FLAGS_INDICES: { AccountSet: { asfFriendly: 6, asfDefaultRipple: 4, asfLater: 99 } },
  };
  await NetworkRepository.update({ id: networkOf('MAINNET').id, definitionsString: JSON.stringify(document) });
});

test('a node can add names of flags, but not change those that are built in', () => {
  const flags = { tfNoRippleDirect: false, tfPartialPayment: true, tfLimitQuality: false, tfLater: true };
  expect(new FlagParser('Payment', 0xa0000).get()).toEqual(flags);
  const settings = [4, 6, 99].map((index) => new FlagParser('AccountSet', index).getIndices());
  expect(settings).toEqual(['asfDisableMaster', 'asfNoFreeze', 'asfLater']);
});

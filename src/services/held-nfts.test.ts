/*
 * Checks when a stored answer about NFTs is dropped. The cases run in order on one account and
 * share the stored answer, so each expected ID depends on the cases before it.
 */
import { expect, test, vi } from 'vitest';
import { Meta } from '#/ledger/model/metadata';
import { LedgerService } from '#/ledger/network/ledger-service';
import { AccountService } from './account-service';
import { findHeldNFTs } from './held-nfts';

const move = (LedgerEntryType: string, address = 'rMe') =>
  AccountService.emit(
    'transaction',
    {},
    [address],
    new Meta({ AffectedNodes: [{ ModifiedNode: { LedgerEntryType, FinalFields: {} } }] }),
  );

test('asks the ledger for the NFTs of an account only if some may have moved', async () => {
  const asked = vi.spyOn(LedgerService, 'getAccountNFTs').mockRejectedValueOnce(new Error('lost'));
  // The ID is the number of calls so far. The rejected call is the first and isn't kept, so the
  // answers begin at "2", and a repeated number means that the ledger wasn't asked again.
  asked.mockImplementation(async () => [{ NFTokenID: `${asked.mock.calls.length}` }]);
  await expect(findHeldNFTs('rMe')).rejects.toThrow('lost');
  const cases: [change: () => unknown, answer: string][] = [
    [() => {}, '2'],
    [() => move('AccountRoot'), '2'],
    [() => move('NFTokenPage', 'rSomebody'), '2'],
    [() => move('NFTokenPage'), '3'],
    [() => move('URIToken'), '4'],
    [() => AccountService.emit('gap'), '5'],
  ];
  for (const [change, answer] of cases) {
    change();
    expect(await findHeldNFTs('rMe')).toEqual([{ NFTokenID: answer }]);
  }
});

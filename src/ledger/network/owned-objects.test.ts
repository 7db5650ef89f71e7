/*
 * Passes a mixed object list to `loadOwned` and checks which entries it keeps and how many NFT
 * pages it counts.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { loadOwned } from './owned-objects';
import { connectApp } from './testing';

const owner = 'rHb9CJAWyB4rj91VRWn96DkukG4bwdtyTh';
const other = 'rvYAfWj5gh67oV6fW32ZzP3Aw4Eubs59B';

afterEach(() => vi.useRealTimers());

/**
 * The question is already running when it is passed in. The mocked clock must move before the
 * await, or timers it waits for would never fire.
 */
async function ask<Value>(question: Promise<Value>): Promise<Value> {
  await vi.advanceTimersByTimeAsync(1000);
  return question;
}

test('leaves out objects that others have made for the account', async () => {
  const own = [
    { LedgerEntryType: 'Escrow', Account: owner, Destination: other },
    { LedgerEntryType: 'URIToken', Owner: owner },
    { LedgerEntryType: 'SignerList' },
  ];
  // The NFT page names the owner, yet is only counted, because `isOwned` checks the type before
  // `Account`.
  const others = [
    { LedgerEntryType: 'Check', Account: other, Destination: owner },
    { LedgerEntryType: 'PayChannel', Account: other, Destination: owner },
    { LedgerEntryType: 'RippleState' },
    { LedgerEntryType: 'NFTokenPage', Account: owner },
  ];
  await connectApp({ account_objects: { account_objects: [...others, ...own] } });
  expect(await ask(loadOwned(owner))).toEqual({ objects: own, nfTokenPages: 1 });
});

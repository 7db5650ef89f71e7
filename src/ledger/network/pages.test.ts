/*
 * Loads a list of 61 pages and checks that a request made meanwhile is answered within half a
 * second of simulated time.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { LedgerService } from './ledger-service';
import { connectApp } from './testing';

const issuer = 'rf1BiGeXwwQoi8Z2ueFYTEXSwuJYfV2Jpn';

afterEach(() => vi.useRealTimers());

test('lets other requests pass while a very long list is loaded', async () => {
  let pages = 0;
  await connectApp({
    account_objects: ({ marker }) => {
      pages += 1;
      // The first request has no marker and gets 1. Marker 59 gets 60, and 60 gets none, which
      // ends the list.
      return { account_objects: [], ...(Number(marker ?? 0) < 60 && { marker: Number(marker ?? 0) + 1 }) };
    },
    account_info: { account_data: { Sequence: 7 } },
  });
  // `pagesOf` overrides a `canWait` that returns `false` once it has seen 20 markers.
  const lines = LedgerService.getFilteredAccountLines(issuer, { canWait: () => false });
  await vi.advanceTimersByTimeAsync(2000);
  expect(pages).toBeGreaterThan(15);
  const sequence = vi.fn();
  void LedgerService.getAccountSequence(issuer).then(sequence);
  await vi.advanceTimersByTimeAsync(500);
  expect(sequence).toHaveBeenCalledWith(7);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(await lines).toMatchObject({ count: 0 });
});

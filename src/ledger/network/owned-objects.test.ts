import { afterEach, expect, test, vi } from 'vitest';
import { DecodeAccountId } from '#/ledger/model/identifiers';
import type { Message } from '#/platform/ledger-client';
import { loadAccountObjects, loadNFTokenPageCount } from './owned-objects';
import { connectApp } from './testing';

const owner = 'rHb9CJAWyB4rj91VRWn96DkukG4bwdtyTh';
const other = 'rvYAfWj5gh67oV6fW32ZzP3Aw4Eubs59B';

afterEach(() => vi.useRealTimers());

async function ask<Value>(question: Promise<Value>): Promise<Value> {
  await vi.advanceTimersByTimeAsync(1000);
  return question;
}

test('what is meant for an account is not its own', async () => {
  const own = [
    { LedgerEntryType: 'Escrow', Account: owner, Destination: other },
    { LedgerEntryType: 'URIToken', Owner: owner },
    { LedgerEntryType: 'SignerList' },
  ];
  const others = [
    { LedgerEntryType: 'Check', Account: other, Destination: owner },
    { LedgerEntryType: 'PayChannel', Account: other, Destination: owner },
    { LedgerEntryType: 'RippleState' },
    { LedgerEntryType: 'NFTokenPage', Account: owner },
  ];
  await connectApp({ account_objects: { account_objects: [...others, ...own] } });
  expect(await ask(loadAccountObjects(owner))).toEqual(own);
});

const pagesOf = (address: string, count: number) =>
  Array.from({ length: count }, (_, place) => ({
    LedgerEntryType: 'NFTokenPage',
    index: `${DecodeAccountId(address)}${String(place + 1).padStart(24, '0')}`,
  }));
const offer = { LedgerEntryType: 'Offer', index: 'F'.repeat(64) };

test.each([
  ['none', [offer], 0, 1],
  ['one, and then those of the next account', [...pagesOf(owner, 1), ...pagesOf(other, 3)], 1, 1],
  ['25, and then something else', [...pagesOf(owner, 25), offer], 25, 3],
  ['10 at the end of the ledger', pagesOf(owner, 10), 10, 1],
])('counts the NFT pages: %s', async (_, entries, count, questions) => {
  const ledger_data = vi.fn(({ marker, limit }: Message) => {
    const after = entries.filter(({ index }) => index > String(marker));
    const state = after.slice(0, Number(limit));
    return { state, ...(state.length < after.length && { marker: state.at(-1)?.index }) };
  });
  await connectApp({ ledger_data });
  expect(await ask(loadNFTokenPageCount(owner))).toBe(count);
  expect(ledger_data).toHaveBeenCalledTimes(questions);
});

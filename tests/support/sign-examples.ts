/**
 * Signs example transactions from start to end: a shop requests them, people read and sign them, and the ledger accepts
 * them.
 */
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { dayjs } from '#/base/localize/dates';
import { HexEncoding } from '#/base/strings';
import { NormalizeCurrencyCode } from '#/ledger/model/monetary';
import { accounts } from '../../sandbox/fixtures/accounts';
import { readTransaction } from '../../sandbox/ledger/signed-transaction';
import { unixTime } from '../../sandbox/ledger/time';
import type { Example } from '../../sandbox/ledger/transactions/examples/example';
import type { Sandbox } from '../../sandbox/sandbox';
import { addAccount } from './accounts';
import type { PageOptions } from './browser';
import { acceptReview, confirmReview } from './sign-review';
import { wallets } from './wallet';

type Browser = Parameters<typeof wallets>[1];
type Servers = Pick<Sandbox, 'ledger' | 'backend'>;

export const shown = (page: Page, id: string) => page.getByTestId(id).filter({ visible: true });

/** Returns a function that opens a wallet. Each call starts with new ledgers on all networks. */
export function walletsOnNewLedgers(servers: Parameters<typeof wallets>[0] & Servers, browser: Browser) {
  const open = wallets(servers, browser);
  return (options: PageOptions) => {
    servers.ledger.node.replaceLedgers();
    return open(options);
  };
}

/** Adds all accounts that the examples need, and selects the network. */
export async function becomeEverybody(page: Page, network: string): Promise<void> {
  const { alice, bob, mint, shop, suspect, risky, bank } = accounts;
  for (const account of [alice, bob, mint, shop, suspect, risky, bank]) await addAccount(page, account);
  await page.evaluate(async (key) => {
    const { NetworkRepository, NetworkService } = window.inside;
    const chosen = NetworkRepository.findOne({ key });
    if (chosen) await NetworkService.switchNetwork(chosen);
  }, network);
}

/** Signs the first example of each transaction type, all on the same page. */
export async function signExamples(servers: Servers, page: Page, network: string, examples: Example[]): Promise<void> {
  await becomeEverybody(page, network);
  const ledger = servers.ledger.node.ledger(network);
  const done = new Set<string>();
  for (const [type, , prepare] of examples) {
    if (done.has(type)) continue;
    done.add(type);
    const [sender, draft] = prepare(ledger);
    // The wallet learns of the prepared objects when a ledger closes.
    servers.ledger.node.closeLedger(network);
    const wanted = { TransactionType: type, Account: sender.address, ...draft };
    const { text, reports } = await openRequest(servers, page, { request_json: wanted, force_network: network });
    await Promise.all([
      acceptReview(page),
      // With the mouse, because the first touch after a slide only stops the movement that the finger has started.
      type === 'AccountDelete' && page.getByRole('button', { name: 'Continue' }).click(),
    ]);
    await confirmReview(page, servers.ledger);

    await expect.poll(() => reports, { message: type }).toMatchObject([{}, { dispatched: { result: 'tesSUCCESS' } }]);
    const { tx, hash } = readTransaction(reports[0]?.signed_blob, ledger.network);
    expect(ledger.transactions.get(hash)?.meta.TransactionResult, type).toBe('tesSUCCESS');
    expect(tx).toMatchObject(wanted);
    expect(unseenFields(tx, text, wanted), `${type}, of which people read:\n${text}`).toEqual([]);
  }
}

/**
 * Creates a request and opens it in the wallet, as the button of the demo shop does. Returns the text that people can
 * read when the request has loaded, and the reports that the wallet sends about it.
 */
export async function openRequest({ backend }: Servers, page: Page, options: object) {
  const shopAsks = async (path: string, body: object) => {
    const answer = await fetch(`${backend.url}/sandbox/${path}`, { method: 'POST', body: JSON.stringify(body) });
    return answer.json();
  };
  const { uuid } = await shopAsks('requests', options);
  await expect.poll(() => shopAsks('push', { uuid, opened: true })).toEqual({ isDelivered: true });
  const review = shown(page, 'review-transaction-modal');
  await review.getByRole('button', { name: 'Accept', exact: true, disabled: false }).waitFor();
  return { text: await review.innerText(), reports: backend.state.requests.get(uuid).reports };
}

/** The fields that the wallet adds to each transaction. */
const filledIn = new Set('Fee LastLedgerSequence NetworkID Sequence SigningPubKey TxnSignature'.split(' '));

/** Returns the names of the fields that people can't read without pressing something. `text` is the visible text. */
export function unseenFields(tx: object, text: string, wanted = tx): string[] {
  const isSeen = (name: string, value: unknown) =>
    // Flags are shown by their names.
    name === 'Flags'
      ? value === 0 || /flags/i.test(text)
      : readingsOf(String(value)).some((read) => text.includes(read));
  return fieldsOf(tx).flatMap(([name, value]) => {
    const isAdded = filledIn.has(name) && !Object.hasOwn(wanted, name);
    return isAdded || name === 'TransactionType' || isSeen(name, value) ? [] : [name];
  });
}

const fieldsOf = (value: unknown, name = ''): [name: string, value: unknown][] =>
  typeof value === 'object' && value !== null
    ? Object.entries(value).flatMap(([key, member]) => fieldsOf(member, /^\d+$/.test(key) ? name : key))
    : [[name, value]];

/**
 * Returns the forms in which people may read a value: unchanged, in units, as a percentage, a time, a price or a text.
 */
function readingsOf(value: string): string[] {
  if (/^0{8}[\dA-F]{8}$/.test(value)) return [String(Number.parseInt(value, 16))];
  if (!/^\d+$/.test(value)) {
    return [value, Number(value).toLocaleString('en'), HexEncoding.toUTF8(value), NormalizeCurrencyCode(value)];
  }
  const number = Number(value);
  const times = [unixTime(number), number * 1000].map((time) => dayjs(time).format('lll'));
  return [value, `${number / 1_000_000} X`, `${number / 1000}%`, ...times];
}

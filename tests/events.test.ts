/**
 * The events tab: past transactions, open objects and requests. People find them, understand them and act on them.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { AccountLib } from '#/ledger/account';
import { type Example, readExamples } from '#/ledger/model/testing';
import { accounts, type KnownAccount } from '../sandbox/fixtures/accounts';
import { uriTokenKey } from '../sandbox/ledger/keys';
import { type Draft, signFor } from '../sandbox/ledger/signer';
import { addFailures } from '../sandbox/ledger/testing';
import type { events } from './pages/events';
import { addAccount } from './support/accounts';
import { openBrowser } from './support/browser';
import { openLink } from './support/from-outside';
import { serveInside } from './support/inside';
import { pressUntil } from './support/press-until';
import { signReview } from './support/sign-review';
import { wallets } from './support/wallet';

const app = serveInside('events.tsx');
const open = wallets(app, openBrowser());
const { alice, bob, exchange, spammer } = accounts;

const shown = (page: Page, id: string) => page.getByTestId(id).filter({ visible: true });
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).tap();
const rows = (page: Page) => page.locator('[data-testid^="event-"]').filter({ visible: true });
const row = (page: Page, ...texts: string[]) =>
  texts.reduce((found, hasText) => found.filter({ hasText }), page.locator('[data-testid^="event-"]'));

function newcomer(name: string): KnownAccount & { seed: string } {
  const { address = '', secret } = AccountLib.generate.familySeed();
  return { address, seed: secret.familySeed ?? '', name };
}

interface Options {
  /** Gets the name of each command that the app sends to the ledger. */
  onAsk?: (command: string) => void;
}

async function openEvents(known: KnownAccount[], { onAsk }: Options = {}): Promise<Page> {
  const prepare = async (page: Page) =>
    page.on('websocket', (socket) =>
      socket.on('framesent', ({ payload }) => onAsk?.(String(JSON.parse(String(payload)).command))),
    );
  // The browser logs this when the app leaves a network before it has answered.
  const expected = /WebSocket is closed before/;
  const page = await open({ permissions: ['notifications'], expected, prepare });
  // Waits until the backend has reported the spammer. Before that, the list has payments from blocked senders.
  await page.evaluate(({ address }) => window.inside.ResolverService.getAccountName(address), spammer);
  for (const account of known) await addAccount(page, account);
  await shown(page, 'tab-Events').tap();
  await shown(page, 'events-list').waitFor();
  return page;
}

/** Returns the ids of the events that the account must see, the newest first. */
function historyOf({ address }: KnownAccount, network = 'MAINNET'): string[] {
  return app.ledger.node
    .ledger(network)
    .closed.flatMap(({ transactions }) => transactions)
    .filter(({ accounts: touched }) => touched.has(address))
    .filter(({ tx, meta }) => tx.Account !== spammer.address && shownResults.includes(meta.TransactionResult))
    .map(({ hash }) => `event-${hash}`)
    .toReversed();
}
const shownResults: string[] = ['tesSUCCESS', 'tecHOOK_REJECTED'];

/** Sends a transaction, which is a payment unless `more` says otherwise. It is in a closed ledger when this returns. */
function pay({ seed = '' }: KnownAccount, { address }: KnownAccount, more: object): string {
  const ledger = app.ledger.node.ledger();
  const draft = { TransactionType: 'Payment', Destination: address, ...more };
  const { hash, result } = ledger.submit(signFor(ledger, seed, draft));
  expect(result).toBe('tesSUCCESS');
  app.ledger.node.closeLedger();
  return hash;
}

test('when hundreds of events are hidden, a button loads the older ones', async () => {
  const me = newcomer('Trader');
  app.ledger.node.fund(me.address);
  const { hash } = app.ledger.node.ledger().last.transactions[0] ?? {};
  app.ledger.node.closeLedger();
  const ledger = app.ledger.node.ledger();
  addFailures(ledger, me.address, 1200);
  // No ledger has more than a few hundred transactions.
  for (const [number, failure] of [...ledger.transactions.values()].slice(-1200).entries()) {
    if (number % 20 === 0) app.ledger.node.closeLedger();
    failure.ledger = ledger.last;
  }
  let pages = 0;
  const page = await openEvents([me], { onAsk: (command) => (pages += command === 'account_tx' ? 1 : 0) });
  const more = page.getByRole('button', { name: 'Show more' });
  await more.waitFor();
  expect(pages).toBe(6);
  await page.getByText('There may be older events').waitFor();
  expect(await page.getByText('No information to show').count()).toBe(0);
  await more.tap();
  await page.getByTestId(`event-${hash}`).waitFor();
  await more.waitFor({ state: 'detached' });
});

test('a payment appears by itself, has details, and can be repeated from there', async () => {
  const me = newcomer('Everyday');
  const page = await openEvents([me]);
  await page.getByTestId('events-list').getByText('No information to show').waitFor();
  app.ledger.node.fund(me.address, 100);
  await row(page, 'Payment received', '100 XRP').waitFor();

  const hash = pay(me, bob, { Amount: '12500000' });
  await row(page, 'Payment sent', '-12.5 XRP').waitFor();
  expect(await rows(page).first().getAttribute('data-testid')).toBe(`event-${hash}`);

  await rows(page).first().tap();
  const details = shown(page, 'transaction-details-view');
  await details.getByText('Sending this transaction consumed 0.00001 XRP.').waitFor();
  const ledgerIndex = app.ledger.node.ledger().transactions.get(hash)?.ledger.index;
  await details.getByText(`validated in ledger ${ledgerIndex} on`).waitFor();
  await press(page, 'New payment');
  await shown(page, 'amount-input').fill('1');
  await shown(page, 'next-button').tap();
  await shown(page, `recipient-${bob.address}`).waitFor();
});

/** Returns a function that scrolls further, and returns all rows that have been visible so far. */
function reader(page: Page): () => Promise<string[]> {
  const seen = new Set<string>();
  return async () => {
    const ids = await rows(page).evaluateAll((all) => all.map((each) => each.getAttribute('data-testid') ?? ''));
    for (const id of ids) seen.add(id);
    // Doesn't scroll past the last row that is drawn, because a busy machine draws late.
    await shown(page, 'events-list').evaluate((list) => {
      const last = [...list.querySelectorAll('[data-testid^="event-"]')].at(-1);
      const way = (last?.getBoundingClientRect().top ?? 0) - list.getBoundingClientRect().top;
      list.scrollBy(0, Math.max(0, Math.min(300, way)));
    });
    return [...seen];
  };
}

/** Returns the rows in the middle of the screen, with their positions. */
const inView = (page: Page) =>
  rows(page).evaluateAll((all) =>
    all
      .map((each) => [each.getAttribute('data-testid'), each.getBoundingClientRect().y] as const)
      .filter(([, y]) => y > 300 && y < 600),
  );

test("a long history can be read to its end while payments arrive, and the visible rows don't move", async () => {
  const page = await openEvents([alice]);
  app.ledger.node.failNext({ command: 'account_tx', delayMs: 300, times: 9 });
  const history = historyOf(alice);
  expect(history.length).toBeGreaterThan(40);
  const readOn = reader(page);
  while ((await readOn()).length < 30) await rows(page).first().waitFor();
  const arrived = `event-${pay(bob, alice, { Amount: '1000000' })}`;
  await expect.poll(async () => (await readOn()).filter((id) => id !== arrived)).toEqual(history);

  const list = shown(page, 'events-list');
  const scrollTo = (share: number) =>
    list.evaluate((element, part) => {
      element.scrollTop = part * element.scrollHeight;
    }, share);
  const height = () => list.evaluate(({ scrollHeight }) => scrollHeight);
  await scrollTo(0.5);
  await expect.poll(() => inView(page)).not.toHaveLength(0);
  const [before, heightBefore] = [await inView(page), await height()];
  pay(bob, alice, { Amount: '1000000' });
  await expect.poll(height).toBeGreaterThan(heightBefore);
  expect(await inView(page)).toEqual(before);

  await scrollTo(0);
  // Waits for the newest row, because `reader` keeps the order in which it has seen the rows.
  await shown(page, historyOf(alice)[0] ?? '').waitFor();
  await expect.poll(reader(page)).toEqual(historyOf(alice));
});

test("searches and filters don't ask again and again for an account that isn't on the ledger", async () => {
  const asked: string[] = [];
  const page = await openEvents([newcomer('Empty')], { onAsk: (command) => asked.push(command) });
  await page.getByTestId('events-list').getByText('No information to show').waitFor();
  await page.getByPlaceholder('Search').fill('rMBPiX');
  await page.getByPlaceholder('Search').fill('');
  await filter(page, 'Payment');
  await page.getByTestId('events-list').getByText('No information to show').waitFor();
  await press(page, 'Remove: Payment');
  expect(asked.filter((command) => command === 'account_tx').length).toBeLessThan(4);
});

async function filter(page: Page, ...choices: string[]): Promise<void> {
  await pressUntil(page.getByRole('button', { name: 'Filter', exact: true }), shown(page, 'events-filter-view'));
  for (const choice of choices)
    await shown(page, 'events-filter-view').getByRole('button', { name: choice, exact: true }).tap();
  await press(page, 'Apply');
  await shown(page, 'events-filter-view').waitFor({ state: 'detached' });
}

test('people who have scrolled down see the newest event that a filter finds', async () => {
  const page = await openEvents([alice]);
  const list = shown(page, 'events-list');
  const place = () => list.evaluate(({ scrollTop }) => scrollTop);
  await rows(page).nth(12).waitFor();
  await list.evaluate((element) => element.scrollBy(0, 100));
  expect(await place()).toBe(100);
  await filter(page, 'Payment');
  await rows(page).nth(12).waitFor();
  expect(await place()).toBe(0);
});

test('filters search the whole history, and can be removed one by one', async () => {
  const page = await openEvents([alice]);
  await filter(page, 'Incoming', 'Payment', 'USD', '> bigger than', '10');
  await row(page, 'Bob', '20 USD').waitFor();
  const chips = shown(page, 'events-filter-chips').getByRole('button');
  await expect.poll(() => chips.allInnerTexts()).toEqual(['Incoming', 'Payment', '> 10 USD']);
  for (const left of [2, 1, 0]) {
    const before = await rows(page).count();
    await chips.last().tap();
    await expect.poll(() => chips.count()).toBe(left);
    await expect.poll(() => rows(page).count()).toBeGreaterThan(before);
  }

  // Two filters can be removed at nearly the same time.
  await filter(page, 'Incoming', 'Payment');
  await chips.evaluateAll((buttons) => {
    for (const button of buttons as HTMLElement[]) button.click();
  });
  await expect.poll(() => chips.count()).toBe(0);

  // A search removes the filters, and filters remove the search.
  await filter(page, 'Escrow');
  await page.getByPlaceholder('Search').fill(bob.address.slice(-8));
  await row(page, 'Payment sent', '-12.5 XRP').waitFor();
  await expect.poll(() => chips.count()).toBe(0);
  await filter(page, 'Offer');
  await expect.poll(() => page.getByPlaceholder('Search').inputValue()).toBe('');
});

test('after a request, the search gets the focus back if people were typing there', async () => {
  const page = await openEvents([alice]);
  const closeRequest = async () => {
    await openLink(page, `xrpl:${bob.address}?amount=2`);
    const review = shown(page, 'review-transaction-modal');
    await review.getByRole('button', { name: 'Close' }).tap();
    await review.waitFor({ state: 'detached' });
  };
  const search = page.getByPlaceholder('Search').filter({ visible: true });
  await search.fill('Bo');
  await closeRequest();
  await search.and(page.locator(':focus')).waitFor();
  await shown(page, 'tab-Home').tap();
  await shown(page, 'tab-Events').tap();
  await closeRequest();
  await page.locator('main:focus').waitFor();
});

test('the events stay visible while a search loads more pages', async () => {
  const page = await openEvents([alice]);
  await rows(page).first().waitFor();
  const before = await rows(page).count();
  app.ledger.node.failNext({ command: 'account_tx', swallow: true });
  await page.getByPlaceholder('Search').fill('z');
  await shown(page, 'events-list').getByRole('progressbar').waitFor();
  // An earlier page may have arrived meanwhile, so there may be more rows.
  expect(await rows(page).count()).toBeGreaterThanOrEqual(before);
});

/** Switches to each account and network in turn, and waits a moment after each. */
const goTo = (page: Page, places: { address: string; network: string }[]) =>
  page.evaluate(async (all) => {
    const { AccountRepository, CoreRepository, NetworkRepository, NetworkService } = window.inside;
    for (const { address, network } of all) {
      const [account, chosen] = [AccountRepository.findOne({ address }), NetworkRepository.findOne({ key: network })];
      if (account) CoreRepository.setDefaultAccount(account);
      if (chosen) await NetworkService.switchNetwork(chosen);
      await new Promise((resolve) => setTimeout(resolve, 100));
    }
  }, places);

test('the list never mixes two histories, even if people change account and network while the ledger is slow', async () => {
  const page = await openEvents([alice, bob]);
  await rows(page).first().waitFor();
  const places = [bob, alice].flatMap((who) => ['XAHAU', 'MAINNET'].map((network) => ({ ...who, network })));
  const histories = places.map(({ network, ...who }) => historyOf(who, network));
  const seen = await page.evaluateHandle(() => {
    const lists = new Set<string>();
    const look = () => {
      const ids = [...document.querySelectorAll('[data-testid^="event-"]')].map((row) =>
        row.getAttribute('data-testid'),
      );
      lists.add(ids.join(' '));
    };
    new MutationObserver(look).observe(document, { subtree: true, childList: true });
    return lists;
  });
  app.ledger.node.failNext({ command: 'account_tx', delayMs: 400, times: 6 });
  await goTo(page, places);
  const last = histories.at(-1) ?? [];
  await expect.poll(() => rows(page).first().getAttribute('data-testid')).toBe(last[0]);
  expect(await page.getByText('Cannot fetch account transactions!').count()).toBe(0);
  const lists = await seen.evaluate((all) => [...all].map((ids) => ids.split(' ')));
  const isOfOne = (ids: string[]) => histories.some((history) => ids.every((id) => !id || history.includes(id)));
  expect(lists.filter((ids) => !isOfOne(ids))).toEqual([]);

  // Open details belong to the account and network before, so they are closed.
  await rows(page).first().tap();
  const menu = page.getByRole('button', { name: 'More options' });
  await menu.waitFor();
  await goTo(page, places.slice(0, 1));
  await menu.waitFor({ state: 'detached' });
});

test('requests and offers stay in the list until they are answered', async () => {
  const page = await openEvents([alice]);
  const request = app.backend.createRequest({ request_json: { TransactionType: 'AccountSet' }, submit: true });
  app.backend.push(request);
  await shown(page, `sign-request-${request.uuid}`).click();
  await signReview(page, app.ledger);
  await shown(page, `sign-request-${request.uuid}`).waitFor({ state: 'detached' });
  expect(request.origins).toContain('EVENT_LIST');

  await page.getByRole('tab', { name: 'Requests' }).tap();
  const offer = row(page, 'NFT offered to you');
  await offer.tap();
  await press(page, 'Accept offer');
  await signReview(page, app.ledger);
  await shown(page, 'events-list').waitFor();
  await offer.waitFor({ state: 'detached' });
});

test('open checks, offers, tickets and escrows can be ended from their details', async () => {
  pay(bob, alice, { TransactionType: 'CheckCreate', SendMax: '7000000' });
  const page = await openEvents([alice]);
  await page.getByRole('tab', { name: 'Planned' }).tap();
  const objects: [object: string[], action: string][] = [
    [['Check', 'Bob', '7 XRP'], 'Cash check'],
    [['Check', 'Bob', '25 XRP'], 'Cancel check'],
    [['Offer', '50 XRP/USD'], 'Cancel offer'],
    [['Sell NFT token', '25 XRP'], 'Cancel offer'],
    [['Ticket #'], 'Cancel ticket'],
    [['Escrow', '5 XRP'], 'Finish escrow'],
    [['Escrow', '3 XRP'], 'Cancel escrow'],
  ];
  for (const [texts, action] of objects) {
    const id =
      (await row(page, ...texts)
        .first()
        .getAttribute('data-testid')) ?? '';
    await page.getByTestId(id).click();
    await shown(page, 'event-actions').getByRole('button', { name: action }).click();
    await signReview(page, app.ledger);
    await shown(page, 'events-list').waitFor();
    await page.getByTestId(id).waitFor({ state: 'detached' });
  }
});

test('the details of an open object change with it', async () => {
  const ledger = app.ledger.node.ledger();
  const send = ({ seed = '' }: KnownAccount, draft: Draft) => {
    expect(ledger.submit(signFor(ledger, seed, draft)).result).toBe('tesSUCCESS');
    app.ledger.node.closeLedger();
  };
  const token = (value: string) => ({ currency: 'KLV', issuer: bob.address, value });
  const Expiration = ledger.last.closeTime + 3600;
  const check = { TransactionType: 'CheckCreate', Destination: alice.address } as const;
  send(bob, { ...check, SendMax: '9000000' });
  send(bob, { ...check, SendMax: '11000000', Expiration });
  const escrow = { TransactionType: 'EscrowCreate', Destination: alice.address, Amount: '13000000' } as const;
  const OfferSequence = ledger.nextSequence(bob.address);
  send(bob, { ...escrow, FinishAfter: Expiration - 1 });
  send(alice, { TransactionType: 'OfferCreate', TakerGets: '10000000', TakerPays: token('5') });
  const page = await openEvents([alice]);
  await page.getByRole('tab', { name: 'Planned' }).tap();
  const details = shown(page, 'transaction-details-view');
  const changes: [object: string[], before: string[], change: (id: string) => void, after: string[]][] = [
    [
      ['Check', '9 XRP'],
      ['Open'],
      (CheckID) => send(bob, { TransactionType: 'CheckCancel', CheckID }),
      ['Unavailable'],
    ],
    [
      ['Check', '11 XRP'],
      ['Open'],
      () => {
        ledger.last.closeTime = Expiration;
        app.ledger.node.closeLedger();
      },
      ['Expired'],
    ],
    [
      ['Escrow', '13 XRP'],
      ['Planned'],
      () => send(bob, { TransactionType: 'EscrowFinish', Owner: bob.address, OfferSequence }),
      ['Unavailable'],
    ],
    [
      ['Offer', '10 XRP/KLV'],
      ['Open', '-10 XRP', '5 KLV'],
      () => send(bob, { TransactionType: 'OfferCreate', TakerGets: token('1'), TakerPays: '2000000' }),
      ['Open', '-8 XRP', '4 KLV'],
    ],
  ];
  for (const [texts, before, change, after] of changes) {
    const object = row(page, ...texts);
    const id = (await object.getAttribute('data-testid')) ?? '';
    await object.tap();
    for (const text of before) await details.getByText(text, { exact: true }).waitFor();
    change(id.replace('event-', ''));
    for (const text of after) await details.getByText(text, { exact: true }).waitFor();
    await press(page, 'Back');
    await details.waitFor({ state: 'detached' });
  }
});

test('a token is bought at the price of its latest offer', async () => {
  const ledger = app.ledger.node.ledger('XAHAU');
  const submit = ({ seed = '' }: KnownAccount, draft: Draft) => {
    const { hash, result } = ledger.submit(signFor(ledger, seed, draft));
    expect(result).toBe('tesSUCCESS');
    app.ledger.node.closeLedger();
    return hash;
  };
  const offer = { Amount: '50000000', Destination: alice.address };
  const mint = submit(bob, { TransactionType: 'URITokenMint', URI: 'ABCD', ...offer });
  const URITokenID = uriTokenKey(bob.address, 'ABCD');
  const page = await openEvents([alice]);
  await goTo(page, [{ ...alice, network: 'XAHAU' }]);
  const event = page.getByTestId(`event-${mint}`);
  await event.tap();
  const accept = shown(page, 'event-actions').getByRole('button', { name: 'Accept offer' });
  await accept.waitFor();
  submit(bob, { TransactionType: 'URITokenCancelSellOffer', URITokenID });
  await accept.waitFor({ state: 'detached' });

  submit(bob, { TransactionType: 'URITokenCreateSellOffer', URITokenID, ...offer, Amount: '10000000' });
  await accept.tap();
  await shown(page, 'review-transaction-modal').getByText('10 XAH').first().waitFor();
  await signReview(page, app.ledger);
  expect(ledger.entries.get(URITokenID)).toMatchObject({ Owner: alice.address });
  const [bought] = [...ledger.transactions.values()].filter(({ tx }) => tx.TransactionType === 'URITokenBuy').slice(-1);
  expect(bought?.tx).toMatchObject({ URITokenID, Amount: '10000000' });
});

const sentences = ['From', 'Through', 'To', 'Description', 'Flags', 'Transaction cost', 'Transfer fee', 'Status'];

test('the details of each type of event are complete for everybody who is involved', async () => {
  const page = await open({ permissions: ['notifications'] });
  const examples = ['classic', 'extended'].flatMap((kind) =>
    readExamples(new URL(`../src/ledger/model/${kind}-types.jsonl`, import.meta.url)),
  );
  const faults: string[] = [];
  for (const example of examples) {
    for (const [part, address] of Object.entries(example.people)) {
      const lines = await page.evaluate(([event, viewer]) => (window as unknown as Shown).events.show(event, viewer), [
        example,
        address,
      ] as const);
      const found = faultsOf(lines, example);
      if (found.length > 0) faults.push(`${example.name}, ${part}: ${found.join(', ')}`);
    }
  }
  expect(faults).toEqual([]);
});

test('the details of an open object say when it ends, and whether its money has left the balance', async () => {
  const page = await open({ permissions: ['notifications'] });
  const sides = { Account: alice.address, Destination: bob.address, Amount: '5000000', SendMax: '5000000' };
  // Seconds since 2000.
  const [past, future] = [7, 4_000_000_000];
  const cases: [entry: object, status: string, date: RegExp, arrows: number][] = [
    [{ LedgerEntryType: 'Check', Expiration: past }, 'Expired', /^Saturday, January 1, 2000/, 0],
    [{ LedgerEntryType: 'Check', Expiration: future }, 'Open', /^Expires: \w+day, /, 0],
    [{ LedgerEntryType: 'NFTokenOffer', Owner: alice.address, Expiration: future }, 'Open', /^Expires: \w+day, /, 0],
    [{ LedgerEntryType: 'Escrow', FinishAfter: past, CancelAfter: future }, 'Planned', /^Saturday, January 1, 2000/, 0],
    [{ LedgerEntryType: 'Escrow', FinishAfter: 1, CancelAfter: past }, 'Expired', /^Saturday, January 1, 2000/, 0],
    [{ LedgerEntryType: 'PayChannel', Expiration: future }, 'Open', /^Expires: \w+day, /, 1],
  ];
  for (const [entry, status, date, arrows] of cases) {
    const example = { name: JSON.stringify(entry), people: {}, entry: { ...sides, ...entry } };
    const lines = await page.evaluate(([event, viewer]) => (window as unknown as Shown).events.show(event, viewer), [
      example,
      alice.address,
    ] as const);
    expect(lines.slice(2, 4)).toEqual([status, expect.stringMatching(date)]);
    const icons = shown(page, 'event-amounts').locator('[style*="mask-image"]');
    expect(await icons.count(), example.name).toBe(arrows);
  }
});

type Shown = { events: typeof events };

function faultsOf(lines: string[], { tx, entry }: Example): string[] {
  const text = lines.join(' ');
  const empty = lines.filter((line, index) => {
    const next = lines[index + 1];
    return sentences.includes(line) && (!next?.trim() || sentences.includes(next));
  });
  // People must not see raw values: drops, and seconds since 2000.
  const { Amount, SendMax, Fee, Expiration, FinishAfter, CancelAfter } = { ...tx, ...entry };
  const raw = [Amount, SendMax, Fee, Expiration, FinishAfter, CancelAfter]
    .filter((value) => typeof value !== 'object' && Number(value) > 1000)
    .filter((value) => new RegExp(`(?<![\\d.])${value}\\b`).test(text));
  const odd = text.match(/undefined|null|NaN|\[object|%\{|Invalid|\b(events|global)\.\w+|\b[0-9A-F]{40}\b/g) ?? [];
  return [...empty, ...raw.map(String), ...odd];
}

test('without an answer of the backend, people read their own names for both sides of a payment with tags', async () => {
  const page = await open({ permissions: ['notifications'] });
  await page.route('**/account-{info,advisory}/**', () => {});
  const contact = { id: '1', address: bob.address, name: 'Bobby', destinationTag: '' };
  await page.evaluate((record) => window.inside.ContactRepository.add(record), contact);
  pay(bob, alice, { Amount: '7310000', SourceTag: 77, DestinationTag: 3 });
  await addAccount(page, alice, { accessLevel: 'Readonly', encryptionLevel: 'None', label: 'Cold wallet' });
  await shown(page, 'tab-Events').tap();
  await row(page, 'Bobby', '7.31 XRP').tap();
  const parties = shown(page, 'event-parties');
  await parties.getByText('Bobby').waitFor();
  await parties.getByText('Cold wallet').waitFor();
});

test('a contact without a tag has his picture in each event, and can be saved with a tag, too', async () => {
  const page = await open({ permissions: ['notifications'] });
  const contact = { id: '1', address: exchange.address, name: 'Mum', destinationTag: '' };
  await page.evaluate((record) => window.inside.ContactRepository.add(record), contact);
  pay(exchange, alice, { Amount: '8430000', SourceTag: 7 });
  const hash = pay(alice, bob, { Amount: '8440000', DestinationTag: 7 });
  await addAccount(page, alice);
  await shown(page, 'tab-Events').tap();
  await row(page, 'Demo Exchange', '8.43 XRP').locator('img[src*="contact=true"]').waitFor({ state: 'attached' });

  const friend = { id: '2', address: bob.address, name: 'Bobby', destinationTag: '' };
  await page.evaluate((record) => window.inside.ContactRepository.add(record), friend);
  await shown(page, `event-${hash}`).tap();
  await shown(page, 'event-parties').getByText('Bobby').waitFor();
  await press(page, 'More info');
  await page.getByText('Add to contacts').waitFor();
});

test('a payment from an exchange names the exchange, and not the contact who is its customer', async () => {
  const page = await open({ permissions: ['notifications'] });
  const contact = { id: '1', address: exchange.address, name: 'Mum', destinationTag: '' };
  await page.evaluate((record) => window.inside.ContactRepository.add(record), contact);
  pay(exchange, alice, { Amount: '8420000' });
  await addAccount(page, alice);
  await shown(page, 'tab-Events').tap();
  await row(page, 'Demo Exchange', '8.42 XRP').tap();
  await shown(page, 'event-parties').getByText('Demo Exchange').waitFor();
  await press(page, 'More info');
  await shown(page, 'participant-menu-overlay').getByText('Demo Exchange').waitFor();
});

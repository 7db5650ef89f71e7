/**
 * Measures how smoothly a long history scrolls, compared with a bare list of as many rows, and how soon a search and a
 * filter show their result. The account has a thousand transactions of many types.
 */
import type { Page } from 'playwright-core';
import { AccountLib } from '#/ledger/account';
import { accounts } from '../sandbox/fixtures/accounts';
import type { LedgerServer } from '../sandbox/ledger';
import { signFor } from '../sandbox/ledger/signer';
import { startSandbox } from '../sandbox/sandbox';
import { becomeUser, passcode } from '../tests/support/new-user';
import { buildWith, launchBrowser, type Result } from './measure';

/**
 * `fill.ts` puts this function on the window of the page that it builds. Here it exists only as a
 * type, so it can be called only inside `page.evaluate` while that page is open.
 */
declare const fill: (address: string) => Promise<void>;

/**
 * The fastest of these runs counts, so a few disturbed runs don't change the result.
 */
const runs = 15;
const events = 1000;
/** The number of frames in which `scroll` moves a list. */
const frames = 60;
/**
 * The build writes to this folder and the sandbox serves it, so the app and the two extra pages
 * share one origin, and with it the browser's storage.
 */
const folder = '.cache/bench/events';
const pages = ['bench/events/fill.html', 'bench/events/rows.html'];

export async function measureEvents(): Promise<Result[]> {
  await buildWith(pages, folder);
  const { app, backend, ledger } = await startSandbox({ folder });
  const browser = await launchBrowser();
  try {
    const context = await browser.newContext({
      viewport: { width: 390, height: 844 },
      hasTouch: true,
      permissions: ['notifications'],
    });
    const page = await context.newPage();
    await page.goto(app.url);
    await becomeUser(page);
    await page.goto(`${app.url}/bench/events/fill.html`);
    // The function runs in the browser and can't see variables of this process, so the address is
    // passed as an argument.
    await page.evaluate((address) => fill(address), makeHistory(ledger));
    const bare = await browser.newPage({ viewport: { width: 390, height: 844 } });
    await bare.goto(`${app.url}/bench/events/rows.html`);

    // Loading the app again makes it start from the storage that `fill` has just changed.
    await page.goto(app.url);
    await page.getByTestId('lock-overlay').waitFor();
    await page.keyboard.type(passcode);
    await page.getByTestId('tab-Events').click();
    // The whole history must be there before the first measurement. Otherwise the times would
    // include requests to the ledger.
    await loadAll(page);

    const times: Record<'events' | 'bare' | 'search' | 'filter', number[]> = {
      events: [],
      bare: [],
      search: [],
      filter: [],
    };
    const search = page.getByPlaceholder('Search');
    for (let run = 0; run < runs; run++) {
      // A browser holds back animation frames in a hidden tab, and `scroll` waits for one after
      // each step. So each page comes to the front before its turn.
      await bare.bringToFront();
      times.bare.push(await bare.evaluate(scroll));
      await page.bringToFront();
      times.events.push(await page.evaluate(scroll));
      times.search.push(await timeOf(page, 'input', () => search.fill('USD')));
      // The full list must be back before the filter is timed, and line by line each run has to
      // start from the same state.
      await search.fill('');
      await page.getByRole('button', { name: 'Filter' }).click();
      await page.getByRole('button', { name: 'Escrow', exact: true }).click();
      const apply = page.getByRole('button', { name: 'Apply' });
      // Opening the filter and choosing a type happen before the clock starts. Only the click on
      // Apply is timed.
      times.filter.push(await timeOf(page, 'click', () => apply.click()));
      // Removes the filter again, because the next run scrolls the unfiltered list.
      await page.getByTestId('events-filter-chips').getByRole('button').click();
    }
    const best = (kind: keyof typeof times) => Math.min(...times[kind]);
    // The time of one frame on this machine. If the bare list takes 1,000 ms for 60 frames, a
    // frame is 16.7 ms, and a search that takes 20 ms has the ratio 1.2.
    const frame = best('bare') / frames;
    return [
      {
        name: 'Time to scroll through 1,000 events, against a bare list',
        ratio: best('events') / best('bare'),
        aim: 1.1,
      },
      { name: 'Time to find some of them by a text, in frames', ratio: best('search') / frame, aim: 1.2 },
      { name: 'Time to filter them, in frames', ratio: best('filter') / frame, aim: 1.5 },
    ];
  } finally {
    await Promise.all([browser, app, backend, ledger].map((part) => part.close()));
  }
}

/** Creates an account with a thousand transactions, and returns its address. */
function makeHistory({ node }: LedgerServer): string {
  const { address = '', secret } = AccountLib.generate.familySeed();
  node.fund(address, 100_000);
  const ledger = node.ledger();
  const { bob, bank } = accounts;
  const dollars = (value: number) => ({ currency: 'USD', issuer: bank.address, value: String(value) });
  // An escrow must finish after the last closed ledger, so this time is far ahead of it.
  const later = ledger.last.closeTime + 1_000_000;
  // The number varies amounts, limits and domains. The types take turns, so 1,000 events contain
  // 125 of each, and the filter for escrows has to pick its matches from the whole history.
  const drafts: ((number: number) => object & { TransactionType: string })[] = [
    (number) => ({ TransactionType: 'Payment', Destination: bob.address, Amount: String(1_000_000 + number) }),
    (number) => ({ TransactionType: 'TrustSet', LimitAmount: dollars(1000 + number) }),
    (number) => ({ TransactionType: 'OfferCreate', TakerGets: '1000000', TakerPays: dollars(50 + number) }),
    (number) => ({ TransactionType: 'AccountSet', Domain: number.toString(16).padStart(8, '0') }),
    () => ({ TransactionType: 'EscrowCreate', Destination: bob.address, Amount: '2000000', FinishAfter: later }),
    () => ({ TransactionType: 'CheckCreate', Destination: bob.address, SendMax: '3000000' }),
    () => ({ TransactionType: 'SetRegularKey', RegularKey: bob.address }),
    () => ({ TransactionType: 'TicketCreate', TicketCount: 1 }),
  ];
  for (let number = 0; number < events; number++) {
    const draft = drafts[number % drafts.length]?.(number);
    const { result } = ledger.submit(signFor(ledger, secret.familySeed ?? '', draft as never));
    // One refused transaction would make the history shorter than the bare list, so the benchmark
    // stops here.
    if (result !== 'tesSUCCESS') throw new Error(`${draft?.TransactionType}: ${result}`);
    // Number 0 closes a ledger alone, then every twenty transactions share one. The last 19, from
    // 981 to 999, are left for the close after the loop.
    if (number % 20 === 0) node.closeLedger();
  }
  node.closeLedger();
  return address;
}

/** Searches for a text that no event has, so that the app loads the whole history. */
async function loadAll(page: Page): Promise<void> {
  await page.getByPlaceholder('Search').fill('no such event');
  const end = page.getByTestId('events-list').getByText('No information to show');
  // After some pages, the app asks whether to go on.
  const more = page.getByRole('button', { name: 'Show more' });
  for (;;) {
    // Either the end of the list or the question appears first. Loading may take long, hence the
    // limit of ten minutes.
    await end.or(more).waitFor({ timeout: 600_000 });
    if (await end.isVisible()) break;
    await more.click();
    // Without this wait, the next round could find the same button still visible and click it
    // twice.
    await more.waitFor({ state: 'hidden' });
  }
  await page.getByPlaceholder('Search').fill('');
}

/** Returns the milliseconds from an event to the frame that shows the changed list. */
async function timeOf(page: Page, event: 'input' | 'click', act: () => Promise<void>): Promise<number> {
  await page.evaluate((name) => {
    const list = '[data-testid="events-list"]';
    const isInList = ({ target, addedNodes }: MutationRecord) =>
      [target, ...addedNodes].some((node) => node instanceof Element && node.closest(list));
    // Clears the time of the run before, which `waitForFunction` would otherwise return at once.
    Object.assign(window, { answered: undefined });
    const wait = ({ timeStamp }: Event) => {
      const observer = new MutationObserver((changes) => {
        // Changes elsewhere on the page don't count as an answer. The observer keeps waiting until
        // one touches the list.
        if (!changes.some(isInList)) return;
        observer.disconnect();
        requestAnimationFrame(() => Object.assign(window, { answered: performance.now() - timeStamp }));
      });
      observer.observe(document, { subtree: true, childList: true });
    };
    // In the capture phase on the window, this listener runs before handlers further down the
    // page, so the observer is ready before they change the list.
    addEventListener(name, wait, { capture: true, once: true });
  }, event);
  await act();
  const time = await page.waitForFunction(() => (window as { answered?: number }).answered);
  return (await time.jsonValue()) ?? 0;
}

/**
 * Runs in the page. Scrolls three rows further in each frame, and returns the milliseconds that all frames took.
 * Dropped frames make this longer.
 */
async function scroll(): Promise<number> {
  const isList = ({ scrollHeight, clientHeight }: Element) => scrollHeight > 20_000 && clientHeight < 1000;
  const list = [...document.querySelectorAll('*')].find(isList);
  if (!list) throw new Error('Nothing scrolls.');
  const frame = () => new Promise(requestAnimationFrame);
  // Each run starts at the top, and the frame after the jump passes before the clock starts.
  list.scrollTop = 0;
  await frame();
  const start = performance.now();
  // This function is sent to the page as text and can't read `frames`, so the two numbers must be
  // changed together.
  for (let count = 0; count < 60; count++) {
    // Sixty steps of 190 pixels make 11,400, which is less than the shortest list accepted above
    // can scroll, so no step is lost at the end.
    list.scrollTop += 190;
    await frame();
  }
  return performance.now() - start;
}

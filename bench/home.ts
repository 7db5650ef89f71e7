/**
 * Measures how long people wait for their tokens after they have entered the passcode, and how smoothly the list
 * scrolls. The wallet has 20 accounts, one of them with 500 tokens. It is compared with a bare list of the same rows.
 */
import type { Page } from 'playwright-core';
import { startSandbox } from '../sandbox/sandbox';
import { buildWith, launchBrowser, type Result } from './measure';

declare const fill: (passcode: string) => Promise<void>;

const runs = 9;
const passcode = '739184';
const folder = '.cache/bench/home';
const pages = ['bench/home/fill.html', 'bench/home/rows.html'];

export async function measureHome(): Promise<Result[]> {
  await buildWith(pages, folder);
  const { app, backend, ledger } = await startSandbox({ folder });
  // The node refuses, so that the stored details of the accounts stay unchanged.
  ledger.node.failNext({ command: 'account_info', error: { error: 'tooBusy' }, times: Number.POSITIVE_INFINITY });
  // The backend doesn't know this user, so it must not answer.
  backend.failNext({ call: 'POST /ping', drop: true, times: Number.POSITIVE_INFINITY });
  const browser = await launchBrowser();
  try {
    const page = await browser.newPage({ viewport: { width: 390, height: 844 } });
    await page.goto(`${app.url}/bench/home/fill.html`);
    await page.evaluate((code) => fill(code), passcode);

    const home: Times = { wait: [], scroll: [] };
    const bare: Times = { wait: [], scroll: [] };
    for (let run = 0; run < runs; run++) {
      await page.goto(app.url);
      await page.getByTestId('lock-overlay').waitFor();
      await measure(page, home);
      await page.goto(`${app.url}/bench/home/rows.html`);
      await measure(page, bare);
    }
    const ratio = (kind: keyof Times) => Math.min(...home[kind]) / Math.min(...bare[kind]);
    return [
      { name: 'Time from the passcode to 500 tokens, against a bare list of them', ratio: ratio('wait'), aim: 1.2 },
      { name: 'Time to scroll through them, against the bare list', ratio: ratio('scroll'), aim: 1.1 },
    ];
  } finally {
    await Promise.all([browser, app, backend, ledger].map((part) => part.close()));
  }
}

/** The milliseconds of each run. */
type Times = Record<'wait' | 'scroll', number[]>;

async function measure(page: Page, times: Times): Promise<void> {
  await page.evaluate(noteTokens);
  await page.keyboard.type(passcode);
  const wait = await page.waitForFunction(() => (window as { wait?: number }).wait);
  times.wait.push((await wait.jsonValue()) ?? 0);
  times.scroll.push(await page.evaluate(scrollTokens));
}

/**
 * Runs in the page. Stores the milliseconds from the last key to the frame that shows the tokens, without the lock
 * screen.
 */
function noteTokens(): void {
  let pressed = 0;
  const note = ({ timeStamp }: Event) => {
    pressed = timeStamp;
  };
  addEventListener('keydown', note, true);
  const look = () => {
    const isThere = document.body.textContent.includes('Token 4') && !document.querySelector('[data-testid^="lock"]');
    if (isThere) Object.assign(window, { wait: performance.now() - pressed });
    else requestAnimationFrame(look);
  };
  look();
}

/**
 * Runs in the page. Scrolls three rows further in each frame, and returns the milliseconds that all frames took.
 * Dropped frames make this longer.
 */
async function scrollTokens(): Promise<number> {
  const isList = ({ scrollHeight, clientHeight }: Element) => scrollHeight > 20_000 && clientHeight < 1000;
  const list = [...document.querySelectorAll('*')].find(isList);
  if (!list) throw new Error('Nothing scrolls.');
  const frame = () => new Promise(requestAnimationFrame);
  await frame();
  const start = performance.now();
  for (let count = 0; count < 60; count++) {
    list.scrollTop += 183;
    await frame();
  }
  return performance.now() - start;
}

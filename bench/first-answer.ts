/**
 * Measures how long a user who opens the app waits for the first answer of the ledger, compared with a page that only
 * sends the same command.
 */
import type { BrowserContext } from 'playwright-core';
import { startSandbox } from '../sandbox/sandbox';
import { serve } from '../sandbox/server';
import { launchBrowser, type Result, timeOfVisit } from './measure';

const runs = 9;

/** The command that the app sends as soon as it is connected to a node. */
const command = 'server_definitions';

export async function measureFirstAnswer(): Promise<Result[]> {
  const sandbox = await startSandbox();
  const [node] = sandbox.ledger.settings.nodes.MAINNET;
  const script = `const socket = new WebSocket('${node}'); socket.onopen = () => socket.send('{"id":1,"command":"${command}"}')`;
  const bare = await serve(0, async (_, response) => {
    response.setHeader('Content-Type', 'text/html').end(`<!doctype html><script>${script}</script>`);
  });
  const browser = await launchBrowser();
  try {
    const context = await browser.newContext({ viewport: { width: 390, height: 844 }, hasTouch: true });
    await context.addInitScript(noteAnswer, command);
    await becomeUser(context, sandbox.app.url);
    const times: [app: number[], bare: number[]] = [[], []];
    for (let run = 0; run < runs; run++) {
      times[0].push(await firstAnswer(context, sandbox.app.url));
      times[1].push(await firstAnswer(context, bare.url));
    }
    const [app, yardstick] = times.map((values) => values.toSorted((a, b) => a - b)[Math.floor(runs / 2)] ?? 0);
    const name = 'Time to the first answer of the ledger, against that of a bare socket';
    return [{ name, ratio: (app ?? 0) / (yardstick ?? 1) }];
  } finally {
    await browser.close();
    await Promise.all([bare, sandbox.app, sandbox.backend, sandbox.ledger].map((server) => server.close()));
  }
}

/** Runs in the page. Logs the milliseconds until the answer to the command arrives. */
function noteAnswer(wanted: string): void {
  const asked = new Set<unknown>();
  globalThis.WebSocket = class extends WebSocket {
    constructor(url: string | URL) {
      super(url);
      this.addEventListener('message', ({ data }) => {
        if (asked.has(JSON.parse(data).id)) console.info('after', performance.now());
      });
    }
    override send(data: string) {
      const { id, command } = JSON.parse(data);
      if (command === wanted) asked.add(id);
      super.send(data);
    }
  };
}

async function firstAnswer(context: BrowserContext, url: string): Promise<number> {
  const page = await context.newPage();
  const milliseconds = await timeOfVisit(page, url);
  await page.close();
  return milliseconds;
}

/** Completes the first run of the app. */
async function becomeUser(context: BrowserContext, url: string): Promise<void> {
  const page = await context.newPage();
  await page.goto(url);
  await page.getByTestId('start-button').tap();
  await page.getByTestId('go-button').tap();
  for (const [prompt, next] of [
    ['Please set your passcode', 'Next'],
    ['Please repeat your new passcode', 'Save'],
  ] as const) {
    await page.getByText(prompt).waitFor();
    await page.keyboard.type('739184');
    await page.getByRole('button', { name: next }).tap();
  }
  await page.getByTestId('yes-button').tap();
  await page.getByText('Continue Setup').tap();
  await page.getByRole('button', { name: 'Confirm' }).tap();
  await page.getByTestId('tab-Home').waitFor();
  await page.close();
}

/**
 * Leaves each request of the app without an answer, once and for good, on the roads that people take most. Measures how
 * long they wait until they can go on, or until they read why they can't. The clock of the page is simulated, so that a
 * busy machine makes no difference.
 */
import type { Browser, Locator, Page } from 'playwright-core';
import { accounts } from '../sandbox/fixtures/accounts';
import { type Sandbox, startSandbox } from '../sandbox/sandbox';
import { addAccount } from '../tests/support/accounts';
import { lookFirst } from '../tests/support/look-first';
import { becomeUser, passcode } from '../tests/support/new-user';
import { emptyPage, keepStorage, restoreStorage } from '../tests/support/storage';
import { drag } from '../tests/support/touch';
import { buildWith, launchBrowser, type Result } from './measure';

const folder = '.cache/bench/silence';
const { alice, bank, shop } = accounts;

/** By how many seconds the simulated clock moves at a time, and how many milliseconds the servers have to answer. */
const [step, pause] = [0.5, 60];
/** Longer than anybody should wait, in seconds. */
const patience = 60;

/**
 * In seconds. Whether a payment has succeeded, only the ledger can tell, and it needs longer. In "Send", the recipient is
 * looked up before the fee.
 */
const aimFor = (road: string, call: string): number =>
  call === 'tx' ? 32 : road === 'Send' && call === 'fee' ? 25 : 21.5;

/** What people do, and what they wait for afterwards. */
type Step = [act: (page: Page, sandbox: Sandbox) => Promise<unknown>, goal: (page: Page) => Locator];

const shown = (page: Page, id: string) => page.getByTestId(id).filter({ visible: true });
const tap = (id: string) => (page: Page) => shown(page, id).tap();
const button = (name: string) => (page: Page) => page.getByRole('button', { name, exact: true });
const enabled = (page: Page, id: string) => shown(page, id).and(page.locator(':not([aria-disabled=true])'));
const press = (name: string) => (page: Page) => button(name)(page).tap();
const see = (id: string) => (page: Page) => shown(page, id);
const fill = (id: string, text: string) => async (page: Page) => {
  await shown(page, id).fill(text);
  await press('Next')(page);
};

const choosePasscode = (label: string) => async (page: Page) => {
  await page.keyboard.type(passcode);
  await press(label)(page);
};
const unlock: Step = [
  async (page) => {
    await page.getByTestId('lock-overlay').waitFor();
    await page.keyboard.type(passcode);
  },
  see('account-native-balance'),
];

const slide = (id: string) => async (page: Page) => {
  const box = await shown(page, id).boundingBox();
  if (!box) return;
  const start = { x: box.x + box.width / 2, y: box.y + box.height / 2 };
  await drag(page, start, { x: 370, y: start.y });
};
const sign = (id = 'accept-button'): Step[] => [
  [slide(id), see('passcode-method')],
  [(page) => page.keyboard.type(passcode), see('outcome-succeeded')],
];

async function receiveRequest(_: Page, { backend }: Sandbox): Promise<void> {
  const request_json = { TransactionType: 'Payment', Destination: shop.address, Amount: '1250000' };
  backend.push(backend.createRequest({ request_json }), true);
}
const firstEvent = (page: Page) => page.locator('[data-testid^="event-"]').filter({ visible: true }).first();

const firstRun = 'The first run';
const roads: Record<string, Step[]> = {
  [firstRun]: [
    [tap('start-button'), see('go-button')],
    [tap('go-button'), (page) => page.getByText('Please set your passcode')],
    [choosePasscode('Next'), (page) => page.getByText('Please repeat your new passcode')],
    [choosePasscode('Save'), (page) => page.getByRole('button', { name: 'Confirm', disabled: false })],
    [press('Confirm'), see('tab-Home')],
  ],
  'Home and events': [
    unlock,
    [async () => {}, see(`${bank.address}.USD`)],
    [tap('tab-Events'), firstEvent],
    [(page) => firstEvent(page).tap(), see('transaction-details-view')],
  ],
  Send: [
    unlock,
    [tap('send-button'), see('amount-input')],
    [fill('amount-input', '5'), see('destination-input')],
    [fill('destination-input', shop.address), see('fee-picker')],
    ...sign('slide-to-send'),
  ],
  'A request': [unlock, [receiveRequest, see('fee-picker')], ...sign()],
  'An exchange': [
    unlock,
    [tap(`${bank.address}.USD`), button('Exchange')],
    [press('Exchange'), see('amount-input')],
    [(page) => shown(page, 'amount-input').fill('10'), (page) => enabled(page, 'exchange-button')],
    [tap('exchange-button'), button("Yes, I'm sure")],
    [press("Yes, I'm sure"), button('I accept, exchange')],
    [press('I accept, exchange'), see('fee-picker')],
    ...sign(),
  ],
  'A new token': [
    unlock,
    [tap('add-token-button'), see(`currency-${bank.address}.GBP`)],
    [tap(`currency-${bank.address}.GBP`), (page) => enabled(page, 'add-and-sign-button')],
    [tap('add-and-sign-button'), see('fee-picker')],
  ],
  'A Kiplet': [
    unlock,
    [tap('tab-Kiplets'), (page) => page.getByText('Workbench').filter({ visible: true }).first()],
    [(page) => page.getByText('Workbench').filter({ visible: true }).first().tap(), see('kiplet-page')],
    [async () => {}, (page) => page.locator('body:not(:has([data-testid="kiplet-loading-view"]))')],
  ],
  'Another network': [
    unlock,
    [tap('network-switch-button'), (page) => shown(page, 'native-currency').getByText('XAH', { exact: true })],
    [async () => {}, (page) => shown(page, 'account-native-balance').filter({ hasText: /\d/ })],
  ],
};

export async function measureSilence(): Promise<Result[]> {
  await buildWith(['bench/silence/wallet.html'], folder);
  const browser = await launchBrowser();
  try {
    const results = await Promise.all(Object.keys(roads).map((road) => measureRoad(browser, road)));
    return results.flat();
  } finally {
    await browser.close();
  }
}

const newContext = (browser: Browser) =>
  browser.newContext({
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    reducedMotion: 'reduce',
    permissions: ['notifications'],
  });

async function measureRoad(browser: Browser, road: string): Promise<Result[]> {
  const sandbox = await startSandbox({ folder });
  const { app, backend, ledger } = sandbox;
  const steps = roads[road] ?? [];
  const open = road === firstRun ? () => openForNewcomer(browser) : await openForUser(browser, sandbox);
  const walkWithout = async (call?: string, times = 1) => {
    const page = await open();
    backend.failures.forget();
    ledger.node.failures.forget();
    // The node counts the requests of each visitor, and time passes quickly here.
    ledger.node.visitors.clear();
    if (call) leaveUnanswered(sandbox, call, times);
    return walk(page, sandbox, steps).finally(() => page.close());
  };
  const results: Result[] = [];
  for (const call of await listCalls(sandbox, walkWithout)) {
    const [once, forGood] = [await walkWithout(call), await walkWithout(call, Number.POSITIVE_INFINITY)];
    const name = `${road}, longest wait without ${call}: ${describe(once)} if once, ${describe(forGood)} if for good`;
    results.push({ name, ratio: Math.max(once.seconds, forGood.seconds), aim: aimFor(road, call) });
  }
  await Promise.all([app, backend, ledger].map((server) => server.close()));
  return results;
}

async function openForNewcomer(browser: Browser): Promise<Page> {
  const context = await newContext(browser);
  await context.clock.install();
  const page = await context.newPage();
  page.on('close', () => void context.close());
  return page;
}

/** Completes the first run, and adds an account. Returns a function that opens a page with the storage as it was then. */
async function openForUser(browser: Browser, { app, backend }: Sandbox): Promise<() => Promise<Page>> {
  const context = await newContext(browser);
  const user = await context.newPage();
  lookFirst(user);
  await user.goto(app.url);
  await becomeUser(user);
  await user.goto(`${app.url}/bench/silence/wallet.html`);
  await user.waitForFunction(() => document.title === 'Ready');
  await addAccount(user, alice);
  await user.evaluate(() => {
    const { CoreRepository, disk } = window.inside;
    // The app then asks for the passcode when it starts, as it does after a while.
    CoreRepository.saveSettings({ minutesAutoLock: 0 });
    return disk.settled();
  });
  await user.goto(emptyPage(app.url));
  await keepStorage(user);
  await user.close();
  await context.clock.install();
  return async () => {
    // The backend has the device's first tokens again, too.
    const first = { refreshToken: undefined, formerRefreshToken: undefined, bearerHash: undefined };
    for (const device of backend.state.devices.all()) Object.assign(device, first, { usedCounters: new Set() });
    const page = await context.newPage();
    await page.goto(emptyPage(app.url));
    await restoreStorage(page);
    await page.clock.setSystemTime(Date.now());
    return page;
  };
}

/** Returns the names of all requests that the app sends meanwhile. */
async function listCalls({ backend, ledger: { node } }: Sandbox, use: () => Promise<unknown>): Promise<string[]> {
  const commands: string[] = [];
  const { handle } = node;
  node.handle = (session, request) => {
    commands.push(String(request.command));
    return handle.call(node, session, request);
  };
  const before = backend.log.length;
  await use();
  node.handle = handle;
  return [...new Set([...backend.log.slice(before).map(({ call }) => call), ...commands])];
}

function leaveUnanswered({ backend, ledger }: Sandbox, call: string, times: number): void {
  const until = () => new Promise(() => {});
  if (call.includes(' ')) backend.failNext({ call, until, times });
  else ledger.node.failNext({ command: call, until, times });
}

interface Wait {
  /** The longest wait for one step. */
  seconds: number;
  /** What people read if they can't go on. */
  message?: string;
}

const describe = ({ seconds, message }: Wait) => `${seconds} s${message ? ` ("${message}")` : ''}`;

const messages = /unable to|cannot|could ?n.t|could not|no answer|offline|failed|try again/i;

async function walk(page: Page, sandbox: Sandbox, steps: Step[]): Promise<Wait> {
  await page.goto(sandbox.app.url);
  let longest = 0;
  for (const [act, goal] of steps) {
    const acting = act(page, sandbox).catch(() => undefined);
    let [seconds, message] = [0, ''];
    while (!message && !(await goal(page).isVisible())) {
      if (seconds >= patience) message = 'nothing';
      await page.clock.runFor(step * 1000);
      seconds += step;
      await new Promise((resolve) => setTimeout(resolve, pause));
      // A ledger takes four seconds.
      if (seconds % 4 === 0) sandbox.ledger.node.closeLedger();
      const notice = page.getByText(messages).filter({ visible: true }).first();
      if (await notice.isVisible()) message = await notice.innerText();
    }
    longest = Math.max(longest, seconds);
    if (message) return { seconds: longest, message };
    await acting;
  }
  return { seconds: longest };
}

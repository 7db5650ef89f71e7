/**
 * The settings. Each change must work at once, and still after a restart.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { AppConfig } from '#/base/constants';
import { accounts, type KnownAccount } from '../sandbox/fixtures/accounts';
import { signFor } from '../sandbox/ledger/signer';
import { addAccount } from './support/accounts';
import { openBrowser } from './support/browser';
import { holdAnswer } from './support/hold-answer';
import { serveInside } from './support/inside';
import { passcode } from './support/new-user';
import { pressInRow } from './support/press-in-row';
import { pressUntil } from './support/press-until';
import { setForTest } from './support/set-for-test';
import { groundOf } from './support/theme-ground';
import { awaitToast } from './support/toast';
import { wallets } from './support/wallet';

/**
 * Drives the wallet in a browser and checks what people see on the screen, against a ledger and a
 * backend that the tests steer directly through `app`. A test opens its own page with
 * `openWallet`, which also adds Alice's account, and then moves around with `openTab` and
 * `openSettings`. Payments, failures and held answers are arranged on the server side first, and
 * the screen is then awaited. The first test runs from a table in which an entry knows how to
 * change a setting and how to see its effect, so one loop can check both before and after a
 * restart.
 */
const app = serveInside();
const open = wallets(app, openBrowser());
const { alice, bob, spammer } = accounts;

/**
 * Screens that are covered or left can stay in the document with the same ids. Playwright refuses
 * to act on a locator that matches several elements, so the helpers here keep only what is
 * visible.
 */
const shown = (page: Page, id: string) => page.getByTestId(id).filter({ visible: true });
const press = (page: Page, name: string) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true }).tap();
/**
 * Unlike `press`, this matches a string as a part of the name, ignoring case. A row is therefore
 * found by its title even when its accessible name also holds a value or a description.
 */
const row = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).filter({ visible: true });
const text = (page: Page, words: string) => page.getByText(words, { exact: true }).filter({ visible: true });

interface Options {
  /**
   * A pattern given here replaces the default instead of adding to it. A test that can also meet
   * the closed WebSocket has to repeat that part, as the language test does.
   */
  expected?: RegExp;
  /**
   * Gets the page to set it up differently from the defaults. The session log test uses it to take
   * back the notification permission that `openWallet` grants.
   */
  prepare?: (page: Page) => Promise<unknown>;
}

/** Opens the wallet on a device with German number format. */
async function openWallet({ expected = /WebSocket is closed before/, prepare }: Options = {}): Promise<Page> {
  // The language is English but the region is Germany, so texts can be found in English while 2.5
  // is written as 2,5. The theme and language test relies on this difference.
  const page = await open({ permissions: ['notifications'], locale: 'en-DE', expected, prepare });
  await addAccount(page, alice);
  return page;
}

/**
 * Taps once without looking at the present state, so the caller must ask for the opposite of it.
 * If the switch already has the wanted state, the tap moves it away and the poll fails. Switches
 * that ask for a confirmation first can't use this.
 */
async function turn(page: Page, name: string, isOn: boolean): Promise<void> {
  const control = page.getByRole('switch', { name });
  await control.tap();
  await expect.poll(() => control.isChecked()).toBe(isOn);
}

/** Closes all screens above the tabs, and opens a tab. */
async function openTab(page: Page, name: 'Home' | 'Events' | 'Settings'): Promise<void> {
  // Screens above the tabs would cover the tab bar, so they have to go before the tap.
  await page.evaluate(() => window.inside.Navigator.popToRoot());
  await shown(page, `tab-${name}`).tap();
}

type Area = 'General' | 'Security' | 'Advanced';

/**
 * Walks from the Settings tab to an area and then taps the rows of `path` in order. The test id
 * comes from the area's name: 'General' waits for `general-settings-view`. Nothing waits for the
 * screen behind the last row, so the caller has to await something on it.
 */
async function openSettings(page: Page, area: Area, ...path: string[]): Promise<void> {
  await openTab(page, 'Settings');
  await pressUntil(row(page, area), shown(page, `${area.toLowerCase()}-settings-view`));
  for (const name of path) await row(page, name).tap();
}

const balance = (page: Page) => shown(page, 'account-native-balance');
/**
 * Returns an unfinished poll, which needs a matcher such as `toBe` and an `await`. The colour is
 * read again until it fits, since a new theme may take a moment to reach the screen.
 */
const ground = (page: Page, id: string) =>
  expect.poll(() => shown(page, id).evaluate((view) => getComputedStyle(view).backgroundColor));

/** Sends a payment, and returns its hash. The payment is in a closed ledger by then. */
function pay({ seed = '' }: KnownAccount, Destination: string, Amount: string, more = {}): string {
  // `Amount` counts drops, a millionth of the native coin, so '2500000' is 2.5. The result of the
  // submission is only preliminary, and closing the ledger makes the payment final. The returned
  // hash is what the tests use to find the payment as `event-<hash>`.
  const ledger = app.ledger.node.ledger();
  const payment = { TransactionType: 'Payment', Destination, Amount, ...more };
  const { hash, result } = ledger.submit(signFor(ledger, seed, payment));
  expect(result).toBe('tesSUCCESS');
  app.ledger.node.closeLedger();
  return hash;
}

/**
 * Pretends that the app was in the background. The clock jumps before both events, so the app
 * already sees the later time when it is hidden. The new time is counted from the page's own
 * clock, not from that of the test, so repeated calls add up. Setting the time this way doesn't
 * fire any timers.
 */
async function comeBackAfter(page: Page, seconds: number): Promise<void> {
  await page.clock.setSystemTime((await page.evaluate(() => Date.now())) + seconds * 1000);
  await page.evaluate(() => {
    for (const value of ['hidden', 'visible']) {
      // The property must stay configurable, because the second round of the loop and later calls
      // define it again.
      Object.defineProperty(document, 'visibilityState', { value, configurable: true });
      document.dispatchEvent(new Event('visibilitychange', { bubbles: true }));
    }
  });
}

/** Starts the app again after everything is stored. People aren't faster than the disk. */
async function restart(page: Page): Promise<void> {
  await page.evaluate(() => window.inside.disk.settled());
  await page.reload();
  // Depending on the auto lock, the app comes up with its tabs or with the lock. Both count as
  // started, and the caller has to unlock the app if needed.
  await shown(page, 'tab-Home').or(shown(page, 'lock-overlay')).waitFor();
}

/**
 * `path` is spread into `openSettings`, so `change` starts on the screen where the setting is.
 * `see` runs twice, right after the change and again after the restart. It must therefore bring
 * its own preconditions, and leave nothing open that would block the next check.
 */
interface Setting {
  path: [Area, ...string[]];
  change: (page: Page) => Promise<unknown>;
  /** Checks what the change does, from any place in the app. */
  see: (page: Page) => Promise<unknown>;
}

/** The settings in a group don't affect each other. */
const groups: Record<string, Setting>[] = [
  {
    'the currency': {
      path: ['General', 'Currency'],
      // A popular currency is in the list twice.
      change: (page) => shown(page, 'currency-EUR').first().tap(),
      async see(page) {
        // The balance starts as an amount of the native coin, and the tap switches it to the
        // chosen currency. Only then can the sign of the euro appear.
        await openTab(page, 'Home');
        await balance(page).tap();
        await balance(page).getByText('€').waitFor();
      },
    },
    'the reserve': {
      path: ['General'],
      change: (page) => turn(page, 'Show reserve value on home screen', false),
      async see(page) {
        await openTab(page, 'Home');
        // The label is also absent while the screen is still loading. Waiting for the balance
        // first keeps the next line from passing too early.
        await balance(page).waitFor();
        await text(page, 'Reserved').waitFor({ state: 'detached' });
      },
    },
    'the pulse of the keys': {
      path: ['General'],
      change: (page) => turn(page, 'Haptic feedback', false),
      async see(page) {
        await openSettings(page, 'Security', 'Change passcode');
        await page.getByText('Enter your old passcode').waitFor();
        // A vibration can't be observed from outside, so the replacement leaves a trace in the
        // title. A restart reloads the page and drops the replacement, which is why it is
        // installed on each run.
        await page.evaluate(() => {
          navigator.vibrate = () => {
            document.title = 'Brrr';
            return true;
          };
        });
        await page.keyboard.type('1');
        // The meter shows that the app has handled the key. Without this wait, the title could be
        // read before a vibration had its chance. A single digit also doesn't complete a passcode,
        // so no attempt is made.
        await expect.poll(() => page.getByRole('meter').getAttribute('aria-valuenow')).toBe('1');
        expect(await page.title()).not.toBe('Brrr');
      },
    },
    'payments from spammers': {
      path: ['General'],
      change: (page) => turn(page, 'Hide spam/scam events', false),
      async see(page) {
        // Pays anew on each run, so an event that was already listed before the restart can't
        // satisfy the check.
        const hash = pay(spammer, alice.address, '1');
        await openTab(page, 'Events');
        await shown(page, `event-${hash}`).waitFor();
      },
    },
    'service fees': {
      path: ['General'],
      change: (page) => turn(page, 'Hide Service Fee events', true),
      async see(page) {
        // The fee is paid first and is in an earlier ledger than the payment to Bob. Once the
        // later payment is listed, a missing fee means that it is hidden and not merely late. The
        // order matters, because `count` doesn't wait.
        const [fee, payment] = [AppConfig.feeAccount, bob.address].map((address) => pay(alice, address, '2000000'));
        await openTab(page, 'Events');
        await shown(page, `event-${payment}`).waitFor();
        expect(await shown(page, `event-${fee}`).count()).toBe(0);
      },
    },
    'the look of the system': {
      path: ['General'],
      change: (page) => turn(page, 'Automatically switch light/dark mode', true),
      async see(page) {
        await openTab(page, 'Settings');
        // Tries both schemes without a restart in between. With just one of them, the check could
        // pass because the app already had that look.
        await page.emulateMedia({ colorScheme: 'dark' });
        await ground(page, 'settings-tab-view').toBe(groundOf('dark'));
        await page.emulateMedia({ colorScheme: 'light' });
        await ground(page, 'settings-tab-view').toBe(groundOf('light'));
      },
    },
  },
  {
    'the lock': {
      path: ['Security', 'Auto lock'],
      change: (page) => shown(page, 'picker-0').tap(),
      async see(page) {
        // Twenty seconds are far below the 60 minutes that the test sets at its start, so only the
        // new choice can lock the app here. The passcode then opens it again. This check has to
        // stay the first of its group: after the restart it removes the lock that would cover the
        // screens of the others.
        await comeBackAfter(page, 20);
        await shown(page, 'lock-overlay').waitFor();
        await page.keyboard.type(passcode);
        await shown(page, 'lock-overlay').waitFor({ state: 'detached' });
      },
    },
    'hidden balances': {
      path: ['Security'],
      change: (page) => turn(page, 'Hide balance', true),
      async see(page) {
        await openTab(page, 'Home');
        await balance(page).getByText('••••••••').waitFor();
      },
    },
    'developer mode': {
      path: ['Advanced'],
      // The switch turns on only after a confirmation and the passcode, so `turn`, which expects
      // the new state right after the tap, doesn't fit.
      async change(page) {
        await page.getByRole('switch', { name: 'Developer mode' }).tap();
        await press(page, 'Continue');
        await page.getByText('Please enter your passcode').waitFor();
        await page.keyboard.type(passcode);
        await expect.poll(() => page.getByRole('switch', { name: 'Developer mode' }).isChecked()).toBe(true);
      },
      async see(page) {
        await openTab(page, 'Home');
        await shown(page, 'network-switch-button').tap();
        await shown(page, 'network-TESTNET').waitFor();
        // The list has to be gone before the next check, which would otherwise find it above the
        // tabs.
        await press(page, 'Close');
        await shown(page, 'network-TESTNET').waitFor({ state: 'detached' });
      },
    },
    // The warning of this setting stays until the next start, so it is the last one of its group.
    'the end after ten wrong passcodes': {
      path: ['Security'],
      change: (page) => turn(page, 'Erase data', true),
      async see(page) {
        // Writes nine failures directly instead of typing them, so a single wrong passcode is
        // enough to bring up the warning.
        await page.evaluate(() =>
          window.inside.CoreRepository.saveSettings({ passcodeFailedAttempts: 9, lastPasscodeFailedTimestamp: 0 }),
        );
        await openSettings(page, 'Security', 'Change passcode');
        await page.getByText('Enter your old passcode').waitFor();
        await page.keyboard.type('111111');
        await page.getByText('after 1 more unsuccessful attempt').waitFor();
        // Takes the count back, so that the restart and later passcode entries don't begin close
        // to the limit.
        await page.evaluate(() => window.inside.CoreRepository.saveSettings({ passcodeFailedAttempts: 0 }));
      },
    },
  },
];

// Within a group, the changes pile up, and each is checked on its own at once. One restart then
// serves the whole group, and the checks run again in the same order. Afterwards the first values
// are saved back and the app restarts once more, so the next group begins with the usual settings.
test('each setting works at once, and still after a restart', { timeout: 300_000 }, async () => {
  const page = await openWallet();
  const start = await page.evaluate(() => {
    const { CoreRepository } = window.inside;
    // The test takes longer than the usual minute, after which the app would lock itself.
    CoreRepository.saveSettings({ minutesAutoLock: 60 });
    // Read after the save above, so writing the values back later keeps the 60 minutes. The
    // account, the network and the time of the last unlock belong to the running session rather
    // than to a setting. They are left out, so that the restore doesn't set them back to old
    // values.
    const { account: _, network: __, lastUnlockedTimestamp: ___, ...values } = CoreRepository.getSettings().toJSON();
    return values;
  });
  for (const settings of groups.map((group) => Object.values(group))) {
    for (const { path, change, see } of settings) {
      await openSettings(page, ...path);
      await change(page);
      await see(page);
    }
    await restart(page);
    for (const { see } of settings) await see(page);
    await page.evaluate((values) => window.inside.CoreRepository.saveSettings(values), start);
    await restart(page);
  }
});

test('a new theme and another language change every screen at once', async () => {
  const page = await openWallet({ expected: /WebSocket is closed before|ERR_FAILED/ });
  // The locator is resolved anew on each use, so it still finds this payment after the change of
  // language and after the restart. 2500000 drops are 2.5 coins: '-2,5' in the German format, and
  // '-2.5' once the system format is turned off.
  const event = shown(page, `event-${pay(alice, bob.address, '2500000')}`);
  await openTab(page, 'Events');
  await expect.poll(() => event.innerText()).toContain('-2,5');
  await openSettings(page, 'General');
  await shown(page, 'theme-royal').tap();
  await turn(page, 'Use system currency format', false);
  // If the texts of a language don't load, the next choice tries again.
  for (const address of ['**/de-*.js', `${app.url}/`]) await page.route(address, (route) => route.abort());
  await row(page, 'Language').tap();
  await shown(page, 'picker-de').tap();
  await text(page, 'This part of Kelvo could not be loaded. Check your connection and try again.').waitFor();
  // Lets the files load again, so the second choice can succeed where the first one failed.
  await page.unrouteAll();
  await page.getByRole('button', { name: 'OK' }).tap();
  await pressUntil(row(page, 'Language'), shown(page, 'picker-de'));
  await shown(page, 'picker-de').tap();

  // Has to start on the general settings screen, where the first texts are looked up. From there
  // it visits the settings tab, the list of events and the details of the payment, as each of them
  // could have kept an old text or colour.
  const see = async () => {
    await text(page, 'Deutsch').waitFor();
    await text(page, 'Sprache').waitFor();
    await ground(page, 'general-settings-view').toBe(groundOf('royal'));
    await openTab(page, 'Settings');
    await ground(page, 'settings-tab-view').toBe(groundOf('royal'));
    await text(page, 'Adressbuch').waitFor();
    await openTab(page, 'Events');
    // At midnight, the payment becomes one of yesterday.
    await page
      .getByText(/^(Heute|Gestern)$/)
      .filter({ visible: true })
      .first()
      .waitFor();
    await expect.poll(() => event.innerText()).toContain('-2.5');
    await event.tap();
    const details = shown(page, 'transaction-details-view');
    // Accepts a German date at the end of a line, such as 'Mittwoch, 5. März 2025 14:07'. Weekdays
    // end in 'tag', except for 'Mittwoch', and the `u` flag lets `\p{L}` match letters like 'ä'.
    await expect.poll(() => details.innerText()).toMatch(/(tag|woch), \d+\. \p{L}+ \d{4} \d\d:\d\d$/mu);
    await openTab(page, 'Events');
    // Drops earlier calls, so only a ping sent from here on can answer. `find` takes the first of
    // them, which means that this very first ping must already carry the new language.
    app.backend.log.length = 0;
    // While the last call is under way, the app doesn't send another one.
    const tellLanguage = async () => {
      await comeBackAfter(page, 1);
      return app.backend.log.find(({ call }) => call === 'POST /ping')?.body.appLanguage;
    };
    await expect.poll(tellLanguage).toBe('de');
  };
  await see();
  await restart(page);
  // `openSettings` looks for rows by their English names, which are translated by now. The screen
  // is therefore opened through the navigator.
  await page.evaluate(() => window.inside.Navigator.push('app.Settings.General'));
  await see();
});

test('the session log can be copied, sent and cleared, and the app can register for push messages again', async () => {
  const page = await openWallet({ expected: /status of 500/, prepare: (page) => page.context().clearPermissions() });
  const permissions = ['clipboard-read', 'clipboard-write'];
  await page.context().grantPermissions(permissions);
  // The menu has to be open before its entry can be tapped, so the first line presses the menu
  // button until the entry is there.
  const choose = async (name: string) => {
    await pressUntil(shown(page, 'menu-button'), row(page, name));
    await row(page, name).tap();
  };
  await openSettings(page, 'Advanced', 'Session Log');
  await shown(page, 'session-log-view').getByText('Kelvo version').waitFor();
  await choose('Copy');
  await awaitToast(page, 'Logs copied to clipboard');
  // Starts listening before the tap, because the request could otherwise be over before anyone
  // waits for it. It is awaited only after the tap.
  const mail = page.waitForRequest(/^mailto:/);
  await choose('Send by email');
  // The mail must begin with a line that has a time in brackets, for example '[12:03:44.120] Kelvo
  // version 1.0'. `searchParams` has already decoded the text, so the line break is a real one.
  expect(new URL((await mail).url()).searchParams.get('body')).toMatch(/^\[[\d:.]+\] Kelvo version .+\n/);
  await choose('Clear logs');
  await page.getByText('No logs').waitFor();

  await openSettings(page, 'Advanced');
  // Closes the dialog after its answer is seen, so the next question starts from the plain screen.
  // The button differs between the answers, hence the pattern.
  const ask = async (answer: string) => {
    await pressUntil(row(page, 'Re-register for push notifications'), page.getByText(answer));
    await row(page, /OK|Cancel/).tap();
  };
  const call = 'POST /update-device';
  // People have allowed the notifications in the browser's settings after the app has started.
  await page.context().grantPermissions([...permissions, 'notifications']);
  await ask('Successfully re-registered');
  // The message on the screen isn't proof enough, so the backend sends a push message. The log can
  // hold older calls of this kind, and `findLast` takes the one of this registration.
  await expect.poll(() => app.backend.sendPush({ title: 'Paid', data: {} })).toBe(true);
  expect(app.backend.log.findLast((entry) => entry.call === call)?.body.devicePushToken).toBeTruthy();
  app.backend.failNext({ call, status: 500 });
  await ask('Unable to re-register');
  await page.context().clearPermissions();
  await ask('notifications are not allowed');
});

test('developer mode shows more, and when it ends, the app returns to the main network', async () => {
  const page = await openWallet();
  // A double click normally selects the text under it. The empty selection shows that the version
  // doesn't react like that, so people who press it repeatedly don't end up with marked text.
  const openDeveloperSettings = async () => {
    await openSettings(page, 'Advanced');
    const version = shown(page, 'version');
    await version.dblclick();
    expect(await page.evaluate(() => String(getSelection()))).toBe('');
    await pressInRow(version, 3);
    await shown(page, 'developer-settings-view').waitFor();
  };
  // Saved directly, without the confirmation and the passcode. The first test already goes through
  // these.
  await page.evaluate(() => window.inside.CoreRepository.saveSettings({ developerMode: true }));
  await openTab(page, 'Home');
  await page.getByText('Connected to:').waitFor();
  await openSettings(page, 'Security');
  await text(page, 'Block taking screenshots').waitFor();
  // A browser never blocks screenshots, so the developer mode doesn't change that.
  expect(await page.getByText('protection is temporarily disabled').count()).toBe(0);
  await openDeveloperSettings();
  await row(page, 'Clear cached account names').tap();
  await awaitToast(page, 'Cache cleared');
  await turn(page, 'Simplicity UI', true);
  await restart(page);
  await openDeveloperSettings();
  await expect.poll(() => page.getByRole('switch', { name: 'Simplicity UI' }).isChecked()).toBe(true);
  await openTab(page, 'Home');
  // Developer mode is still on, so the line that was there earlier is missing because of
  // 'Simplicity UI'.
  expect(await page.getByText('Connected to:').count()).toBe(0);

  await shown(page, 'network-switch-button').tap();
  await shown(page, 'network-TESTNET').tap();
  await shown(page, 'network-switch-button').getByText('XRPL Testnet').waitFor();
  await openSettings(page, 'Advanced');
  const developerMode = page.getByRole('switch', { name: 'Developer mode' });
  await developerMode.tap();
  // The app is on a test network, which isn't offered without developer mode. The dialog must
  // therefore name the network that is left and the one that follows before anything changes.
  await page.getByText("from 'XRPL Testnet' to 'XRP Ledger'").waitFor();
  await press(page, 'Continue');
  await expect.poll(() => developerMode.isChecked()).toBe(false);
  await restart(page);
  await balance(page).waitFor();
  // This button is only for people who use nothing but the two main networks.
  await shown(page, 'network-switch-button').getByText('XAHAU').waitFor();
});

/**
 * Names only the fields that the test touches. Others, such as the icons, come along when a
 * network is copied with a spread.
 */
interface Rail {
  name: string;
  endpoints: { url: string }[];
}
type Rails = Record<string, Rail>;

test('the list of networks follows the backend, but never loses the node in use', async () => {
  const page = await openWallet();
  const [first = '', second = ''] = app.ledger.settings.nodes.MAINNET;
  // The route below reads this variable for each request. Assigning another function is enough to
  // change the next answer, without a new route. At first the backend's answer passes unchanged.
  let change = (rails: Rails): Rails => rails;
  await page.route('**/rails', async (route) => {
    const response = await route.fetch();
    await route.fulfill({ response, json: change(await response.json()) });
  });
  // Handles both outcomes of a request. If there are changes to apply, the answer appears only
  // after the tap on the apply button. Otherwise it is there at once, and that button is never
  // visible.
  const sync = async (answer: string) => {
    await pressUntil(shown(page, 'sync-button'), shown(page, 'apply-button').or(page.getByText(answer)));
    if (await shown(page, 'apply-button').isVisible()) await shown(page, 'apply-button').tap();
    await page.getByText(answer).waitFor();
    await press(page, 'OK');
  };
  // Only starts the request and leaves the dialog open, for the cases in which the answer is held
  // back.
  const openSync = () => pressUntil(shown(page, 'sync-button'), row(page, 'Close'));
  // Removes the first node from the main network and adds a new network, copied from XAHAU. The
  // list is thus complete, and whether the app accepts it depends only on the node in use.
  const withoutFirstNode = ({ MAINNET, ...others }: Rails): Rails => ({
    MAINNET: { ...MAINNET, endpoints: MAINNET?.endpoints.filter(({ url }) => url !== first) } as Rail,
    ...others,
    // A network may come without icons.
    SIDE: { ...others.XAHAU, name: 'Side', icons: undefined } as Partial<Rail> as Rail,
  });

  await openSettings(page, 'Advanced', 'Network settings');
  await sync('There are no added or changes');
  // The next three answers must be refused: one lacks the network in use, one lacks the node in
  // use, and one has a network without any nodes.
  change = ({ MAINNET: _, ...others }) => others;
  await sync('disconnect you from the current network (XRP Ledger)');
  change = withoutFirstNode;
  await sync(`the current node (${first})`);
  change = (rails) => ({ ...withoutFirstNode(rails), SIDE: { ...rails.XAHAU, endpoints: [] } as never });
  await sync('The list of networks is incomplete.');
  // People who have closed the dialog meanwhile see the result, too.
  const late = holdAnswer(page, app, 'GET /rails');
  await openSync();
  await late.asked;
  await press(page, 'Close');
  // While a dialog is open, the screen below it is inert. A button outside of any inert element
  // shows that the dialog is really gone.
  await shown(page, 'sync-button').and(page.locator(':not([inert] *)')).waitFor();
  await late.letGo();
  await page.getByText('The list of networks is incomplete.').waitFor();
  await press(page, 'OK');
  // The refused lists must have left no trace: the node in use is still offered, and the new
  // network isn't.
  await shown(page, `node-${first}`).waitFor();
  expect(await text(page, 'Side').count()).toBe(0);
  // If people are on another screen by then, they see a toast instead of a dialog.
  const rails = holdAnswer(page, app, 'GET /rails');
  await openSync();
  await rails.asked;
  await press(page, 'Close');
  await openTab(page, 'Home');
  await balance(page).waitFor();
  await rails.letGo();
  await awaitToast(page, 'The list of networks is incomplete.');
  expect(await page.getByRole('dialog').count()).toBe(0);
  await openSettings(page, 'Advanced', 'Network settings');

  // With the second node in use, the first one may go. The same list that was refused before must
  // now be accepted.
  await shown(page, `node-${second}`).tap();
  await expect.poll(() => shown(page, `node-${second}`).getAttribute('aria-checked')).toBe('true');
  change = withoutFirstNode;
  await sync('Network rails have been successfully updated');
  await text(page, 'Side').waitFor();
  expect(await shown(page, `node-${first}`).count()).toBe(0);
  await openTab(page, 'Home');
  await balance(page).waitFor();
  // Shows that the app still gets news over the other node. Dots group the thousands here, so
  // '5.001.' begins a number like 5.001.000: the five million from this line and the thousand or
  // so that Alice had before.
  app.ledger.node.fund(alice.address, 5_000_000);
  await balance(page).getByText('5.001.').waitFor();
});

test.each([
  ['can be accepted then', false],
  ['can be closed if they do not load', true],
])('new terms wait for the end of a review, and %s', async (_, isLost) => {
  const page = await openWallet({ expected: /ERR_FAILED|WebSocket is closed before/ });
  const payment = { TransactionType: 'Payment', Destination: bob.address, Amount: '1250000' };
  const request = app.backend.createRequest({ request_json: payment });
  await openTab(page, 'Events');
  await shown(page, 'events-list').waitFor();
  // Hands the link of the request to the app as an event, which opens the review without leaving
  // the page.
  await page.evaluate((detail) => window.dispatchEvent(new CustomEvent('kelvo:open-link', { detail })), request.link);
  const review = shown(page, 'review-transaction-modal');
  await review.waitFor();
  const pings = () => app.backend.log.filter(({ call }) => call === 'POST /ping').length;

  const { state } = app.backend;
  setForTest(state, { termsVersion: state.termsVersion + 1 });
  const before = pings();
  await page.evaluate(() => window.inside.BackendService.refreshRequests());
  // The absence of the terms means something only after the app has asked the backend again. The
  // count is compared with the one from before the refresh, since earlier pings are in the log as
  // well.
  await expect.poll(pings).toBeGreaterThan(before);
  if (isLost) await page.route('**/sandbox/relay', (route) => route.abort());
  const terms = shown(page, 'term-of-use-view');
  expect(await terms.count()).toBe(0);
  await review.getByRole('button', { name: 'Close' }).click();
  await shown(page, 'decline-button').click();

  await terms.waitFor();
  // The Escape key must not get people around the terms. If it closed them, the button in the next
  // line couldn't be tapped.
  await page.keyboard.press('Escape');
  await shown(page, isLost ? 'close-button' : 'confirm-button').tap();
  await terms.waitFor({ state: 'detached' });
  const signed = await page.evaluate(() => window.inside.ProfileRepository.getProfile()?.signedTOSVersion);
  // Only accepted terms may be stored as signed. If they didn't load, closing them must leave the
  // profile without the new version, so the terms aren't taken as agreed to.
  expect(signed === state.termsVersion).toBe(!isLost);
});

test('terms that load at the second attempt can be accepted only when they are visible', async () => {
  const page = await openWallet({ expected: /ERR_FAILED/ });
  const { state } = app.backend;
  setForTest(state, { termsVersion: state.termsVersion + 1 });
  await page.route('**/sandbox/relay', (route) => route.abort());
  // `void` drops the promise of the modal, so `evaluate` returns at once instead of waiting for
  // it.
  await page.evaluate(() => void window.inside.Navigator.showModal('app.Settings.TermOfUse', { asModal: true }));
  const retry = page.getByRole('button', { name: 'Try again' });
  await retry.waitFor();
  await page.unroute('**/sandbox/relay');
  // Records each state of the button, and whether the page is still covered.
  await page.evaluate(() => {
    const looks = new Set<string>();
    Object.assign(window, { looks });
    // An observer is needed because a wrong state could last too briefly for a poll to see it.
    // Without the modal, `isCovered` comes out true, but then there is no button either and
    // nothing is recorded.
    new MutationObserver(() => {
      const terms = document.querySelector('[data-testid="term-of-use-view"]');
      const button = terms?.querySelector('[data-testid="confirm-button"]');
      const isCovered = terms?.querySelector('[role="progressbar"]') !== null;
      if (button) looks.add(`${isCovered ? 'covered' : 'seen'}, ${button.ariaDisabled ? 'disabled' : 'enabled'}`);
    }).observe(document, { subtree: true, childList: true, attributes: true });
  });
  await retry.tap();
  await shown(page, 'confirm-button').tap();
  await shown(page, 'term-of-use-view').waitFor({ state: 'detached' });
  const looks = await page.evaluate(() => [...Object(window).looks]);
  // Shows first that the observer has seen the button at all. Without this, the next line would
  // also pass on an empty record.
  expect(looks).toContain('seen, enabled');
  expect(looks).not.toContain('covered, enabled');
});

test('the Escape key closes an embedded page, even after a tap into it', async () => {
  const page = await openWallet();
  await page.evaluate(() => void window.inside.Navigator.push('app.Settings.TermOfUse'));
  const terms = shown(page, 'term-of-use-view');
  const heading = terms.locator('iframe').contentFrame().getByRole('heading').first();
  // After the tap, the focus is inside the frame, whose key events don't reach the document around
  // it by themselves. The app has to listen in there too.
  await heading.tap();
  // The key isn't pressed for real, because the browser never confirms a key that closes its own page.
  await heading.dispatchEvent('keydown', { key: 'Escape' });
  await terms.waitFor({ state: 'detached' });
  await shown(page, 'tab-Settings').waitFor();
});

test('a sender can be added to the contacts, and every screen shows the name at once', async () => {
  const page = await openWallet();
  const hash = pay(bob, alice.address, '3000000', { SourceTag: 7 });
  // The form may open before the name of the sender has loaded.
  app.backend.failNext({ call: 'GET /account-info/{address}', delayMs: 4000 });
  await openTab(page, 'Events');
  const event = shown(page, `event-${hash}`);
  await event.tap();
  const details = shown(page, 'transaction-details-view');
  await details.getByRole('button', { name: 'More info' }).first().tap();
  await press(page, 'Add to contacts');
  const name = shown(page, 'name-input');
  // The name arrives late because of the delay above, so the field has to be filled while the form
  // is already open.
  await expect.poll(() => name.inputValue()).toBe('Bob');
  // The tag of a sender is not a tag for payments to this person.
  expect(await shown(page, 'tag-input').inputValue()).toBe('');
  await name.fill('Baker');
  await shown(page, 'save-button').tap();
  await details.getByText('Baker').waitFor();
  await press(page, 'Back');
  await event.getByText('Baker').waitFor();

  await openTab(page, 'Settings');
  await row(page, 'Address book').tap();
  const search = page.getByPlaceholder('Enter name or address');
  await search.fill('Bak');
  await row(page, 'Baker').tap();
  await shown(page, 'tag-input').fill('007');
  // A bad address must keep the form open with its other entries, so that only the address has to
  // be corrected.
  await shown(page, 'address-input').fill('nobody');
  await shown(page, 'save-button').tap();
  await page.getByText('Invalid account address').waitFor();
  await press(page, 'OK');
  await shown(page, 'address-input').fill(bob.address);
  await pressUntil(shown(page, 'save-button'), shown(page, 'address-book-view'));
  // The list shows all contacts again.
  await expect.poll(() => search.inputValue()).toBe('');
  const stored = await page.evaluate(() => window.inside.ContactRepository.getContacts().map((each) => each.toJSON()));
  // The tag was typed as '007' and must be stored as the plain number '7'. `toMatchObject` also
  // compares the length of the list, so saving again must not have made a second contact.
  expect(stored).toMatchObject([{ name: 'Baker', address: bob.address, destinationTag: '7' }]);
  // He has paid under the same tag.
  await openTab(page, 'Events');
  await event.getByText('Baker').waitFor();
  await event.tap();
  await details.getByText('Baker').waitFor();
  await press(page, 'Back');
  await openTab(page, 'Settings');
  await row(page, 'Address book').tap();
  await row(page, 'Baker').tap();
  await press(page, 'More options');
  await press(page, 'Remove');
  await press(page, "Yes, I'm sure");
  await page.getByText('adding your first contact').waitFor();
});

test('third party apps are listed, and their access can be revoked', async () => {
  const page = await openWallet({ expected: /status of 500|ERR_FAILED/ });
  const grants = app.backend.state.devices.latest?.grants;
  for (const name of ['Demo Shop', 'Corner Café']) grants?.set(name, new Date());
  // Gives one app a picture on a foreign server and leaves the other app as it is. `$1` puts back
  // the part before the address.
  await page.route('**/third-party-permissions', async (route) => {
    const response = await route.fetch();
    const body = (await response.text()).replace(/(Corner Café","icon":")[^"]*/, '$1https://elsewhere.example/a.png');
    await route.fulfill({ response, body });
  });
  await page.route('**/pictures/**', (route) => route.abort());
  app.backend.failNext({ call: 'GET /third-party-permissions', status: 500 });
  await openTab(page, 'Settings');
  await row(page, 'Third party apps').tap();
  await press(page, 'Try again');
  // Whoever serves a picture would learn who looks at it, so this app only has its initials.
  await row(page, 'Corner Café').getByText('CC', { exact: true }).waitFor();
  // This one shows them until its picture can be loaded.
  await row(page, 'Demo Shop').getByText('DS', { exact: true }).waitFor();
  // Nobody presses anything here: the app has to try the picture again by itself and replace the
  // initials.
  await page.unroute('**/pictures/**');
  await row(page, 'Demo Shop').locator('img').waitFor();
  await row(page, 'Demo Shop').tap();
  await shown(page, 'revoke-button').tap();
  await press(page, "Yes, I'm sure");
  // On this page, people can tell the maker of the app why.
  await shown(page, 'kiplet-browser-modal').waitFor();
  await shown(page, 'close-button').tap();
  // Only the revoked app may leave the list. The other one is used right after this, and the empty
  // page appears only when it is gone too.
  await row(page, 'Demo Shop').waitFor({ state: 'detached' });
  await row(page, 'Corner Café').tap();
  await shown(page, 'revoke-button').tap();
  await press(page, "Yes, I'm sure");
  await shown(page, 'close-button').tap();
  await page.getByText('No authorized third party app!').waitFor();
});

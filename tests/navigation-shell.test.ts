/**
 * The navigation shell with a small app: screens, tabs, dialogs, the lock, the Back button and wide windows.
 */
import type { Page } from 'playwright-core';
import { expect, onTestFinished, test } from 'vitest';
import type { BackHandler } from '#/platform/back-key';
import type { dialogs } from '#/platform/dialogs';
import type { Navigation, Options } from '#/platform/navigation';
import { openBrowser, servePages } from './support/browser';

/** The test page puts this on its `window`. */
declare const shell: {
  /**
   * `shell` exists in the browser and not in the test's own process, so it may only be used in
   * functions that the page evaluates.
   */
  Navigation: typeof Navigation;
  dialogs: typeof dialogs;
  BackHandler: typeof BackHandler;
  /**
   * A log in order of time, with entries such as `command push Home`, `mounted pushed` and
   * `appeared pushed`. Tests add entries of their own to it.
   */
  events: string[];
  speak: (word: string) => void;
  showModal: (id: string, options?: Options) => Promise<void>;
};

const pages = servePages();
const browser = openBrowser();

/**
 * The heading shows that the shell has drawn its first screen, so tests can use `shell` right
 * after this.
 */
async function openShell(options?: Parameters<typeof browser.open>[1]): Promise<Page> {
  const page = await browser.visit(pages.address('navigation-shell.html'), options);
  await page.getByRole('heading', { name: 'Home' }).waitFor();
  return page;
}

const events = (page: Page) => page.evaluate(() => shell.events);
/**
 * `splice(0)` empties the array in place. The page goes on writing to the same array, so a new one
 * would miss later events.
 */
const forgetEvents = (page: Page) => page.evaluate(() => shell.events.splice(0));
/**
 * If nothing has the focus, the active element is the body, and this returns the text of the whole
 * page.
 */
const focused = (page: Page) => page.evaluate(() => document.activeElement?.textContent);

test('screens are mounted before they appear, and stay mounted while they are covered', async () => {
  // This asks for the usual animations, so that mounting and appearing are separate moments.
  const page = await openShell({ reducedMotion: 'no-preference' });
  await forgetEvents(page);
  await page.getByLabel('Home text').fill('kept');
  await page.getByTestId('Home push').tap();
  await page.getByRole('heading', { name: 'pushed' }).waitFor();
  await expect.poll(() => events(page)).toEqual(['command push Home', 'mounted pushed', 'appeared pushed']);
  await page.getByLabel('Home text').waitFor({ state: 'hidden' });
  await forgetEvents(page);

  await page.getByTestId('pushed modal').tap();
  await expect.poll(() => events(page)).toContain('appeared modal');
  await page.evaluate(() => shell.Navigation.dismissModal('modal'));
  await page.evaluate(() => shell.Navigation.pop('pushed'));
  // The list is compared as a whole. `Home` is neither unmounted nor mounted in it, and `pushed`
  // appears a second time when the modal above it goes.
  await expect
    .poll(() => events(page))
    .toEqual([
      'command showModal modal',
      'mounted modal',
      'appeared modal',
      'command dismissModal modal',
      'unmounted modal',
      'appeared pushed',
      'command pop pushed',
      'unmounted pushed',
      'appeared Home',
    ]);
  expect(await page.getByLabel('Home text').inputValue()).toBe('kept');
});

test('a tab is created when it is first selected, and the button between the tabs only reports presses', async () => {
  const page = await openShell();
  // There is no `await` here, because the promise settles only at the long press further down. It
  // collects the presses until then.
  const pressed = page.evaluate(
    () =>
      new Promise((resolve) => {
        const told: string[] = [];
        const events = shell.Navigation.events();
        events.registerBottomTabPressedListener(({ tabIndex }) => told.push(`pressed ${tabIndex}`));
        events.registerBottomTabLongPressedListener(({ selectedTabIndex }) =>
          resolve([...told, `held ${selectedTabIndex}`]),
        );
      }),
  );
  const bar = page.getByRole('navigation');
  // This button has index 2, and its press is reported without selecting anything. `Events` has
  // index 1 and does become the current tab.
  await bar.getByRole('button', { name: 'Actions' }).tap();
  await bar.getByRole('button', { name: 'Events' }).tap();
  await page.getByRole('heading', { name: 'Events' }).waitFor();
  expect(await bar.locator('[aria-current=page]').textContent()).toBe('Events');
  // Nobody has selected this tab yet, so nothing of its screen may be in the page.
  expect(await page.getByTestId('Settings push').count()).toBe(0);

  await bar.getByRole('button', { name: 'Home' }).hover();
  // The mouse button stays down until the long press has been reported, which is what `pressed`
  // waits for.
  await page.mouse.down();
  expect(await pressed).toEqual(['pressed 2', 'pressed 1', 'held 0']);
  await page.mouse.up();
  // Holding `Home` was reported, but has not selected it.
  expect(await bar.locator('[aria-current=page]').textContent()).toBe('Events');

  await page.evaluate(() => shell.Navigation.mergeOptions('Home', { bottomTab: { badge: '3' } }));
  await bar.getByRole('button', { name: 'Home 3' }).waitFor();
});

test('all tabs stay in sight when people have set a large minimum size for letters', async () => {
  const page = await openShell();
  const last = page.getByTestId('tab-Settings');
  const end = async () => {
    const box = await last.boundingBox();
    return box && Math.round(box.x + box.width);
  };
  const usual = await end();
  await page.addStyleTag({ content: 'nav button { font-size: 40px !important }' });
  // The test waits until the title is wider than its box. Otherwise it could measure before the
  // large letters have any effect, and would prove nothing.
  await expect
    .poll(() =>
      last
        .locator('span')
        .last()
        .evaluate((title) => title.scrollWidth > title.clientWidth),
    )
    .toBe(true);
  expect(await end()).toBe(usual);
});

test('a dialog takes the focus, keeps it and gives it back', async () => {
  const page = await openShell();
  await page.getByTestId('Home alert').focus();
  await page.keyboard.press('Enter');
  await page.getByRole('dialog', { name: 'Hello' }).waitFor();
  await expect.poll(() => focused(page)).toBe('OK');
  await page.keyboard.press('Tab');
  // Everything behind the dialog is inert, so the focus has left the dialog if it has an inert
  // ancestor.
  expect(await page.evaluate(() => document.activeElement?.closest('[inert]'))).toBeNull();
  await page.keyboard.press('Escape');
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  await expect.poll(() => focused(page)).toBe('alert');

  const answer = page.evaluate(
    () =>
      new Promise((resolve) =>
        shell.dialogs.prompt({
          title: 'Label',
          defaultValue: 'old',
          secure: true,
          buttons: [{ text: 'Cancel' }, { text: 'Save', onPress: resolve }],
        }),
      ),
  );
  await page.getByRole('textbox', { name: 'Label' }).waitFor();
  // The answer is `new` and not `oldnew`, so the old text has to be selected when the dialog
  // opens. Typing then replaces it.
  await page.keyboard.type('new');
  await page.keyboard.press('Enter');
  expect(await answer).toBe('new');
});

test('nothing below the lock can be reached', async () => {
  const page = await openShell();
  await page.evaluate(() => {
    // One dialog is there before the lock and another comes after it. Neither may end up above the
    // lock, whatever the order.
    shell.dialogs.alert({ title: 'Early', buttons: [{ text: 'Early' }] });
    shell.BackHandler.addEventListener('hardwareBackPress', () => {
      shell.events.push('back');
      return true;
    });
  });
  await showLock(page);
  await page.evaluate(() => {
    shell.dialogs.alert({ title: 'Late' });
    return shell.Navigation.showOverlay({ component: { name: 'Sheet', id: 'late' } });
  });
  await forgetEvents(page);
  // Screen readers and the keyboard reach only the button of the lock.
  await expect.poll(() => page.locator('button:not([inert] *)').allTextContents()).toEqual(['close']);
  // The point is near the middle of the phone's screen, where a dialog would be if it were above
  // the lock.
  expect(await page.evaluate(() => document.elementFromPoint(195, 420)?.textContent)).toContain('lock');
  await page.keyboard.press('Escape');
  await page.evaluate(() => history.back());
  await page.keyboard.press('Tab');
  expect(await focused(page)).toBe('close');
  // The handler for the Back button would have written `back`, so neither Escape nor the browser's
  // Back has reached it.
  expect(await events(page)).toEqual([]);

  await page.keyboard.press('Enter');
  await page.getByText('late', { exact: true }).waitFor();
});

/**
 * The tests above can use this constant, because they run after the whole module has been
 * evaluated.
 */
const showLock = (page: Page) =>
  page.evaluate(() => {
    const options = { overlay: { layer: 'lock' }, layout: { componentBackgroundColor: '#fff' } } as const;
    return shell.Navigation.showOverlay({ component: { name: 'Sheet', id: 'lock', options } });
  });

test('the screens beneath the lock are not in the page, and come back as they were', async () => {
  const page = await openShell();
  await page.getByLabel('Home text').fill('kept');
  const list = page.getByTestId('Home list');
  await list.evaluate((element) => Object.assign(element, { scrollTop: 123 }));
  await showLock(page);
  // A screen that is pushed during the lock must stay out of the page as well, and be there
  // afterwards.
  await page.evaluate(() => shell.Navigation.push('Home', { component: { name: 'Page', id: 'pushed' } }));
  expect(await page.locator('body').innerHTML()).not.toMatch(/Home|Events|pushed/);

  await page.getByRole('button', { name: 'close' }).tap();
  await page.getByRole('heading', { name: 'pushed' }).waitFor();
  await page.evaluate(() => shell.Navigation.pop('pushed'));
  expect(await page.getByLabel('Home text').inputValue()).toBe('kept');
  // Elements lose their scroll position when they are taken out of the page, so it has to be set
  // again after the lock.
  await expect.poll(() => list.evaluate((element) => element.scrollTop)).toBe(123);
});

test('no key that is typed into the lock goes to a web page beneath it', async () => {
  const page = await openShell();
  const heard = await page.evaluateHandle(() => {
    // `app` has the keys that the app has heard since the thief last heard one.
    const keys = { app: '', thief: '' };
    // Keys that are pressed in an embedded page don't cause events in this window. That page sends
    // a message for what it hears instead, and each message empties `app`. A long run of keys in
    // `app` therefore means that the embedded page has heard none in between.
    addEventListener('keydown', ({ key }) => {
      keys.app += key;
    });
    addEventListener('message', ({ data }) => {
      keys.thief += data;
      keys.app = '';
    });
    return keys;
  });
  await page.evaluate(() => shell.Navigation.push('Home', { component: { name: 'Thief', id: 'thief' } }));
  await page.frameLocator('iframe').locator('input').tap();
  let key = '1';
  let isTyping = true;
  // This ends the typing even if an expectation fails, because the loop below would go on
  // otherwise.
  onTestFinished(() => {
    isTyping = false;
  });
  const type = async () => {
    // The loop reads `key` anew in each round, so the test switches from 1 to 2 by assigning to
    // it.
    while (isTyping) {
      // If a page disappears while a key is on its way to it, the browser never confirms the key. This therefore waits
      // half a second at most.
      const moment = new Promise((resolve) => setTimeout(resolve, 500));
      await Promise.race([page.keyboard.press(key).catch(() => undefined), moment]);
    }
  };
  void type();
  // First the test makes sure that the embedded page really hears keys. Without this, its silence
  // later would mean nothing.
  await expect.poll(() => heard.evaluate(({ thief }) => thief)).toContain('1'.repeat(10));

  await showLock(page);
  await heard.evaluate(async (keys) => {
    const close = [...document.querySelectorAll('[role=button]')].find((button) => button.textContent === 'close');
    // The lock may fade in, so its button must also have an opacity above zero before the count
    // starts again.
    while (!close?.checkVisibility({ opacityProperty: true })) await new Promise(requestAnimationFrame);
    keys.app = '';
  });
  // On a busy machine, the browser learns of the lock later than the page, and it may still handle older calls of the
  // page beneath after that. People don't type that soon.
  await expect.poll(() => heard.evaluate(({ app }) => app)).toContain('1'.repeat(50));
  key = '2';
  await expect.poll(() => heard.evaluate(({ app }) => app)).toContain('2'.repeat(50));
  isTyping = false;
  // Twos are typed only after fifty ones in a row have gone to the app, so a single two here means
  // that a key got past the lock.
  expect((await heard.jsonValue()).thief).not.toContain('2');
  // The web page stays loaded, but isn't printed.
  await page.emulateMedia({ media: 'print' });
  await page.locator('iframe').waitFor({ state: 'hidden' });
});

test('an overlay can let people use the screen below it', async () => {
  const page = await openShell();
  await page.evaluate(() => {
    const options = { overlay: { interceptTouchOutside: false } };
    return shell.Navigation.showOverlay({ component: { name: 'Sheet', id: 'hint', options } });
  });
  // The tap goes to the screen while the overlay is still open. The overlay's own button must keep
  // working, too.
  await page.getByTestId('Home push').tap();
  await page.getByRole('heading', { name: 'pushed' }).waitFor();
  await page.getByRole('button', { name: 'close' }).tap();
  await page.getByText('hint').waitFor({ state: 'detached' });
});

test('when a double click in an embedded page opens an overlay, its second half presses nothing there', async () => {
  const page = await openShell();
  await page.evaluate(() => shell.Navigation.showOverlay({ component: { name: 'Sheet', id: 'sheet' } }));
  const close = page.getByRole('button', { name: 'close' });
  await close.hover();
  // The first half went to the embedded page, so this page only gets the others. Some people click many times.
  for (const clickCount of [2, 3, 4]) {
    // A count above one marks the press as part of a series, which is how a browser reports the
    // later halves of a double click.
    await page.mouse.down({ clickCount });
    await page.mouse.up({ clickCount });
  }
  // If one of the earlier clicks had closed the sheet, this tap would find no button.
  await close.tap();
  await close.waitFor({ state: 'detached' });
});

/** The page's time passes when the test says so, not when the machine is slow. Returns a function for that. */
async function stopTime(page: Page) {
  await page.addStyleTag({ content: '* { animation-play-state: paused !important }' });
  const clock = await page.evaluateHandle(() => {
    const clock = { now: performance.now() };
    // Code that asks for the time and code that reads the time of an event must agree, so both get
    // the same stopped clock. Timers made with `setTimeout` still run in real time.
    performance.now = () => clock.now;
    Object.defineProperty(Event.prototype, 'timeStamp', { get: () => clock.now });
    return clock;
  });
  // `pass(300)` moves the clock and the running animations on by 300 ms together. The animations
  // are paused by the style above, so nothing else moves them.
  return (time: number) =>
    clock.evaluate((clock, time) => {
      clock.now += time;
      for (const animation of document.getAnimations()) animation.currentTime = Number(animation.currentTime) + time;
    }, time);
}

test('people who know the choices of a menu can press one as soon as it appears', async () => {
  const page = await openShell();
  // The returned function isn't needed: no time passes at all between the opening of the menu and
  // the press.
  await stopTime(page);
  await page.evaluate(() => shell.dialogs.actionSheet({ options: ['Copy'] }, () => shell.events.push('copied')));
  const { x = 0, y = 0 } = (await page.getByRole('button', { name: 'Copy' }).boundingBox()) ?? {};
  // The mouse presses at a position, because a click on the locator would first wait until the
  // button stands still.
  await page.mouse.click(x + 9, y + 9);
  await expect.poll(() => events(page)).toContain('copied');
});

test('in a menu, the outline of the focus is inside the row, because the panel cuts off everything else', async () => {
  const page = await openShell();
  const options = ['Share', 'Open in browser'];
  await page.evaluate((options) => shell.dialogs.actionSheet({ options }, () => undefined), options);
  const pressTab = async () => {
    await page.keyboard.press('Tab');
    return focused(page);
  };
  for (const name of options) {
    // Each attempt presses Tab once more, until the row has the focus.
    await expect.poll(pressTab).toBe(name);
    const { style, reach } = await page.locator(':focus').evaluate((row) => {
      const { outlineOffset, outlineStyle, outlineWidth } = getComputedStyle(row);
      // The outline ends at its offset plus its width outside the row's edge. An offset of -2 px
      // and a width of 2 px give 0, which is just inside; a sum above 0 would be cut off.
      return { style: outlineStyle, reach: Number.parseFloat(outlineOffset) + Number.parseFloat(outlineWidth) };
    });
    expect(style).toBe('solid');
    expect(reach).toBeLessThanOrEqual(0);
  }
});

/**
 * These functions run in the page, so they can't use variables of this module. Each of them shows
 * a button named `close`, which is how `findAnswer` finds it.
 */
const questions: [kind: string, ask: () => unknown][] = [
  ['dialog', () => shell.dialogs.alert({ title: 'Sure?', buttons: [{ text: 'close' }] })],
  [
    'overlay',
    () => {
      const component = { name: 'Sheet', id: 'question', options: { isQuestion: true } };
      return shell.Navigation.showOverlay({ component });
    },
  ],
  [
    // A web page may hide that people press in it again and again.
    'modal above a web page',
    () => {
      document.body.append(document.createElement('iframe'));
      const component = { name: 'Sheet', id: 'question', options: { isQuestion: true } };
      return shell.Navigation.showModal({ stack: { id: 'question', children: [{ component }] } });
    },
  ],
];

/** Returns functions that press the only button of a question, and that count how often it was pressed with effect. */
async function findAnswer(page: Page) {
  const close = page.getByRole('button', { name: 'close' });
  const { x = 0, y = 0, width = 0, height = 0 } = (await close.boundingBox()) ?? {};
  // The counter lives in the page and is kept by its handle, so it can still be read after the
  // button has disappeared. A press that the shell holds back before it reaches the button isn't
  // counted.
  const presses = await close.evaluateHandle((button) => {
    const presses = { count: 0 };
    button.addEventListener('click', () => {
      presses.count += 1;
    });
    return presses;
  });
  const [left, top] = [x + width / 2, y + height / 2];
  return {
    close,
    count: () => presses.evaluate(({ count }) => count),
    ways: {
      // Mouse and finger press at a position, whatever is there. The two keys go through the
      // locator, which gives the button the focus first and waits if there is none.
      mouse: () => page.mouse.click(left, top),
      finger: () => page.touchscreen.tap(left, top),
      return: () => close.press('Enter'),
      space: () => close.press(' '),
    },
  };
}

/** Asks while people press one thing after another. */
async function askWhilePressing(ask: () => unknown) {
  const page = await openShell();
  const pass = await stopTime(page);
  // Two presses on the screen, 300 ms apart, come before the question, so it appears in the middle
  // of a quick series.
  for (const _ of [1, 2]) {
    await pass(300);
    await page.mouse.click(200, 700);
  }
  await page.evaluate(ask);
  return { page, pass, ...(await findAnswer(page)) };
}

test.each(questions)(
  'people who press quickly while a new %s appears give no answer until they pause',
  async (_, ask) => {
    const { pass, count, ways } = await askWhilePressing(ask);
    // All four ways are used twice, which makes eight presses in 2.4 seconds. None may count, and
    // the first press after a pause of a second must.
    for (const press of [...Object.values(ways), ...Object.values(ways)]) {
      await pass(300);
      await press();
    }
    expect(await count()).toBe(0);
    await pass(1000);
    await ways.mouse();
    expect(await count()).toBe(1);
  },
);

test.each(questions)(
  'people who never pause give the answer to a new %s after three seconds, but not above a web page',
  async (_, ask) => {
    const { page, pass, count, ways } = await askWhilePressing(ask);
    let time = 0;
    // Each round adds 300 ms and one tap, and the loop ends after the tap that counts. An answer
    // at the tenth tap gives 3000. If no tap counts, the loop stops after twenty, at 6000.
    for (; time < 6000 && (await count()) === 0; time += 300) {
      await pass(300);
      await ways.finger();
    }
    // Above a web page, even a long series of presses gives no answer.
    expect(time).toBe((await page.locator('iframe').count()) > 0 ? 6000 : 3000);
  },
);

test('people who have opened a question with one press, and go on pressing quickly, soon give the answer', async () => {
  const page = await openShell();
  const pass = await stopTime(page);
  for (const way of ['mouse', 'finger', 'return', 'space'] as const) {
    // Two seconds without a press end the series of the previous way, so that each way starts
    // afresh.
    await pass(2000);
    await page.mouse.click(200, 700);
    await pass(100);
    await page.evaluate(() => shell.dialogs.alert({ title: 'Sure?', buttons: [{ text: 'close' }] }));
    const { close, count, ways } = await findAnswer(page);
    const counts: number[] = [];
    for (let press = 0; press < 4; press++) {
      await pass(300);
      await ways[way]();
      counts.push(await count());
    }
    // The question appears 100 ms after the first press, and the next ones follow 300, 600, 900
    // and 1200 ms after it appeared. The first three are ignored, and the fourth gives the answer.
    expect([way, ...counts]).toEqual([way, 0, 0, 0, 1]);
    await close.waitFor({ state: 'detached' });
  }
});

test.each(questions)('a new %s ignores a press that comes too early, but no more than two', async (_, ask) => {
  const page = await openShell();
  const pass = await stopTime(page);
  for (const way of ['mouse', 'finger', 'return', 'space'] as const) {
    for (const first of [200, 400, 600]) {
      await pass(2000);
      await page.evaluate(ask);
      const { close, count, ways } = await findAnswer(page);
      const counts: number[] = [];
      for (const pause of [first, 500, 500]) {
        await pass(pause);
        // Once a press has counted, the question closes. Another key press would wait for a button
        // that no longer exists.
        if (!counts.at(-1)) await ways[way]();
        counts.push(await count());
      }
      // With a first pause of 200 ms, the presses come at 200, 700 and 1200 ms: the first must be
      // ignored, and the third must have counted at the latest. With 600 ms, either result of the
      // first press is accepted. The second is never compared.
      expect([way, first, counts[0], counts[2]]).toEqual([way, first, first < 500 ? 0 : expect.anything(), 1]);
      await close.waitFor({ state: 'detached' });
    }
  }
});

test('when a pressed button disappears, the next one gets the focus, but not the second half of a double press', async () => {
  const page = await openShell();
  const pass = await stopTime(page);
  await page.evaluate(() => {
    const group = document.createElement('div');
    for (const name of ['one', 'two', 'three']) {
      const button = Object.assign(document.createElement('button'), { textContent: name });
      button.addEventListener('click', () => button.remove());
      group.append(button);
    }
    document.querySelector('main:not([inert])')?.append(group);
  });
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  await button('one').press('Enter');
  await expect.poll(() => focused(page)).toBe('two');
  // The clock stands still, so these presses come in the same moment as the one that removed the
  // first button. They must not press the button that has just got the focus.
  for (const key of ['Enter', ' ']) await page.keyboard.press(key);
  await pass(1000);
  expect(await focused(page)).toBe('two');
  await page.keyboard.press('Enter');
  await expect.poll(() => focused(page)).toBe('three');

  // A row that disappears by itself, for example because its list is drawn again, takes nobody anywhere.
  await button('two').waitFor({ state: 'detached' });
  // The copy takes the place of the focused row without any press. Two frames leave the shell time
  // to react, and it must leave the focus alone.
  await button('three').evaluate((three) => {
    three.before(three.cloneNode(true));
    three.remove();
    return new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve)));
  });
  expect(await page.evaluate(() => document.activeElement === document.body)).toBe(true);
});

test("the browser's Back button closes one level at a time, and then the app", async () => {
  const page = await openShell();
  const goBack = () => page.evaluate(() => history.back());
  await page.getByTestId('Home push').tap();
  await page.getByTestId('pushed modal').tap();
  // The level counts what is open: the tab, the pushed screen and the modal make three.
  await expect.poll(() => page.evaluate(() => history.state.level)).toBe(3);

  await goBack();
  await page.getByRole('heading', { name: 'pushed' }).waitFor();
  await goBack();
  await page.getByRole('heading', { name: 'Home' }).waitFor();
  // After a handler has taken a press, the history has a new entry for the next one.
  await page.evaluate(() => {
    // The handler removes itself and returns true, which tells the shell that the press is dealt
    // with. The tab therefore stays open this once.
    const handler = shell.BackHandler.addEventListener('hardwareBackPress', () => {
      shell.events.push('taken');
      handler.remove();
      return true;
    });
  });
  await expect.poll(() => page.evaluate(() => history.state.level)).toBe(1);
  await goBack();
  await expect.poll(() => events(page)).toContain('taken');
  // The state may be empty for a moment, until the new entry is there.
  await expect.poll(() => page.evaluate(() => history.state?.level)).toBe(1);

  // No handler is left, and nothing is open above the tab, so this press closes the app.
  await goBack();
  await page.getByText('Kelvo is closed').waitFor();
  await page.getByRole('button', { name: 'Open Kelvo' }).click();
  await page.getByRole('heading', { name: 'Home' }).waitFor();
});

test("the Back button also works in browsers that don't list the entries of their history", async () => {
  // The object has to go before the page's own scripts run, because they could have found it
  // already.
  const prepare = (page: Page) => page.addInitScript(() => Reflect.deleteProperty(window, 'navigation'));
  const page = await browser.open(pages.address('navigation-shell.html'), { prepare });
  const goBack = () => page.evaluate(() => history.back());
  // In these browsers, the level is 1 even while a modal is open above a pushed screen. Each press
  // of Back uses up that entry, so the test waits for the next one before it goes back again.
  const isReady = () => expect.poll(() => page.evaluate(() => history.state?.level)).toBe(1);
  await page.getByTestId('Home push').tap();
  await page.getByTestId('pushed modal').tap();
  await page.getByRole('heading', { name: 'modal' }).waitFor();
  await isReady();
  await goBack();
  await page.getByRole('heading', { name: 'pushed' }).waitFor();
  await isReady();
  await goBack();
  await page.getByRole('heading', { name: 'Home' }).waitFor();
  await isReady();
  await goBack();
  await page.getByText('Kelvo is closed').waitFor();
});

test('rows are redrawn after a change of language or theme, even if their props stay the same', async () => {
  const page = await openShell();
  await page.evaluate(() => shell.Navigation.push('Home', { component: { name: 'Rows', id: 'rows' } }));
  await page.getByText('Hello').waitFor();
  // Only the word changes, and the rows get no new props, so they have to be drawn again for
  // another reason than their props.
  await page.evaluate(() => shell.speak('Hallo'));
  await page.getByText('Hallo').waitFor();
});

test('a screen that fails shows the error, and people can go back or try again', async () => {
  const page = await openShell({ expected: /Out of paint/ });
  await page.evaluate(() => shell.Navigation.push('Home', { component: { name: 'Broken', id: 'broken' } }));
  await page.getByRole('alert').getByText('Out of paint').waitFor();
  await page.getByRole('button', { name: 'Back' }).click();
  await page.getByRole('heading', { name: 'Home' }).waitFor();

  await page.evaluate(() => shell.Navigation.push('Home', { component: { name: 'Broken', id: 'broken' } }));
  // The failing screen can be drawn once this is set. It is set after the push, so that the button
  // has an error to recover from.
  await page.evaluate(() => Object.assign(window, { paint: true }));
  await page.getByRole('button', { name: 'Try again' }).click();
  await page.getByText('Painted').waitFor();
});

test('a wide window shows a phone, with its keys beside it', async () => {
  const page = await browser.open(pages.address('navigation-shell.html'), { viewport: { width: 1200, height: 700 } });
  const phone = page.frameLocator('iframe');
  await phone.getByTestId('Home push').click();
  await phone.getByRole('heading', { name: 'pushed' }).waitFor();
  // This runs inside the frame, so it measures the phone and not the window. The phone is 40 px
  // lower than the window's 700.
  const size = await phone.locator('html').evaluate(() => [innerWidth, innerHeight]);
  expect(size).toEqual([390, 660]);
  // This button is found in the outer page, because a page's locators don't look into frames. It
  // closes the screen inside the frame.
  await page.getByRole('button', { name: 'Back' }).click();
  await phone.getByRole('heading', { name: 'Home' }).waitFor();
});

test('a window that is made wide later keeps the phone, and the screen that was open in it', async () => {
  // The window starts narrow, so the app runs in the page itself, and the locators below need no
  // frame.
  const page = await browser.open(pages.address('navigation-shell.html'), { hasTouch: false });
  await page.getByTestId('Home push').click();
  const screen = page.getByRole('heading', { name: 'pushed' }).locator('xpath=ancestor::*[@id="root"]');
  // In a low window, the phone begins at the top edge, and people scroll to the rest.
  for (const [height, y] of [
    [900, 28],
    [700, 0],
  ] as const) {
    await page.setViewportSize({ width: 1200, height });
    // The phone is 390 by 844 px and centred: (1200 - 390) / 2 is 405, and (900 - 844) / 2 is 28.
    // A height of 700 is less than the phone needs, so `y` is 0 and not negative.
    await expect.poll(() => screen.boundingBox()).toEqual({ x: 405, y, width: 390, height: 844 });
  }
});

/**
 * The basic controls, as the gallery shows them: buttons, rows, lists, texts, choices, forms and dialogs.
 */
import type { Locator, Page } from 'playwright-core';
import { describe, expect, test } from 'vitest';
import { openBrowser, servePages } from './support/browser';
import { pressInRow } from './support/press-in-row';
import { pressUntil } from './support/press-until';
import { drag, putFinger } from './support/touch';

const browser = openBrowser();
const pages = servePages();

/**
 * Opens the gallery on one control and waits for the first element with a test id, so that a test
 * can query the page straight away. An empty name leaves the page parameter without a value. The
 * type of the options is taken from browser.open, so it follows any change there.
 */
async function show(control: string, options?: Parameters<typeof browser.open>[1]): Promise<Page> {
  // The chosen function is taken off its object and called on its own, so neither open nor visit
  // may depend on "this".
  const open = options ? browser.open : browser.visit;
  const page = await open(pages.address(`../../gallery/?page=${control}`), options);
  await page.locator('[data-testid]').first().waitFor();
  return page;
}

/**
 * Gives a point in viewport pixels for fingers and mouse: a box at x 20 with width 100 gives 70.
 * Playwright returns null for an element that isn't visible, and the throw names that element
 * instead of letting a wrong point reach a gesture. The point is a snapshot and doesn't follow an
 * element that moves later.
 */
async function centre(element: Locator) {
  const box = await element.boundingBox();
  if (!box) throw new Error(`${element} can't be seen.`);
  return { x: box.x + box.width / 2, y: box.y + box.height / 2 };
}

test('all controls have a name for screen readers, and nothing is wider than a narrow phone', async () => {
  // No server answers the web view here.
  const page = await show('', { viewport: { width: 360, height: 740 }, expected: /ERR_CONNECTION_REFUSED/ });
  // The snapshot has one line per element, with the name in quotes after the role. A line such as
  // '- button:' or '- button [disabled]' matches, while '- button "Edit"' doesn't. The second
  // lookahead demands that the role ends there, so 'tablist' isn't taken for a 'tab'. The g flag
  // makes a failure list all the nameless controls.
  const nameless = /^\s*- (button|textbox|switch|checkbox|radio|tab|link)(?! ")(?=[ :]|$).*$/gm;
  const controls = await page.locator('body').ariaSnapshot();
  // An empty snapshot would have no nameless controls either. This line proves that there are
  // controls and that names are written in the form the pattern expects.
  expect(controls).toContain('- button "Scan QR code"');
  expect(controls.match(nameless)).toBeNull();

  const examples = page.locator('#root > *').first();
  // scrollWidth is never smaller than clientWidth, so the difference is 0 when everything fits,
  // and otherwise the number of pixels that stick out.
  expect(await examples.evaluate((list) => list.scrollWidth - list.clientWidth)).toBe(0);
});

describe('a press', () => {
  test('counts once when it is a double click, and works with keys', async () => {
    const page = await show('button');
    const button = page.getByTestId('counting');
    await button.dblclick();
    expect(await button.textContent()).toBe('Pressed 1 times');

    // Each poll presses the key again and then reads the label, so a press that wasn't counted is
    // repeated. Polling stops at the first match, which leaves the count ready for the next key.
    const press = async (key: string) => {
      await button.press(key);
      return button.textContent();
    };
    await expect.poll(() => press('Enter')).toBe('Pressed 2 times');
    await expect.poll(() => press(' ')).toBe('Pressed 3 times');
  });

  test('counts once when it is a double click and the app is busy after the first half', async () => {
    const page = await show('button');
    const button = page.getByTestId('counting');
    // The extra listener blocks the main thread for 800 ms in each click, so the second half of
    // the double click is handled long after it was sent. A button that compared the times of
    // handling would take it for a new press.
    await button.evaluate((element) =>
      element.addEventListener('click', () => {
        const end = performance.now() + 800;
        // The empty loop is needed: waiting with a timer would free the thread, and the second
        // click would be handled in time.
        while (performance.now() < end);
      }),
    );
    await button.dblclick();
    expect(await button.textContent()).toBe('Pressed 1 times');
  });

  test('does nothing while the button is busy', async () => {
    const page = await show('button');
    const button = page.getByTestId('busy');
    // Playwright's click waits for an enabled element, so a natively disabled button would make
    // this line time out. The busy button has to take the click and ignore it.
    await button.click();
    await button.press('Enter');
    expect(await button.getAttribute('aria-label')).toBe('Pressed 0 times');
  });

  test('reveals a hidden function when it comes three times in a row', async () => {
    const page = await show('dialog');
    const version = page.getByTestId('hidden');
    // Two presses are one short of the three needed, so the count must still be 0.
    await version.dblclick();
    expect(await version.textContent()).toContain('found 0 times');
    await pressInRow(version, 3);
    await expect.poll(() => version.textContent()).toContain('found 1 times');
  });
});

test('a label becomes smaller before one of its words is broken', async () => {
  const page = await show('button', { viewport: { width: 320, height: 740 } });
  // Returns, for each word of the label, the number of lines it is spread over. A word broken once
  // gives 2. Two whole words on separate lines still give [1, 1], because each is measured by
  // itself. The label must be the element's first text node.
  const linesOf = (label: string) =>
    page.getByText(label, { exact: true }).evaluate(({ firstChild }) => {
      const range = document.createRange();
      return [...(firstChild?.textContent ?? '').matchAll(/\S+/g)].map(({ index, 0: word }) => {
        range.setStart(firstChild as Node, index);
        range.setEnd(firstChild as Node, index + word.length);
        // A range has at least one rectangle for each line it touches. The set merges those with
        // the same top, so its size is the number of lines.
        return new Set([...range.getClientRects()].map(({ top }) => top)).size;
      });
    });
  await expect.poll(() => linesOf('Поделиться')).toEqual([1]);
  await expect.poll(() => linesOf('Zwischenablage öffnen')).toEqual([1, 1]);
});

describe('rows', () => {
  test('a long amount and its currency shrink before they cover the name', async () => {
    const page = await show('events-list', { viewport: { width: 360, height: 740 } });
    const amount = page.getByText('9,999,999,999,999,999', { exact: true });
    const name = page.getByText('rKx82mT', { exact: false });
    // Measures from the right edge of the name to the left edge of the amount. A name at 60 with
    // width 100 and an amount at 170 give 10, and an overlap gives a negative number. NaN for an
    // unseen text fails the comparison, so the poll goes on.
    const gap = async () => {
      const [one, other] = [await amount.boundingBox(), await name.boundingBox()];
      return one && other ? one.x - other.x - other.width : Number.NaN;
    };
    await expect.poll(gap).toBeGreaterThanOrEqual(0);

    const size = (text: Locator) => text.evaluate((element) => Number.parseFloat(getComputedStyle(element).fontSize));
    // The currency's font size as a part of the amount's. If 16 and 12 pixels shrink to 12 and 9,
    // the share stays 0.75; if the amount shrank alone, it would rise to 1.
    const share = async (text: string, currency: string) =>
      (await size(page.getByText(currency))) / (await size(page.getByText(text, { exact: true })));
    // The row with a short amount gives the reference. The long one may differ from it by less
    // than 0.05.
    const usual = await share('-18.4', 'USD');
    await expect.poll(() => share('9,999,999,999,999,999', 'RiverCertificates')).toBeCloseTo(usual, 1);
  });

  test("a press on something inside a row doesn't press the row, and a switch stands at the end of its row", async () => {
    const page = await show('token-list');
    const row = page.getByTestId('PLUM');
    await page.getByTestId('PLUM amount').click();
    expect(await page.getByTestId('PLUM amount').textContent()).toBe('1,200,000.25');
    expect(await row.getAttribute('aria-current')).not.toBe('true');
    // The same attribute must change when the row itself gets the key, which shows that the check
    // before it could have failed.
    await row.press(' ');
    expect(await row.getAttribute('aria-current')).toBe('true');

    const settings = await show('settings-list');
    const label = await settings.getByText('Haptic feedback').boundingBox();
    // The check below needs a page 390 pixels wide. A switch at 322 with width 52 leaves 16 on the
    // right, which must match a label that begins at 16, to within half a pixel.
    const toggle = await settings.getByRole('switch', { name: 'Haptic feedback' }).boundingBox();
    // The switch ends as far from the right edge as the label begins from the left one.
    expect(390 - (toggle?.x ?? 0) - (toggle?.width ?? 0)).toBeCloseTo(label?.x ?? 0, 0);
  });

  test('a light button has another colour than the card beneath it', async () => {
    const page = await show('cards');
    const ground = (element: Locator) => element.evaluate((node) => getComputedStyle(node).backgroundColor);
    const button = page.getByRole('button', { name: 'Edit', exact: true }).first();
    expect(await ground(button)).not.toBe(await ground(page.getByTestId('card').first()));
  });
});

describe('the sortable list', () => {
  // Lists the rows that are in the document by their place on the screen. Their order in the
  // document may differ from what the user sees, so it isn't used.
  const names = (page: Page) =>
    page.getByTestId('tokens').evaluate((list) => {
      const rows = [...list.querySelectorAll('[role=button]')];
      const top = (row: Element) => row.getBoundingClientRect().top;
      return rows.sort((one, other) => top(one) - top(other)).map((row) => row.textContent);
    });
  // The exact match matters: without it, 'Token 1' would also find 'Token 10'.
  const row = (page: Page, name: string) => page.getByTestId('tokens').getByRole('button', { name, exact: true });
  const scrolled = (page: Page) => page.getByTestId('tokens').evaluate((list) => list.scrollTop);

  // Puts a finger on a row and returns once the shadow on the row's parent shows that the row is
  // picked up. Moving earlier could scroll the list instead. The finger is still down afterwards,
  // so the caller has to lift it.
  async function hold(page: Page, name: string) {
    const token = row(page, name);
    const finger = await putFinger(page, await centre(token));
    const shadow = () => token.evaluate((button) => getComputedStyle(button.parentElement as Element).boxShadow);
    await expect.poll(shadow).not.toBe('none');
    return finger;
  }

  test('draws only some of its rows, and reports the row that is tapped', async () => {
    const page = await show('sortable-flat-list');
    await page.getByTestId('tokens').evaluate((list) => {
      // This is 30,000 pixels down, so Token 502 can be tapped only if rows are drawn as the list
      // scrolls.
      list.scrollTop = 60 * 500;
    });
    await row(page, 'Token 502').tap();
    await expect.poll(() => page.getByTestId('chosen').textContent()).toBe('Token 502');
    expect((await names(page)).length).toBeLessThan(40);
  });

  test('lets a finger drag a row after a long press, and scroll without one', async () => {
    const page = await show('sortable-flat-list');
    await page.getByText('Change the order').tap();
    // Both places are measured before the drag, because the rows move during it.
    const [first, third] = [await centre(row(page, 'Token 0')), await centre(row(page, 'Token 2'))];

    const finger = await hold(page, 'Token 0');
    await finger.moveTo(third);
    await finger.lift();
    await expect
      .poll(async () => (await names(page)).slice(0, 4))
      .toEqual(['Token 1', 'Token 2', 'Token 0', 'Token 3']);
    // The drag must neither scroll the list nor count as a tap on the row.
    expect(await scrolled(page)).toBe(0);
    expect(await page.getByTestId('chosen').textContent()).toBe('Nothing chosen');

    // On a busy machine, the finger may rest before it moves. That is a long press, so the next attempt scrolls.
    await expect.poll(() => drag(page, third, first).then(() => scrolled(page))).toBeGreaterThan(50);
  });

  test('lets the mouse drag a row by its grip without a long press', async () => {
    const page = await show('sortable-flat-list');
    await page.getByText('Change the order').click();
    const [from, to] = [await centre(row(page, 'Token 2')), await centre(row(page, 'Token 0'))];
    const grip = (await row(page, 'Token 2').boundingBox())?.width ?? 0;
    // Despite its name, grip holds the width of the whole row. Half of it added to the centre
    // gives the right edge, and the point lies 5 pixels inside: a centre of 195 and a width of 358
    // give 369.
    const x = from.x + grip / 2 - 5;
    await page.mouse.move(x, from.y);
    await page.mouse.down();
    // The steps send several moves on the way instead of a single jump.
    await page.mouse.move(x, to.y, { steps: 5 });
    await page.mouse.up();
    await expect.poll(async () => (await names(page)).slice(0, 3)).toEqual(['Token 2', 'Token 0', 'Token 1']);
  });

  test('scrolls while a row is held at its lower edge', async () => {
    const page = await show('sortable-flat-list');
    await page.getByText('Change the order').tap();
    const finger = await hold(page, 'Token 1');
    const list = await page.getByTestId('tokens').boundingBox();
    // The finger moves just once, to the lower edge of the list, and then rests. The scrolling has
    // to continue without further moves.
    await finger.moveTo({ x: 200, y: (list?.y ?? 0) + (list?.height ?? 0) });
    await expect.poll(() => scrolled(page), { timeout: 5000 }).toBeGreaterThan(200);
    await finger.lift();
    const place = async () => (await names(page)).indexOf('Token 1');
    // A row that isn't drawn gives -1 and fails here too. The index counts drawn rows only.
    await expect.poll(place).toBeGreaterThan(9);
  });

  test('moves the focused row with the arrow keys', async () => {
    const page = await show('sortable-flat-list');
    await page.getByText('Change the order').click();
    const token = row(page, 'Token 1');
    await token.focus();
    // Token 1 goes from index 1 to 2, to 3 and back to 2. Each key goes to whatever has the focus,
    // so the row must keep it while it moves.
    for (const key of ['ArrowDown', 'ArrowDown', 'ArrowUp']) await page.keyboard.press(key);
    await expect
      .poll(async () => (await names(page)).slice(0, 4))
      .toEqual(['Token 0', 'Token 2', 'Token 1', 'Token 3']);
    expect(await token.evaluate((button) => button === document.activeElement)).toBe(true);
  });
});

describe('a search', () => {
  test('can be cleared as soon as there is text again', async () => {
    // Motion is allowed here, so that text can come back while the clear button is still
    // disappearing.
    const page = await show('text-input', { reducedMotion: 'no-preference' });
    const bar = page.getByTestId('Search');
    const field = bar.getByRole('textbox');
    const clear = bar.getByRole('button', { name: 'Clear search' });
    await field.pressSequentially('ann');
    await clear.click();
    // The focus has stayed in the field.
    await page.keyboard.type('b');
    expect(await field.inputValue()).toBe('b');
    const opacity = () => clear.evaluate((button) => getComputedStyle(button.parentElement as Element).opacity);
    await expect.poll(opacity).toBe('1');

    await field.press('Backspace');
    // Waits until the button has left the document; being transparent wouldn't be enough.
    await clear.waitFor({ state: 'detached' });
  });
});

test('a long text can be opened and closed, and a short one has no button', async () => {
  const page = await show('progress');
  const text = page.getByTestId('A long text');
  const height = async () => (await text.boundingBox())?.height ?? 0;
  const button = (name: string) => text.getByRole('button', { name });
  await button('Read more').waitFor();
  const closed = await height();
  await button('Read more').click();
  await expect.poll(height).toBeGreaterThan(closed);
  const open = await height();
  await pressUntil(button('Read less'), button('Read more'));
  await expect.poll(height).toBeLessThan(open);
  const fitting = page.getByTestId('A text that fits').getByRole('button');
  // count() doesn't wait, so this reads the page as it is now. By this time the long text has
  // already been measured, opened and closed.
  expect(await fitting.count()).toBe(0);
  // On a narrower screen the same text needs more lines.
  await page.setViewportSize({ width: 150, height: 740 });
  await fitting.waitFor();
});

test('choices tell screen readers their state, and can be changed with keys', async () => {
  const page = await show('choices');
  const risky = page.getByRole('radio', { name: 'Fast onboarding (risky)' });
  await risky.press(' ');
  // The list must have exactly one entry, so a second checked radio would fail. Checked radios
  // that are disabled are left out, as the user can't change them.
  expect(await page.getByRole('radio', { checked: true, disabled: false }).allTextContents()).toEqual([
    expect.stringContaining('risky'),
  ]);
  await page.getByTestId('check').press(' ');
  expect(await page.getByTestId('check').getAttribute('aria-checked')).toBe('true');
  await page.getByRole('tab', { name: 'Planned' }).press('Enter');
  expect(await page.getByRole('tab', { selected: true }).textContent()).toBe('Planned');
  // The row has more tabs than fit. It scrolls to both edges of the screen, with the usual margin at its ends.
  const [first, list] = [page.getByRole('tab').first(), page.getByRole('tablist')];
  const left = async (place: Locator) => (await place.boundingBox())?.x ?? 0;
  expect((await left(first)) - (await left(list))).toBeGreaterThanOrEqual(10);
});

test('controls take the colours of a new theme, even if their props stay the same', async () => {
  const page = await show('theme');
  const color = () => page.getByTestId('follower').evaluate((button) => getComputedStyle(button).backgroundColor);
  const before = await color();
  await page.getByRole('radio', { name: 'royal' }).click();
  await expect.poll(color).not.toBe(before);
});

test('the focused field stays above the keyboard', async () => {
  const page = await show('form', {
    // The script has to be registered before the page loads, so that the app already finds the
    // replaced keyboard when its own code starts.
    prepare: (blank) =>
      blank.addInitScript(() => {
        const keyboard = Object.assign(new EventTarget(), { boundingRect: { height: 0 } });
        // navigator.virtualKeyboard is read-only, so an assignment wouldn't replace it. Defining a
        // property on navigator itself hides the built-in one.
        Object.defineProperty(navigator, 'virtualKeyboard', { value: keyboard });
      }),
  });
  // The new height is set before the event is sent, because listeners read boundingRect when they
  // are told of the change.
  const setKeyboard = (height: number) =>
    page.evaluate((pixels) => {
      const { virtualKeyboard } = navigator as unknown as { virtualKeyboard: EventTarget & { boundingRect: object } };
      virtualKeyboard.boundingRect = { height: pixels };
      virtualKeyboard.dispatchEvent(new Event('geometrychange'));
    }, height);
  const bottom = async (label: string) => {
    const box = await page.getByRole('textbox', { name: label }).boundingBox();
    return box ? box.y + box.height : 0;
  };

  // Measures the parent of the form, which is the space the form is shown in. It must return to
  // exactly this height once the keyboard has gone.
  const view = async () => (await page.getByTestId('form').locator('..').boundingBox())?.height;
  const whole = await view();
  await page.getByRole('textbox', { name: 'Reference' }).tap();
  await setKeyboard(320);
  // On a screen 844 pixels high, a keyboard of 320 begins at 524, so the field must end above
  // that.
  await expect.poll(() => bottom('Reference')).toBeLessThan(844 - 320);
  // The keyboard is already open and sends no new event, so the change of focus alone must bring
  // this field into view.
  await page.getByRole('textbox', { name: 'Memo' }).focus();
  await expect.poll(() => bottom('Memo')).toBeLessThan(844 - 320);
  await setKeyboard(0);
  await expect.poll(view).toBe(whole);
});

test('a sign below the text shows that a page continues, and disappears at the end', async () => {
  const page = await show('form', { viewport: { width: 390, height: 640 } });
  const sign = page.getByTestId('more-below');
  // The space between the end of the content and the top of the sign; 0 means that they touch. If
  // either has no box, the result is null, which doesn't pass for 0.
  const distance = async () => {
    const [content, below] = [await page.getByTestId('form').boundingBox(), await sign.boundingBox()];
    return content && below && below.y - (content.y + content.height);
  };
  await expect.poll(distance).toBe(0);
  await sign.click();
  // Counts what is inside the sign, so its outer element may stay in the page as long as it is
  // empty.
  await expect.poll(() => sign.locator('*').count()).toBe(0);
  // A trial click makes all of Playwright's checks without clicking. It fails if something still
  // covers the last field.
  await page.getByRole('textbox', { name: 'Memo' }).click({ trial: true });
});

test('a dialog reports only once that it has closed', async () => {
  const page = await show('dialog');
  // The second click arrives when the dialog may already be closing, and it must not be reported
  // as another close.
  await page.getByRole('dialog').getByRole('button', { name: 'Close' }).dblclick();
  await page.getByText('Open', { exact: true }).waitFor();
  await expect.poll(() => page.getByTestId('A dialog').textContent()).toContain('closed 1 times');
});

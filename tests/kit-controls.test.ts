/**
 * The controls for secrets, amounts and signatures, and those that show web pages, as the gallery shows them.
 */
import type { Page } from 'playwright-core';
import { describe, expect, test } from 'vitest';
import { bridgeScript } from '#/platform/web-view/bridge-script';
import { openBrowser, servePages } from './support/browser';
import { drag, type Point, putFinger } from './support/touch';

const browser = openBrowser();
const pages = servePages();

/**
 * The name goes into the address as it stands, so callers can add more parameters to it, as in
 * 'amount-input&separator=,'. Options switch from visit to open. The page is handed out once an
 * element with a test id is visible, so a test can look for its control at once.
 */
async function show(control: string, options?: Parameters<typeof browser.open>[1]): Promise<Page> {
  const open = options ? browser.open : browser.visit;
  const page = await open(pages.address(`../../gallery/?page=${control}`), options);
  await page.locator('[data-testid]').first().waitFor();
  return page;
}

const report = (page: Page) => page.getByTestId('report');

/**
 * Touches and mouse presses need coordinates, not elements. A hidden element has no box, so this
 * throws an error that names it, instead of letting a test press at a wrong place.
 */
async function centre(page: Page, testId: string) {
  const box = await page.getByTestId(testId).first().boundingBox();
  if (!box) throw new Error(`${testId} can't be seen.`);
  return { x: box.x + box.width / 2, y: box.y + box.height / 2 };
}

describe('the slide', () => {
  // The second and third rows each change one thing about the first: half the distance, or a touch
  // that is cancelled instead of lifted. Either change must be enough to leave out "accepted".
  test.each([
    ['moved to the end', 300, 'touchEnd', 'taken, let go, accepted'],
    ['let go half-way', 150, 'touchEnd', 'taken, let go'],
    ['interrupted at the end', 300, 'touchCancel', 'taken, let go'],
  ] as const)('reports what happens when it is %s', async (_, distance, end, reported) => {
    const page = await show('swipe-button');
    const thumb = await centre(page, 'thumb');

    const finger = await putFinger(page, thumb);
    // Only x changes, so the finger runs along the track. The distance counts from the centre of
    // the thumb, where the finger was put down.
    await finger.moveTo({ ...thumb, x: thumb.x + distance });
    await finger.lift(end);
    await expect.poll(() => report(page).textContent()).toBe(reported);
    // The thumb returns, and nothing more is reported.
    await expect.poll(async () => (await centre(page, 'thumb')).x, { timeout: 3000 }).toBe(thumb.x);
    expect(await report(page).textContent()).toBe(reported);
  });

  test('can be caught in the empty space around its track, but not further up, where a field may be', async () => {
    const page = await show('swipe-button');
    const thumb = await centre(page, 'thumb');
    // The start is an offset from the resting thumb, but the end is the same for each start: 300
    // pixels to the right, at the height of the thumb. From { x: 0, y: -50 } the finger therefore
    // also moves down 50 pixels on its way.
    const dragFrom = ({ x, y }: Point) =>
      drag(page, { x: thumb.x + x, y: thumb.y + y }, { ...thumb, x: thumb.x + 300 });
    // This drag starts too far up and must do nothing. The proof comes in the loop: the report
    // must then hold exactly one group, and a drag caught here would have added another.
    await dragFrom({ x: 0, y: -50 });
    for (const [index, start] of [
      { x: -35, y: 0 },
      { x: 0, y: -38 },
    ].entries()) {
      await dragFrom(start);
      // The report grows with each drag. Index 0 expects one group of three words, index 1 expects
      // the same group twice.
      const reported = Array(index + 1).fill('taken, let go, accepted');
      await expect.poll(() => report(page).textContent()).toBe(reported.join(', '));
      // The next start is calculated from the resting place of the thumb, so the thumb must be
      // back before the next drag.
      await expect.poll(async () => (await centre(page, 'thumb')).x).toBe(thumb.x);
    }
  });

  test('is not accepted if the control was disabled meanwhile', async () => {
    const page = await show('swipe-button');
    const thumb = await centre(page, 'thumb');

    const finger = await putFinger(page, thumb);
    await finger.moveTo({ ...thumb, x: thumb.x + 300 });
    // The clicks are sent as events, so neither the mouse nor a second touch gets in the way of
    // the finger, which still holds the thumb at the end of the track.
    await report(page).dispatchEvent('click');
    await report(page).dispatchEvent('click');
    await finger.lift();
    await expect.poll(() => report(page).textContent()).toBe('taken, let go');
  });

  test('begins at the start again after work that has interrupted the way back of the thumb', async () => {
    const page = await show('swipe-button');
    const thumb = await centre(page, 'thumb');
    await page.clock.install();
    // From here on, time in the page moves only when runFor moves it. The clock can't be set back,
    // so the target lies a minute ahead of now.
    await page.clock.pauseAt(Date.now() + 60_000);
    await drag(page, thumb, { ...thumb, x: thumb.x + 300 });
    await expect.poll(() => report(page).textContent()).toContain('accepted');
    // This stops in the middle of the way back. The check below makes sure of it: a thumb that was
    // already home would leave nothing to interrupt.
    await page.clock.runFor(1600);
    expect((await centre(page, 'thumb')).x).toBeGreaterThan(thumb.x + 20);

    // The first click takes the thumb out of the page, the second brings it back. Waiting for each
    // change keeps the two from falling together.
    await page.getByTestId('work').dispatchEvent('click');
    await page.getByTestId('thumb').waitFor({ state: 'detached' });
    await page.getByTestId('work').dispatchEvent('click');
    await page.getByTestId('thumb').waitFor();
    // Any movement left over from before the work gets three more seconds to show itself. The
    // thumb must then stand exactly where it began.
    await page.clock.runFor(3000);
    expect((await centre(page, 'thumb')).x).toBe(thumb.x);
  });

  test('is a button for people who use keys, and a double click counts once', async () => {
    const page = await show('swipe-button');
    await page.keyboard.press('Tab');
    const button = page.getByRole('button', { name: 'Accept', exact: true });
    await button.dblclick();
    expect(await report(page).textContent()).toBe('accepted');

    // Each try of the poll presses the key again, so it gets past a time in which the control
    // ignores presses. A press that counted twice would jump to three entries, and the poll would
    // never match.
    const pressEnter = async () => {
      await button.press('Enter');
      return report(page).textContent();
    };
    await expect.poll(pressEnter).toBe('accepted, accepted');
  });
});

describe('the passcode', () => {
  // This is how many digits are entered, not which ones. It is read from an attribute, so it is a
  // string or null.
  const digits = (page: Page) => page.getByRole('meter').first().getAttribute('aria-valuenow');

  test('can be typed with two fingers that overlap', async () => {
    const page = await show('secure-pin-input');
    for (const key of [1, 1, 2, 2]) await page.getByTestId(`${key}-key`).first().tap();
    await expect.poll(() => digits(page)).toBe('4');

    // The ids tell the browser which finger is which. With the same id, the second touch would
    // pass for the first one.
    const left = { ...(await centre(page, '4-key')), id: 0 };
    const right = { ...(await centre(page, '6-key')), id: 1 };
    const glass = await page.context().newCDPSession(page);
    const touch = (type: 'touchStart' | 'touchEnd', touchPoints: Point[]) =>
      glass.send('Input.dispatchTouchEvent', { type, touchPoints });
    // The 6 goes down while the 4 is still held, and fingers are lifted only after that. Both
    // presses must count, in the order in which they began: 1122 becomes 112246, which has six
    // digits and ends in 6.
    await touch('touchStart', [left]);
    await touch('touchStart', [left, right]);
    await touch('touchEnd', [right]);
    await touch('touchEnd', []);
    await expect.poll(() => report(page).textContent()).toBe('6 digits, the last one 6');
  });

  test('gets digits from a keyboard, but not those of another field, and leaves no trace in the page', async () => {
    const page = await show('secure-pin-input');
    // This is a 7 from an Arabic keyboard.
    await page.evaluate(() => document.dispatchEvent(new KeyboardEvent('keydown', { key: '٧' })));
    // After the 7, this makes 739. Backspace takes the 9 away, and "15" makes 7315, so four digits
    // are left.
    await page.keyboard.type('39');
    await page.keyboard.press('Backspace');
    await page.keyboard.type('15');
    expect(await digits(page)).toBe('4');

    // Filling the field sends no keys, but the press after it does, and such a key event also
    // rises to the document, where the passcode got its 7 above. The count must stay at 4.
    await page.getByTestId('field').fill('99');
    await page.getByTestId('field').press('9');
    expect(await digits(page)).toBe('4');
    // The content is the page written out as HTML, so digits kept in a text or an attribute would
    // show up here.
    expect(await page.content()).not.toContain('7315');

    // The mouse button stays down until the count is 0. All four digits must therefore go while
    // the key is held, not when it is let go.
    await page.getByTestId('x-key').first().hover();
    await page.mouse.down();
    await expect.poll(() => digits(page)).toBe('0');
    await page.mouse.up();

    // The return key must not press the key again that was clicked last.
    await page.getByTestId('8-key').first().click();
    // The count was 0 before the click on the 8. If the return key pressed that key once more,
    // there would be two digits.
    await page.keyboard.press('Enter');
    expect(await digits(page)).toBe('1');
  });
});

describe('the bottom sheet', () => {
  // The button only has to be in the page, not in its final place. Tests thus get the sheet while
  // it may still be rising, and those that need it in place wait for that themselves.
  const open = async () => {
    const page = await show('action-panel');
    await page.getByTestId('open').tap();
    await page.getByTestId('close').waitFor({ state: 'attached' });
    return page;
  };
  const settled = (page: Page) => expect.poll(async () => (await centre(page, 'close')).y).toBeLessThan(844);

  test('scrolls its list, and a drag closes it once', async () => {
    const page = await open();
    await settled(page);
    const list = await centre(page, 'list');
    // The finger moves up by 60 pixels. A browser uses up a little of that before it begins to
    // scroll, so more than 30 is enough to show that the list followed.
    await drag(page, list, { ...list, y: list.y - 60 });
    await expect.poll(() => page.getByTestId('list').evaluate((element) => element.scrollTop)).toBeGreaterThan(30);
    expect(await report(page).textContent()).toBe('Closed 0 times');

    // This drag goes 350 pixels down. The report counts each closing, so a drag that closed the
    // sheet twice would end at 2.
    await drag(page, { x: 195, y: 450 }, { x: 195, y: 800 });
    await expect.poll(() => report(page).textContent()).toBe('Closed 1 times');
  });

  test('stays in place when the browser scrolls to its button while it rises', async () => {
    const page = await open();
    // The browser may scroll any ancestor to bring the button into view, even one whose overflow
    // is hidden. That would shift the content inside the panel, on top of the movement of the
    // panel itself.
    await page.getByTestId('close').evaluate((button) => button.scrollIntoView());
    expect(await page.getByTestId('panel').evaluate(({ scrollTop }) => scrollTop)).toBe(0);
  });

  test('stays open when people press where it is going to be', async () => {
    const page = await show('action-panel');
    // All of this runs inside the page, because the press has to come in the first frames after
    // the panel appears. Separate calls from the test could come too late.
    await page.getByTestId('open').evaluate(async (button) => {
      (button as HTMLElement).click();
      while (!document.querySelector('[data-testid="panel"]')) await new Promise(requestAnimationFrame);
      const press = new MouseEvent('click', { bubbles: true, clientX: 195, clientY: 500 });
      // The sheet isn't at this point yet, so the press lands on whatever lies there now. It must
      // not be taken for a press beside an open sheet.
      const beside = document.elementFromPoint(195, 500) as HTMLElement;
      beside.dispatchEvent(press);
      // After a real click, this has the focus, so the return key presses it.
      (beside.closest('[tabindex]') as HTMLElement).focus();
    });
    await page.keyboard.press('Enter');
    await settled(page);
    expect(await report(page).textContent()).toBe('Closed 0 times');
  });

  // These begin while the sheet may still be rising, and some go on while it closes. The count
  // must end at 1, though the second click of a double click can meet a sheet that is already on
  // its way out.
  test.each([
    ['a tap beside it while it still rises', (page: Page) => page.touchscreen.tap(195, 100)],
    ['the back key', (page: Page) => page.keyboard.press('Escape')],
    ['a double click on its button', (page: Page) => page.getByTestId('close').dblclick()],
  ])('is closed only once by %s', async (_, close) => {
    const page = await open();
    await close(page);
    await expect.poll(() => report(page).textContent()).toBe('Closed 1 times');
  });
});

describe('an amount', () => {
  test('is typed with the separator of the phone, and reported exactly', async () => {
    const page = await show('amount-input&separator=,');
    const field = page.getByTestId('Native');
    // The first 0 is dropped, the typed point becomes the comma of the phone, and the decimals end
    // after the sixth: .12345678 becomes ,123456.
    await field.pressSequentially('099999999999.12345678');
    expect(await field.inputValue()).toBe('99999999999,123456');
    // The report has a point whatever the phone uses. It is compared as text, so a rounded last
    // digit or a lost zero would be noticed.
    const reported = () => page.getByTestId('Native report').textContent();
    expect(await reported()).toBe('99999999999.123456');

    // The new text replaces the selected text.
    await field.selectText();
    // The text arrives in one piece, as when it is pasted. It has both signs, so the point can
    // only separate thousands: 1.000,50 is reported as 1000.50, with its last zero.
    await page.keyboard.insertText('1.000,50');
    expect(await reported()).toBe('1000.50');

    await field.selectText();
    // With a comma as the separator, 1.000 may still mean one or one thousand. The amount reported
    // before is taken back rather than guessed. The comma typed next settles it, as 1.000,5 can
    // only be 1000.5.
    await page.keyboard.type('1.000');
    await page.getByRole('alert').getByText('1.000 can be read in two ways').waitFor();
    expect(await reported()).toBe('Nothing yet');
    await page.keyboard.type(',5');
    expect(await reported()).toBe('1000.5');
    // Leaving the field rewrites the text without the point for thousands, so that it can be read
    // in one way only.
    await field.blur();
    expect(await field.inputValue()).toBe('1000,5');
  });

  test('can be typed with a Japanese input method', async () => {
    const page = await show('amount-input');
    const field = page.getByTestId('Native');
    await field.focus();
    const input = await page.context().newCDPSession(page);
    for (const text of ['１', '１。', '１。５']) {
      // While the text is being composed, the field must keep it exactly as the input method wrote
      // it. Rewriting it here would disturb the composition.
      await input.send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length });
      await expect.poll(() => field.inputValue()).toBe(text);
    }
    // This ends the composition. Only now do the wide digits and the Japanese full stop become
    // 1.5.
    await input.send('Input.insertText', { text: '１。５' });
    await expect.poll(() => field.inputValue()).toBe('1.5');
    await expect.poll(() => page.getByTestId('Native report').textContent()).toBe('1.5');
  });

  test('shows its full value after a tap, but not while it is hidden', async () => {
    const page = await show('amount-text');
    const large = page.getByTestId('123456.789');
    await large.tap();
    await expect.poll(() => large.textContent()).toBe('123,456.789');

    await page.getByTestId('hidden').tap();
    expect(await page.getByRole('dialog').count()).toBe(0);
  });

  test('has its sign before its digits, even if the sign is written from right to left', async () => {
    const page = await show('amount-text');
    // The order of the letters in the text says nothing about where they are drawn, because text
    // from right to left is reordered on the screen. So the place of each letter is measured.
    const { sign, digits } = await page.getByTestId('shekels').evaluate(({ firstChild: text }) => {
      const placeOf = (letter: number) => {
        const range = document.createRange();
        range.setStart(text as Text, letter);
        range.setEnd(text as Text, letter + 1);
        return range.getBoundingClientRect().left;
      };
      // The sign is the first letter of the text. The first digit is searched for, because other
      // letters may stand between them.
      return { sign: placeOf(0), digits: placeOf(text?.textContent?.search(/\d/) ?? 0) };
    });
    expect(sign).toBeLessThan(digits);
  });
});

test('a passphrase is rated, can be shown, and leaves no trace in the page', async () => {
  const page = await show('password-input');
  const field = page.getByTestId('passphrase');
  await field.pressSequentially('aB3,xZ7!');
  expect(await report(page).textContent()).toBe('Good enough');
  const type = () => field.evaluate((element) => (element as HTMLInputElement).type);
  expect(await type()).toBe('password');
  await page.getByRole('switch').first().tap();
  await expect.poll(type).toBe('text');
  // Chromium stores the text of all other visible fields, to restore the page after a crash.
  expect(await field.getAttribute('autocomplete')).toBe('off');
  // Nothing puts the focus back into the field here. The 9 arrives at the end only if the switch
  // has left the focus and the cursor where they were.
  await page.keyboard.type('9');
  expect(await field.inputValue()).toBe('aB3,xZ7!9');
  // What people type is a property of the field and not part of the HTML, unless the control
  // writes it into an attribute or a text.
  expect(await page.content()).not.toContain('aB3,xZ7!');
});

/**
 * The tests type with the keyboard of the page, which writes to whatever has the focus. Without
 * this wait, the first keys could be lost.
 */
async function showPath(): Promise<Page> {
  const page = await show('derivation-path-input');
  // The field of the first level gets the focus a moment later.
  await expect.poll(() => page.evaluate(() => document.activeElement?.ariaLabel)).toBe('Account');
  return page;
}

test('a derivation path can be typed level by level', async () => {
  const page = await showPath();
  // People type on without waiting for the field of the next level.
  await page.keyboard.type('1a2\n3');
  // The text typed above gives 12 in the first level, without the letter, and 3 in the second. The
  // first Backspace deletes the 3. The second finds an empty field and only goes back, so the 4
  // makes 124 and not 14.
  await page.keyboard.press('Backspace');
  await page.keyboard.press('Backspace');
  await page.keyboard.type('4');
  await expect.poll(() => report(page).textContent()).toBe('124//');
  // The sign for a hardened level isn't kept as text, and each "/" moves on to the next field.
  await page.keyboard.type("'/5/6");
  await expect.poll(() => report(page).textContent()).toBe('124/5/6');
  // A text with signs in it is refused. The digits around a sign must not be joined to one number.
  await page.keyboard.press('Control+A');
  // Joined, the digits would give 35. The text has two levels and doesn't begin with a "/", and
  // the report must keep the last good path.
  await page.keyboard.insertText("3'/5");
  await page.getByText('The path must look like this').waitFor();
  expect(await report(page).textContent()).toBe('124/5/6');

  // One level alone, copied with its sign.
  await page.getByLabel('Account').focus();
  await page.keyboard.press('Control+A');
  await page.keyboard.insertText("307'");
  await expect.poll(() => report(page).textContent()).toBe('307/5/6');
  // A letter replaces the selected digits by nothing. It is no pasted path, so there is no message.
  await page.keyboard.press('ArrowLeft');
  await page.keyboard.press('Shift+ArrowLeft');
  await page.keyboard.type('x');
  await expect.poll(() => report(page).textContent()).toBe('37/5/6');
  expect(await page.getByText('The path must look like this').count()).toBe(0);
});

// Both rows type the same paths. The first sends key events, the second only changes the text, so
// the control can't rely on the names of keys.
test.each([
  ['', (page: Page, path: string) => page.keyboard.type(path)],
  [
    ' on a phone whose keyboard does not name its keys',
    async (page: Page, path: string) => {
      for (const sign of path) await page.keyboard.insertText(sign);
    },
  ],
])('a derivation path can be typed as other wallets write it%s, and replaces the one before', async (_, type) => {
  const page = await showPath();
  // The paths follow each other on the same page, and the last one builds on the one before: "/2/"
  // keeps 44 and 144 and replaces the middle level alone. In "44/1/144/" the 44 has no sign, so it
  // is the account and not the start of a full path.
  for (const [path, expected] of [
    // People may leave a level empty.
    ['/1/5', '/1/5'],
    ["m/44'/144'/1'/0/2", '1/0/2'],
    ["44'/144'/3'/0/4", '3/0/4'],
    // An account may have the number of a fixed level.
    ['44/1/144/', '44/1/144'],
    // A "/" leaves the selected digits as they are.
    ['/2/', '44/2/144'],
  ] as const) {
    await page.getByLabel('Account').focus();
    await page.keyboard.press('Control+A');
    await type(page, path);
    await expect.poll(() => report(page).textContent()).toBe(expected);
  }
});

// These have a wrong fixed level, such as 60 in place of 144, or the wrong number of levels. Typed
// key by key, their beginnings can look like a good path, so nothing may be reported too early:
// "//" stands for three empty levels.
test.each(["m/0'/0/5", "m/44'/60'/0'/0/0", 'm/5', "44'/60'/0'/0/0", '0/0/0/5'])(
  'the path %s, typed key by key, is refused and not read as another one',
  async (path) => {
    const page = await showPath();
    await page.keyboard.type(path);
    await page.getByText('The path must look like this').waitFor();
    expect(await report(page).textContent()).toBe('//');
  },
);

test('a derivation path can be pasted as other wallets write it, and a wrong one is refused with a message', async () => {
  const page = await showPath();
  // The path goes into the last field, in one piece. It must still fill the levels before that
  // field.
  const paste = async (path: string) => {
    await page.getByLabel('Index').focus();
    await page.keyboard.press('Control+A');
    await page.keyboard.insertText(path);
  };
  // Other wallets mark hardened levels with curly signs, h or H, and some add spaces or a capital
  // M. A path that ends at the account empties the other two levels: after 5/0/3, the account 6
  // alone gives "6//".
  for (const [path, expected] of [
    ["m/44'/144'/1'/0/7", '1/0/7'],
    ["44'/144'/2'/0/0", '2/0/0'],
    ['m/44’/144’/3’/0/1', '3/0/1'],
    ['M/44h/144H/4h/1/2', '4/1/2'],
    [" m / 44' / 144' / 5' / 0 / 3 ", '5/0/3'],
    ["m/44'/144'/6'", '6//'],
    ["7'/0/4", '7/0/4'],
  ] as const) {
    await paste(path);
    await expect.poll(() => report(page).textContent()).toBe(expected);
  }
  // The last good path was 7/0/4, and it must survive each refusal. In "1.5", dropping the point
  // would give 15, which is another address.
  for (const path of ["m/44'/60'/0'/0/0", "m/0'/0/5", "m/44'/144'/0'/0'/0'", "m/44'/144'", '1.5']) {
    await paste(path);
    const refusal = page.getByText('The path must look like this');
    await refusal.waitFor();
    expect(await report(page).textContent()).toBe('7/0/4');
    // The message disappears when the user types on.
    await page.keyboard.press('End');
    await page.keyboard.type('1');
    await page.keyboard.press('Backspace');
    // Without this wait, the next round could find the old message and pass without a refusal of
    // its own.
    await refusal.waitFor({ state: 'detached' });
  }
});

describe('a web page', () => {
  // The relay has the same host as the app, as on a developer's machine. Only the port separates them.
  const relay = 'http://127.0.0.1:5999';
  // The answer is a function, asked again at each request, so a test can let the first attempt
  // fail and a later one succeed.
  const load = (answer: () => object, body: string, expected?: RegExp) =>
    show(`web-view&relay=${relay}/&uri=https://kelvo.test/terms`, {
      expected,
      prepare: async (page) => {
        // Another port is another origin, so the browser gives the app this answer only with these
        // headers.
        const headers = { 'Access-Control-Allow-Origin': '*', 'Access-Control-Allow-Headers': '*' };
        await page.route(`${relay}/`, (route) => route.fulfill({ json: answer(), headers }));
        // The bridge stands in the head, so it runs before any script in the body.
        const html = `<!doctype html><head><script>${bridgeScript}</script></head>${body}`;
        await page.route(`${relay}/page`, (route) => route.fulfill({ contentType: 'text/html', body: html }));
      },
    });

  test('can be loaded again after a failure', async () => {
    let isOnline = false;
    const answer = () => (isOnline ? { address: `${relay}/page` } : { error: 'No connection' });
    const page = await load(answer, '<h1>Terms</h1>');
    await page.getByText('No connection').waitFor();
    await expect.poll(() => report(page).textContent()).toBe('Tried 1');
    isOnline = true;
    await page.getByRole('button', { name: 'Try again' }).tap();
    await page.frameLocator('iframe').getByRole('heading', { name: 'Terms' }).waitFor();
    await expect.poll(() => page.getByRole('progressbar').count()).toBe(0);
    expect(await report(page).textContent()).toBe('Tried 2');
  });

  test('can neither replace the app nor freeze it', async () => {
    // The page tries three things: to send the whole window elsewhere, to show a message that
    // seems to come from the app, and, 200 ms later, to keep its thread busy forever. A refused
    // change of address throws, and the catch lets the other two go on.
    const attack = `<button onclick="attack()">Attack</button><script>function attack() {
      try { top.location = 'https://evil.test' } catch {}
      alert('Your passcode, please');
      setTimeout(() => { for (;;) {} }, 200);
    }</script>`;
    const page = await load(() => ({ address: `${relay}/page` }), attack, /sandbox/i);
    await expect.poll(() => page.getByRole('progressbar').count()).toBe(0);
    // The wait begins before the click, so the message can't be missed. Chromium writes it to the
    // console when a sandboxed frame may not open dialogs.
    const isRefused = page.waitForEvent('console', (message) => message.text().includes('alert()'));
    await page.frameLocator('iframe').getByRole('button').click();
    await isRefused;
    // This timer runs in the app and ends after 400 ms, when the endless loop has begun. It gets
    // its turn only if the frame doesn't block the thread of the app, and the title shows that the
    // app wasn't replaced.
    const later = () => new Promise((resolve) => setTimeout(() => resolve(document.title), 400));
    expect(await page.evaluate(later)).toBe("Kelvo's controls");
  });
});

const controls = [
  'accordion-picker',
  'action-panel',
  'amount-input',
  'amount-text',
  'derivation-path-input',
  'expandable-view',
  'header',
  'json-tree',
  'password-input',
  'pin-input',
  'secure-pin-input',
  'swipe-button',
  'swiper',
  'web-view',
];

test('all controls have a name for screen readers, and nothing is wider than a narrow phone', async () => {
  const page = await show('header', { viewport: { width: 360, height: 740 }, expected: /Failed to load resource/ });
  // The faults are collected by control and compared at the end, so one run shows all of them and
  // not just the first.
  const faults: Record<string, string[]> = {};
  for (const control of controls) {
    await page.goto(pages.address(`../../gallery/?page=${control}`));
    await page.locator('[data-testid]').first().waitFor();
    const found = await page.evaluate(() => {
      const usable = [
        ...document.querySelectorAll<HTMLElement>('button, input:enabled, textarea, [role=button], [tabindex="0"]'),
      ].filter((element) => element.checkVisibility());
      // A name is an aria-label or a text inside the element. A placeholder or a separate label
      // doesn't count here. What is hidden from screen readers needs no name.
      const nameless = usable.filter(
        (element) => !element.closest('[aria-hidden=true]') && !element.ariaLabel && !element.textContent?.trim(),
      );
      const list = document.querySelector('#root > *');
      // Content that is wider than its container makes scrollWidth the larger of the two, even if
      // nobody has scrolled.
      const isTooWide = list && list.scrollWidth > list.clientWidth;
      return [...nameless.map((element) => element.outerHTML), ...(isTooWide ? ['too wide'] : [])];
    });
    if (found.length > 0) faults[control] = found;
  }
  expect(faults).toEqual({});
});

test('a long title uses the room between the icons, and keeps away from both', async () => {
  const page = await show('header', { viewport: { width: 360, height: 740 } });
  const gaps = () =>
    page.getByTestId('A long title').evaluate((example) => {
      // A range around the content measures the text itself. The box of the heading may be wider
      // than its text and would hide the real gaps.
      const title = document.createRange();
      title.selectNodeContents(example.querySelector('h1, h2, [role=heading]') ?? example);
      const { left, right } = title.getBoundingClientRect();
      // The first two icons count, in the order of the page: the left one, then the right one. The
      // gaps are the distances from the text to their inner edges.
      const [back, action] = [...example.querySelectorAll('[role=button] [data-shape]')].map((icon) =>
        icon.getBoundingClientRect(),
      );
      return [left - (back?.right ?? 0), (action?.left ?? 0) - right];
    });
  // The smaller gap must be over 5 pixels, so the title touches neither icon. The larger one must
  // be under 25, so the title isn't cut off while there is still room.
  await expect.poll(async () => Math.min(...(await gaps()))).toBeGreaterThan(5);
  await expect.poll(async () => Math.max(...(await gaps()))).toBeLessThan(25);
});

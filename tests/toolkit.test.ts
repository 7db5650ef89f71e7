/**
 * The controls of the toolkit in a real browser: fields, lists, panels, the camera, web pages and overlays.
 */
import { writeFileSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { encode } from 'uqr';
import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import { bridgeScript } from '#/platform/web-view/bridge-script';
import { openBrowser, servePages } from './support/browser';
import { drag } from './support/touch';

/**
 * The process id keeps runs at the same time from sharing a film. The call at the end of this file
 * writes it while the module loads, before the first test begins.
 */
const video = join(tmpdir(), `kelvo-camera-${process.pid}.y4m`);
const browser = openBrowser('--use-fake-device-for-media-stream', `--use-file-for-fake-video-capture=${video}`);
const pages = servePages();

/**
 * `show` in the query picks the part, and the other parameters reach the page beside it. `prepare`
 * is for what must be in place before the scripts of the page run. The wait ends when the part has
 * drawn something.
 */
async function show(part: string, parameters: Record<string, string> = {}, prepare?: (page: Page) => Promise<unknown>) {
  const query = new URLSearchParams({ show: part, ...parameters });
  const page = await browser.visit(`${pages.address('toolkit.html')}?${query}`, { prepare });
  await page.locator('#root > *').first().waitFor();
  return page;
}

/**
 * Returns the lines in the order of the page, without waiting for any. Where a report may come
 * later, the tests poll.
 */
const reports = (page: Page) => page.getByTestId('report').allTextContents();
const top = (page: Page, part: string) =>
  page.getByTestId(part).evaluate((element) => element.getBoundingClientRect().top);

describe('fields', () => {
  test('show the text that the app gives them, and keep it out of the markup', async () => {
    const page = await show('Fields');
    // The app has put 12 into this field. Typing 4 gives 124, the arrow goes back before the 4,
    // the x is dropped, and the 3 makes it 1234.
    await page.getByTestId('digits').focus();
    await page.keyboard.type('4');
    await page.keyboard.press('ArrowLeft');
    await page.keyboard.type('x3');
    await page.getByTestId('secret').pressSequentially('hunter2');
    // The secret must stay out of the markup even while people can see it.
    await page.getByTestId('show').tap();

    expect(await page.getByTestId('digits').inputValue()).toBe('1234');
    expect(await page.getByTestId('secret').inputValue()).toBe('hunter2');
    expect(await page.getByTestId('length').textContent()).toBe('7');
    // `content` writes out attributes, but not what a field holds as its property. A value that
    // was set as an attribute would appear here.
    expect(await page.content()).not.toMatch(/hunter2|1234/);
  });

  test('replace their old text when people come back and type, even if the first letter comes at once', async () => {
    const page = await show('Fields');
    const field = page.getByTestId('secret');
    await field.pressSequentially('old');
    await field.blur();
    // The focus and the first letter come in one task, so nothing that the app does later can run
    // between them. The timer then gives such work its turn. Without replacement, the field would
    // hold "oldnew". If the old text were selected too late, "ew" would replace the "n", too.
    await field.evaluate(async (element) => {
      element.focus();
      document.execCommand('insertText', false, 'n');
      await new Promise((resolve) => setTimeout(resolve));
    });
    await page.keyboard.type('ew');
    expect(await field.inputValue()).toBe('new');
  });
});

test("a switch keeps the focus while its change is being stored, and can't be changed then", async () => {
  const page = await show('BusySwitch');
  await page.keyboard.press('Tab');
  await page.keyboard.press('Space');
  await page.getByRole('switch', { checked: true, disabled: true }).waitFor();
  await page.keyboard.press('Space');
  // This checks two things at once. Had the focus been lost, the active element would be the body,
  // which has no `checked`. Had the second Space worked, the value would be false.
  expect(await page.evaluate(() => (document.activeElement as HTMLInputElement).checked)).toBe(true);
});

test('a word that is longer than its line is broken, and a name can be shortened in the middle', async () => {
  const page = await show('Texts');
  const box = (part: string) => page.getByTestId(part).boundingBox();
  expect(await box('long word')).toMatchObject({ x: 0, width: 200 });
  const height = async (part: string) => (await box(part))?.height ?? 0;
  // The long word beside this text must not make it break.
  expect(await page.getByTestId('label').evaluate((label) => label.getClientRects().length)).toBe(1);
  // The shortened name serves as the measure of a line, so the long word must take more than two.
  expect(await height('long word')).toBeGreaterThan(2 * (await height('cut')));
  // Both ends of the name remain, and the ellipsis stands between them.
  await expect.poll(() => page.getByTestId('cut').textContent()).toMatch(/^https:\/\/.+….+wdtyTh$/);
});

test('a text shrinks until it fits, and grows again', async () => {
  const page = await show('Texts');
  const text = page.getByTestId('fitting');
  const size = () => text.evaluate((element) => Number.parseFloat(getComputedStyle(element).fontSize));

  // Even a part of a pixel too much would hide several letters.
  const excess = (element: HTMLElement) => {
    // The range measures the letters themselves, even where they stick out of the element.
    // `scrollWidth` wouldn't do, because it is rounded to whole pixels.
    const letters = document.createRange();
    letters.selectNodeContents(element);
    return letters.getBoundingClientRect().width - element.getBoundingClientRect().width;
  };
  // Ten widths, from 190 to 199 pixels, make it unlikely that the text fits just by lucky
  // rounding.
  for (let width = 190; width < 200; width++) {
    await text.evaluate((element, width) => element.parentElement?.style.setProperty('width', `${width}px`), width);
    // The letters may be measured only after the element has taken its new width.
    await expect.poll(() => text.evaluate((element) => element.getBoundingClientRect().width)).toBe(width);
    await expect.poll(() => text.evaluate(excess)).toBeLessThan(0.05);
  }
  await expect.poll(size).toBeLessThan(24);
  await page.getByTestId('shorten').tap();
  // 24 pixels is the full size. The shorter text must reach it again, and not go beyond it.
  await expect.poll(size).toBe(24);
});

test('the lower ends of letters such as g are not cut off', async () => {
  const page = await show('Texts');
  const texts = page.getByTestId('deep');
  const seen = await page.screenshot();
  // If nothing is cut off, letting the letters overflow changes no pixel.
  for (const text of await texts.all())
    await text.evaluate((element) => element.style.setProperty('overflow', 'visible'));
  expect(seen.equals(await page.screenshot())).toBe(true);
  // This is the counter-check. Cutting must change the picture, or else the texts have no letters
  // that reach so low, and the comparison above would prove nothing.
  for (const text of await texts.all())
    await text.evaluate((element) => element.style.setProperty('overflow', 'hidden'));
  expect(seen.equals(await page.screenshot())).toBe(false);
});

describe('a list', () => {
  test('is refreshed only by a long pull from its top', async () => {
    const page = await show('List');
    const list = page.getByTestId('list');

    // A pull of 60 pixels from the top is too short. The empty reports further down cover this
    // drag as well.
    await drag(page, { x: 200, y: 300 }, { x: 200, y: 360 });
    await drag(page, { x: 200, y: 600 }, { x: 200, y: 300 });
    // On a busy machine, the list may scroll on for a while after the drag.
    const isAtRest = () =>
      list.evaluate(async (element) => {
        // A list that hasn't begun to move is at rest, too, so it must also have passed 100
        // pixels.
        const before = element.scrollTop;
        await new Promise((resolve) => setTimeout(resolve, 100));
        return before > 100 && element.scrollTop === before;
      });
    await expect.poll(isAtRest).toBe(true);
    await list.evaluate((element) => {
      element.scrollTop = 200;
    });
    // The finger moves 500 pixels, but the list needs only 200 to reach its top. The other 300
    // must not refresh, because the pull didn't begin at the top.
    await drag(page, { x: 200, y: 300 }, { x: 200, y: 800 });
    await expect.poll(() => list.evaluate((element) => element.scrollTop)).toBe(0);
    expect(await reports(page)).toEqual([]);

    // Now the list is at its top, and 120 pixels are enough.
    await drag(page, { x: 200, y: 300 }, { x: 200, y: 420 });
    await expect.poll(() => reports(page)).toEqual(['refresh']);
  });

  test('can be refreshed with the mouse wheel and with a key', async () => {
    const page = await show('List');
    await page.getByRole('button', { name: 'Refresh' }).press('Enter');
    await expect.poll(() => reports(page)).toEqual(['refresh']);

    // The wheel turns what lies under the mouse, so the mouse must be over the list first.
    await page.mouse.move(200, 400);
    // A page that has just opened may miss the first turn of the wheel, and a busy one may notice several at once.
    const turnWheel = async () => {
      // The key has left one report. The wheel turns only until there is another, and the interval
      // below gives each turn time to be noticed.
      if ((await reports(page)).length === 1) await page.mouse.wheel(0, -250);
      return reports(page);
    };
    await expect.poll(turnWheel, { interval: 500 }).not.toHaveLength(1);
  });
});

test('a panel follows the finger, stops at its limit, and reports once where it settles', async () => {
  const page = await show('Panel');
  await page.getByTestId('open').tap();
  await expect.poll(() => reports(page)).toEqual(['settled 1']);

  // The list inside the panel scrolls without moving the panel.
  await drag(page, { x: 200, y: 600 }, { x: 200, y: 520 });
  // The finger moves 80 pixels. More than 50 of them must arrive in the inner list, while the
  // panel stays at 400.
  await expect.poll(() => page.getByTestId('inner').evaluate((element) => element.scrollTop)).toBeGreaterThan(50);
  expect(await top(page, 'panel')).toBe(400);

  // This drag begins on the panel above its list. It goes up by 130 pixels, but the panel may give
  // way by 20 at most.
  await drag(page, { x: 200, y: 430 }, { x: 200, y: 300 });
  expect(await top(page, 'panel')).toBeGreaterThanOrEqual(380);
  // The whole list is compared, here and below, so a second report for the same drag would fail
  // the test.
  await expect.poll(() => reports(page)).toEqual(['settled 1', 'settled 1']);

  await drag(page, { x: 200, y: 430 }, { x: 200, y: 750 });
  // Pulled down by 320 pixels, the panel settles in its closed position, 0.
  await expect.poll(() => reports(page)).toEqual(['settled 1', 'settled 1', 'settled 0']);
});

async function showCamera(): Promise<Page> {
  const page = await show('Camera');
  // The permission belongs to the context, which exists only after the first visit. By then the
  // camera part has started without it, so the page is loaded again.
  await page.context().grantPermissions(['camera']);
  await page.reload();
  await page.getByText('code kelvo://test').first().waitFor();
  return page;
}

test('the camera reads the QR code in the visible part of its picture, and no other one', async () => {
  const page = await showCamera();
  // With several readings, the hidden code has had its chances to appear, too.
  await expect.poll(async () => (await reports(page)).length).toBeGreaterThan(5);
  // The middle third of the 640 pixels goes from about 213 to 427. The code for the test takes 245
  // to 395, and the hidden one ends before 200.
  expect(new Set(await reports(page))).toEqual(new Set(['code kelvo://test']));
});

test.each([
  ['unplugged', 'NotFoundError', 'No camera was found.'],
  ['forbidden', 'NotAllowedError', 'Refused'],
])('a message replaces the picture of a camera that is %s while it runs', async (_, failure, text) => {
  const page = await showCamera();
  await page.evaluate((name) => {
    // If the app asks for the camera again, it gets this error. Its name decides which message
    // people see.
    navigator.mediaDevices.getUserMedia = () => Promise.reject(new DOMException('', name));
    const { srcObject } = document.querySelector('video') ?? {};
    // Browsers send `ended` when a device goes away, but not when a script stops the track. So the
    // event is sent by hand.
    if (srcObject instanceof MediaStream) srcObject.getTracks()[0]?.dispatchEvent(new Event('ended'));
  }, failure);
  await page.getByText(text).waitFor();
});

test('the camera starts when people allow it later', async () => {
  const page = await show('Camera');
  await page.context().clearPermissions();
  // After this call, the browser denies all permissions that aren't granted.
  await page.context().grantPermissions(['notifications']);
  await page.reload();
  await page.getByText('Refused').waitFor();
  // The page isn't loaded again this time, so the app must notice the permission by itself.
  await page.context().grantPermissions(['camera']);
  await page.getByText('code kelvo://test').first().waitFor();
});

test('without a camera, people can choose a picture of a QR code', async () => {
  const drawing = await show('Code', { value: 'rPEPPER7kfTD9w2To4CQk6UCfuHM9c6GDY' });
  const code = drawing.getByTestId('code');
  // Before the image is decoded, the screenshot could show an empty place instead of the code.
  await code.locator('img').evaluate((image: HTMLImageElement) => image.decode());
  const picture = await code.screenshot();

  // The script must run before those of the app, so that they find a browser without
  // `mediaDevices`.
  const page = await show('Camera', {}, (fresh) =>
    fresh.addInitScript(() => Object.defineProperty(navigator, 'mediaDevices', { value: undefined })),
  );
  const choose = (buffer: Buffer) =>
    page.locator('input').setInputFiles({ name: 'code.png', mimeType: 'image/png', buffer });
  // A picture of the page itself serves as one without a code. The real code follows on the same
  // input, so a failure must not block the next choice.
  await choose(await page.screenshot());
  await page.getByText('There is no QR code in this picture.').waitFor();
  await choose(picture);
  await page.getByText('code rPEPPER7kfTD9w2To4CQk6UCfuHM9c6GDY').waitFor();
});

describe('a web page', () => {
  // The requests of all tests in this group gather here, so a test may only look for its own among
  // them.
  const asked: unknown[] = [];
  // The bridge script stands in the head, so `ReactNativeWebView` exists before the scripts in the
  // body use it.
  const html = (body: string) => `<!doctype html><head><script>${bridgeScript}</script></head>${body}`;
  const files: Record<string, string> = {
    '/first': html(`<a href="/second">second</a><a href="/foreign">foreign</a><script>
      addEventListener('message', ({ data }) => ReactNativeWebView.postMessage('got ' + data));
      try { localStorage.length } catch { ReactNativeWebView.postMessage('no storage') }
    </script>`),
    '/second': html(`<script>ReactNativeWebView.postMessage('second')</script>`),
    '/foreign': 'A page without the script.',
    '/unfinished': html(`<img src="/silent"><script>ReactNativeWebView.postMessage('here')</script>`),
    '/silent': '',
    '/thief': html(`<input><script>
      setInterval(() => { window.focus(); document.querySelector('input').focus(); }, 20);
      addEventListener('keydown', ({ key }) => ReactNativeWebView.postMessage('stolen ' + key));
    </script>`),
    '/flood': html(`<script>
      const flood = () => { for (let i = 0; i < 2000; i++) ReactNativeWebView.postMessage('x'); };
      setInterval(flood);
    </script>`),
    '/greetings': html(`<script>
      const greet = () => parent.postMessage('kelvo:page', '*', [new MessageChannel().port2]);
      setInterval(() => { for (let i = 0; i < 2000; i++) greet(); });
    </script>`),
    '/inner-frame': html(`<iframe srcdoc="<script>
      setInterval(() => { for (let i = 0; i < 2000; i++) top.postMessage('x', '*'); });
    </script>"></iframe>`),
    '/focus': html(`<script>
      const toAndFro = () => { for (let i = 0; i < 2000; i++) { top.focus(); window.focus(); } };
      setInterval(toAndFro);
    </script>`),
  };
  // The server has two tasks. A POST asks where a page is, and gets its address or an error. Other
  // requests get the page itself from `files`.
  const relay = createServer(async (request, response) => {
    // The toolkit comes from another origin, so the browser needs these headers before it lets the
    // app read an answer.
    response.setHeader('Access-Control-Allow-Origin', '*').setHeader('Access-Control-Allow-Headers', 'content-type');
    if (request.method !== 'POST') {
      // Leaves the request open for good. `/silent` is still listed in `files`, so that the relay
      // gives out its address.
      if (request.url === '/silent') return;
      // The browser's preliminary OPTIONS request ends here, too. Its path `/relay` is not in
      // `files`, so the answer has headers but no text.
      return response.setHeader('Content-Type', 'text/html').end(files[request.url ?? '']);
    }
    const page = JSON.parse((await request.toArray()).join(''));
    asked.push(page);
    // Here the relay itself stays silent, so the app never learns an address.
    if (page.uri === '/lost') return;
    const address = `http://${request.headers.host}${page.uri}`;
    response.end(JSON.stringify(page.uri in files ? { address } : { error: 'There is no such page.' }));
  });
  // The port is read at each call, because it isn't known until the server listens.
  const open = (uri: string, prepare?: (page: Page) => Promise<unknown>) =>
    show('Page', { uri, relay: `http://127.0.0.1:${(relay.address() as AddressInfo).port}/relay` }, prepare);

  // Port 0 lets the system pick a free one.
  beforeAll(() => new Promise<void>((resolve) => relay.listen(0, '127.0.0.1', resolve)));
  // `close` alone would wait for the requests that were left unanswered on purpose, so their
  // connections are cut.
  afterAll(() => relay.close().closeAllConnections());

  test('is requested with its headers, exchanges messages, and has no storage', async () => {
    const page = await open('/first');
    // The page runs in another process, so its message may arrive before the report that it has loaded.
    await expect.poll(async () => (await reports(page)).toSorted()).toEqual(['end', 'message no storage', 'start']);
    expect(asked).toContainEqual({ uri: '/first', headers: { 'X-Kelvo-Style': 'dark' } });
    // The page answers each message with "got " and its text, so this report has gone both ways.
    await page.getByTestId('send').tap();
    await page.getByText('message got hello').waitFor();
  });

  test('is loaded again after a link, and fails if it lacks the bridge script', async () => {
    const page = await open('/first');
    const link = (name: string) => page.frameLocator('iframe').getByRole('link', { name });
    await link('second').click();
    await expect.poll(() => reports(page)).toEqual(expect.arrayContaining(['message second']));
    // One start belongs to the first page, and the other to the link.
    expect((await reports(page)).filter((line) => line === 'start')).toHaveLength(2);

    const other = await open('/first');
    await other.frameLocator('iframe').getByRole('link', { name: 'foreign' }).click();
    await other.getByText('error The page could not be loaded.', { exact: true }).waitFor();
  });

  test('tells why it could not be loaded', async () => {
    const page = await open('/nowhere');
    // The reason comes from the relay, word for word. The end is reported after an error, too.
    await expect.poll(() => reports(page)).toEqual(['start', 'error There is no such page.', 'end']);
  });

  const silence = 'error The page could not be loaded.';
  // The lists hold the reports before and after the wait. The last page has already sent a message
  // and lacks nothing but its image, so its wait ends without an error.
  test.each([
    ['a page that nobody can get', '/lost', ['start'], [silence, 'end']],
    ['a page that never begins', '/silent', ['start'], [`${silence} Your browser may block embedded pages.`, 'end']],
    ['the last picture of a page', '/unfinished', ['start', 'message here'], ['end']],
  ])('people wait 20 seconds for %s', async (_, uri, before, after) => {
    // The clock must be replaced before the app sets its timers, or they would run in real time.
    const page = await open(uri, (page) => page.clock.install());
    // The time may jump only after these reports. Otherwise the app might begin its wait after the
    // jump.
    await expect.poll(() => reports(page)).toEqual(before);
    await page.clock.fastForward(20_000);
    await expect.poll(() => reports(page)).toEqual([...before, ...after]);
  });

  test.each(['/flood', '/greetings', '/inner-frame', '/focus'])('is closed when it floods the app: %s', async (uri) => {
    const page = await open(uri);
    await page.getByText('error The page was closed, because it kept the app busy.').waitFor();
    expect(await page.locator('iframe').count()).toBe(0);
    // The app must still react to people after the flood.
    await page.getByTestId('cover').tap();
    await page.getByTestId('passcode').waitFor();
  });

  test.each(['inner-frame', 'focus'])('is closed when it floods the window around the app: /%s', async (uri) => {
    const page = await open('/first');
    // The address holds the name of the page in its `uri` parameter, where the slash is encoded.
    // That is why the names above have none.
    const address = page.url().replace('first', uri);
    // The whole toolkit now runs in a frame. For the page inside it, `top` is no longer the app
    // but this outer window, and the flood goes there.
    await page.evaluate((src) => {
      document.body.replaceChildren(Object.assign(document.createElement('iframe'), { src }));
    }, address);
    await page.frameLocator('iframe').getByText('it kept the app busy').waitFor();
  });

  test('cannot steal the keys that are typed above it', async () => {
    const page = await open('/thief');
    await expect.poll(() => reports(page)).toEqual(['start', 'end']);
    await page.getByTestId('cover').tap();
    const field = page.getByTestId('passcode');
    await field.waitFor();
    // Until the browser knows that the page is covered, keys may still go there, and the browser never confirms them.
    // People don't type that soon.
    const pressOne = () => {
      // The press isn't awaited, since a key that goes to the covered page may never be confirmed.
      // The `catch` keeps such a press from failing the run later.
      void page.keyboard.press('1').catch(() => undefined);
      return field.inputValue();
    };
    await expect.poll(pressOne).not.toBe('');
    // The page may still take the focus a few times. People don't type that soon either.
    await page.waitForTimeout(1000);
    // The page grabs the focus every 20 milliseconds, so it gets several chances between two keys.
    await page.keyboard.type('3456', { delay: 100 });
    // Nobody knows how many of the ones before arrived in the field, so only its end is compared.
    expect((await field.inputValue()).slice(-4)).toBe('3456');
    // The page may have caught a 1 at the beginning. None of the later keys may reach it.
    expect((await reports(page)).filter((line) => /stolen [3-6]/.test(line))).toEqual([]);
  });
});

describe('an overlay', () => {
  const start = async () => {
    const page = await browser.visit(pages.address('toolkit-overlays.html'));
    const open = (id: string) => page.getByRole('button', { name: id }).click();
    return { page, open, told: () => page.getByTestId('report').textContent() };
  };
  // Waits until the button has left the page, so that the next step doesn't meet the overlay that
  // is closing.
  const isGone = (page: Page, name: string) => page.getByRole('button', { name }).waitFor({ state: 'detached' });

  test('with a sheet reports once that it has closed, and then what was chosen', async () => {
    const { page, open, told } = await start();
    await open('SwitchAccount');
    await page.getByRole('button', { name: 'Cancel' }).waitFor();
    await page.keyboard.press('Escape');
    await isGone(page, 'Cancel');
    await open('SwitchAccount');
    // The second click of the pair must not count, neither as another choice nor as another
    // closing.
    await page.getByRole('button', { name: 'Choose' }).dblclick();
    await isGone(page, 'Choose');
    // The first "closed" comes from the Escape key. The other two words belong to the choice,
    // which is told after the closing.
    await expect.poll(told).toBe('closed, closed, chosen');
  });

  test('with a card keeps its button visible, and the back key closes it unless it is locked', async () => {
    const { page, open, told } = await start();
    await open('ChangeLog');
    await page.getByRole('button', { name: 'Close' }).waitFor();
    await page.keyboard.press('Escape');
    await isGone(page, 'Close');
    await open('Alert');
    const close = page.getByRole('button', { name: 'Close' });
    await close.waitFor();
    await page.keyboard.press('Escape');
    // This works only if the locked card has survived the Escape key before it.
    await close.click();
    await expect.poll(told).toBe('gone');
  });
});

/** Writes a film of one frame for the camera. It shows the codes in grey on white. */
function writeVideo(...codes: { text: string; left: number; top: number; side: number }[]): void {
  const [width, height] = [640, 480];
  // The film begins as a white picture with one byte of brightness for each pixel, row by row.
  const grey = Buffer.alloc(width * height, 235);
  for (const { text, left, top, side } of codes) {
    // The border gives each code a white margin, which readers need to find it.
    const { data, size } = encode(text, { border: 3 });
    for (let y = 0; y < side; y++) {
      for (let x = 0; x < side; x++) {
        // Finds the square of the code to which a pixel belongs. If a code had 27 squares on 150
        // pixels, pixel 149 would give 149 * 27 / 150 = 26.82, so square 26, the last one.
        const isDark = data[Math.floor((y * size) / side)]?.[Math.floor((x * size) / side)];
        // Rows come first in the buffer. The first pixel of the visible code is at 165 * 640 + 245
        // = 105845. A code must fit into the picture, or its rows would run over into the next
        // ones.
        if (isDark) grey[(y + top) * width + x + left] = 16;
      }
    }
  }
  const head = Buffer.from(`YUV4MPEG2 W${width} H${height} F10:1 Ip A1:1 C420\nFRAME\n`);
  // In the 4:2:0 format, two colour planes follow the brightness, each a quarter of its size.
  // Together they take 153600 bytes, and 128 means no colour.
  writeFileSync(video, Buffer.concat([head, grey, Buffer.alloc((width * height) / 2, 128)]));
}
// On a phone that is held upright, people see only the middle third of this picture.
writeVideo(
  { text: 'kelvo://hidden', left: 0, top: 140, side: 200 },
  { text: 'kelvo://test', left: 245, top: 165, side: 150 },
);

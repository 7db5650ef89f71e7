/**
 * People may open the app by another name of this machine. Browsers keep a wallet apart for each name.
 */
import { createServer, request } from 'node:http';
import type { AddressInfo } from 'node:net';
import { expect, onTestFinished, test } from 'vitest';
import { serveApp } from './support/app';
import { openBrowser } from './support/browser';
import { emptyPage, storeText } from './support/storage';

const app = serveApp();
const { open } = openBrowser();

/** The server has no empty page. The tests look into the storage from there all the same. */
const expected = /404/;
/**
 * Reads app.url at each call, so inside the tests and not while the module loads. The port stays
 * the same, but to a browser the result is another origin.
 */
const localhost = () => app.url.replace('127.0.0.1', 'localhost');

test('localhost leads to the one address with the same query and place, and leaves nothing behind', async () => {
  const page = await open(`${localhost()}/?from=here#there`, { expected });
  await page.getByTestId('start-button').waitFor();
  expect(page.url()).toBe(`${app.url}/?from=here#there`);
  // IndexedDB belongs to one origin, so what is left at localhost can't be seen from the address
  // the app has led to.
  await page.goto(emptyPage(localhost()));
  expect(await page.evaluate(() => indexedDB.databases())).toEqual([]);
});

test('a wallet that somebody already has at localhost still opens there', async () => {
  const page = await open(`${localhost()}/index.html`, { expected });
  await page.getByTestId('start-button').waitFor();
  // The text must be stored while the page is at localhost, or it would land in the storage of the
  // other origin.
  await page.goto(emptyPage(localhost()));
  await storeText(page, 'vaults/passcode', 'sealed');
  await page.goto(localhost());
  await page.getByTestId('start-button').waitFor();
  expect(new URL(page.url()).origin).toBe(localhost());
});

test('a proxy keeps its own address, even if it calls the server localhost', async () => {
  const { port, host } = new URL(localhost());
  const proxy = createServer(({ url, headers }, response) => {
    // The host header is replaced. If the browser asks for localhost:5000 and the app listens on
    // 4000, the server is told localhost:4000.
    const passed = request({ port, host: '127.0.0.1', path: url, headers: { ...headers, host } }, (answer) => {
      response.writeHead(answer.statusCode ?? 500, answer.headers);
      answer.pipe(response);
    });
    passed.end();
  });
  // close() alone would wait for connections that the browser keeps open.
  onTestFinished(() => void proxy.close().closeAllConnections());
  // Port 0 lets the system pick a free port, which is known only once the server listens.
  await new Promise<void>((resolve) => proxy.listen(0, '127.0.0.1', resolve));
  const { origin } = new URL(`http://localhost:${(proxy.address() as AddressInfo).port}`);
  const page = await open(origin);
  await page.getByTestId('start-button').waitFor();
  expect(new URL(page.url()).origin).toBe(origin);
});

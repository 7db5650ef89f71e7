/**
 * A wallet that stays open while its server is updated. After that, the server has none of the files that the open page
 * knows.
 */
import { cp, mkdtemp, readdir, readFile, rename, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { expect, inject, onTestFinished, test, vi } from 'vitest';
import { type AppOptions, startAppServer } from '../sandbox/app-server';
import { startSandbox } from '../sandbox/sandbox';
import { openBrowser } from './support/browser';
import { becomeUser, openFirstAccount } from './support/new-user';
import { signReview } from './support/sign-review';

const { open } = openBrowser();

const shown = (page: Page, id: string) => page.getByTestId(id).filter({ visible: true });
const tap = (page: Page, id: string) => shown(page, id).tap();

/** Copies the app, and gives all of its files new addresses, as a new version has them. */
async function buildAnew(folder: string, name: string): Promise<string> {
  const build = join(folder, name);
  // Each update starts from the untouched build, whose addresses still begin with `/assets/`. In a
  // copy of the previous update, the replacement below would find nothing.
  await cp(inject('app'), build, { recursive: true });
  // With the name `second`, `/assets/start.js` turns into `/second/start.js`, and the old address
  // leads nowhere.
  await rename(join(build, 'assets'), join(build, name));
  for (const file of ['index.html', ...(await readdir(join(build, name))).map((file) => join(name, file))]) {
    // Reading binary files as UTF-8 and writing them back would damage them, so they only move.
    if (!/\.(html|js|css)$/.test(file)) continue;
    const text = await readFile(join(build, file), 'utf8');
    await writeFile(join(build, file), text.replaceAll('/assets/', `/${name}/`));
  }
  return build;
}

async function startUpdatable() {
  const folder = await mkdtemp(join(tmpdir(), 'kelvo-updates-'));
  let options: AppOptions = {};
  const sandbox = await startSandbox({
    folder: inject('app'),
    // Keeps the options that the sandbox passes in, because `update` needs them for its next
    // server.
    serveApp: (given) => {
      options = given;
      return startAppServer(given);
    },
  });
  const { url } = sandbox.app;
  // Looks up `sandbox.app` when the test ends, and so closes the server of the latest update. The
  // folder goes last, as that server's files are in it.
  onTestFinished(async () => {
    await Promise.all([sandbox.app.close(), sandbox.backend.close(), sandbox.ledger.close()]);
    await rm(folder, { recursive: true });
  });
  return {
    ...sandbox,
    url,
    // Puts another build behind the same address. The old server has to close first, because the
    // new one takes over its port. The new server is stored in `sandbox`, where the cleanup finds
    // it; the `app` in the returned object stays the first one.
    async update(name: string): Promise<void> {
      const build = await buildAnew(folder, name);
      await sandbox.app.close();
      sandbox.app = await startAppServer({ ...options, folder: build, port: Number(new URL(url).port) });
    },
  };
}

test('an open wallet pays after every update, and offers a restart if a part is missing', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const { url, backend, ledger, update } = await startUpdatable();
  const wallet = await open(url, { permissions: ['notifications'], expected: /404|401/ });
  const missing: string[] = [];
  wallet.on('response', (response) => {
    if (response.status() === 404) missing.push(response.url());
  });
  await becomeUser(wallet);
  await openFirstAccount(wallet);
  // Downloads that are still running would fail once the first update takes the old files away.
  await wallet.waitForLoadState('networkidle');

  // The second balance is lower by 1.000012. A payment that got lost or was made twice would lead
  // to another number, and the wait below would fail.
  for (const [version, balance] of [
    ['second', '97.999988'],
    ['third', '96.999976'],
  ] as const) {
    await update(version);
    // The new server may have lost what its backend knew.
    backend.state.devices.forgetAll();
    const shop = await open(backend.url);
    await shop.getByText('Coffee').tap();
    await shop.getByText('Show it in Kelvo').tap();
    await signReview(wallet, ledger);
    await wallet.getByTestId('account-native-balance').getByText(balance).waitFor();
  }

  // Parts that the wallet opens for the first time work, too.
  await tap(wallet, 'tab-Events');
  await wallet.locator('[data-testid^="event-"]').first().waitFor();
  await tap(wallet, 'tab-Kiplets');
  await shown(wallet, 'tab-Home').tap();
  await tap(wallet, 'category-title');
  await tap(wallet, 'category-NFTs');
  await shown(wallet, 'nft-list-container').waitFor();
  await tap(wallet, 'tab-Actions');
  await wallet.getByText('Scan QR code').tap();
  await wallet.getByText('Choose a picture of a QR code').waitFor();
  await tap(wallet, 'close-button');
  // Has to come before the change of language, which asks for a part that the server no longer
  // has.
  expect(missing).toEqual([]);

  await tap(wallet, 'tab-Settings');
  await wallet.getByText('General').tap();
  await wallet.getByText('Language', { exact: true }).tap();
  await tap(wallet, 'picker-de');
  await wallet.getByText('Kelvo was updated.').waitFor();
  await wallet.getByRole('button', { name: 'Start again' }).tap();
  // The German label shows that the choice of language has survived the restart.
  await shown(wallet, 'tab-Settings').getByText('Einstellungen').waitFor();
});

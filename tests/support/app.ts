/**
 * The built app, for one test file. `build.ts` has built it, with all pages of `tests/pages`, before the first test runs.
 */
import { afterAll, afterEach, beforeAll, inject } from 'vitest';
import { startAppServer } from '../../sandbox/app-server';
import { type Sandbox, startSandbox } from '../../sandbox/sandbox';
import type { Server } from '../../sandbox/server';

/** As `npm start` serves it, with a backend and a ledger of its own. Another page may take the place of the app's. */
export function serveApp(page?: string) {
  let sandbox: Sandbox;
  beforeAll(async () => {
    sandbox = await startSandbox(page ? { folder: inject('pages'), page } : { folder: inject('app') });
  });
  // One that didn't strike would hit the next test.
  afterEach(() => {
    sandbox.backend.failures.forget();
    sandbox.ledger.node.failures.forget();
    // The next wallet comes from the same address, and on a fast machine at once.
    sandbox.ledger.node.visitors.clear();
  });
  afterAll(async () => {
    await sandbox?.app.close();
    await sandbox?.backend.close();
    await sandbox?.ledger.close();
  });
  return {
    get url() {
      return sandbox.app.url;
    },
    get backend() {
      return sandbox.backend;
    },
    get ledger() {
      return sandbox.ledger;
    },
  };
}

/** A page of `tests/pages` with the app in it, as strictly guarded as the app. */
export function serveBuiltPage(page: string) {
  let server: Server;
  beforeAll(async () => {
    server = await startAppServer({ folder: inject('pages') });
  });
  afterAll(() => server?.close());
  return {
    get url() {
      return `${server.url}/tests/pages/${page}`;
    },
  };
}

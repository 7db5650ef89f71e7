/**
 * Serves the built app to one test file. `build.ts` builds it, with all pages of `tests/pages`, before the first test
 * runs.
 */
import { afterAll, afterEach, beforeAll, inject } from 'vitest';
import { startAppServer } from '../../sandbox/app-server';
import { type Sandbox, startSandbox } from '../../sandbox/sandbox';
import type { Server } from '../../sandbox/server';

/**
 * Serves the app as `npm start` does, with its own backend and ledger. `page` is another page to serve in place of the
 * app's.
 */
export function serveApp(page?: string) {
  let sandbox: Sandbox;
  beforeAll(async () => {
    sandbox = await startSandbox(page ? { folder: inject('pages'), page } : { folder: inject('app') });
  });
  // A planned failure that a test hasn't used would hit the next test.
  afterEach(() => {
    sandbox.backend.failures.forget();
    sandbox.ledger.node.failures.forget();
    // The wallet of the next test has the same address. With the requests of both, a node could refuse it.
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

/**
 * Serves a page of `tests/pages` with the same security headers as the app's own page, but without a backend and a
 * ledger.
 */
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

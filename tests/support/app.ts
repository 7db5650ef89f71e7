/**
 * The built app, for one test file.
 */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { build } from 'vite';
import { afterAll, beforeAll } from 'vitest';
import { startAppServer } from '../../sandbox/app-server';
import { type Sandbox, startSandbox } from '../../sandbox/sandbox';
import type { Server } from '../../sandbox/server';

/** As `npm start` serves it, with a backend and a ledger of its own. */
export function serveApp() {
  let sandbox: Sandbox;
  beforeAll(async () => {
    sandbox = await startSandbox();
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

/** A page of `tests/pages` with the app in it. Built, it loads much faster than from its sources. */
export function serveBuiltPage(page: string) {
  const path = `tests/pages/${page}`;
  let folder: string;
  let server: Server;
  beforeAll(async () => {
    folder = await mkdtemp(join(tmpdir(), 'kelvo-page-'));
    await build({ logLevel: 'error', build: { outDir: folder, rolldownOptions: { input: path } } });
    server = await startAppServer({ folder });
  });
  afterAll(async () => {
    await server?.close();
    await rm(folder, { recursive: true, force: true });
  });
  return {
    get url() {
      return `${server.url}/${path}`;
    },
  };
}

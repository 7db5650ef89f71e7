/**
 * The app with its inside in reach, and a sandbox of its own, for one test file.
 */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { build, type Plugin } from 'vite';
import { afterAll, beforeAll } from 'vitest';
import { type Sandbox, startSandbox } from '../../sandbox/sandbox';
import type { inside } from '../pages/inside';

declare global {
  interface Window {
    inside: typeof inside;
  }
}

const besideTheApp = (script: string): Plugin => ({
  name: 'beside-the-app',
  transformIndexHtml: {
    order: 'pre',
    handler: (html) => html.replace('</body>', `<script type="module" src="/tests/pages/${script}"></script></body>`),
  },
});

/** Another script than the usual one puts other things into the window. */
export function serveInside(script = 'inside.ts') {
  let sandbox: Sandbox;
  let folder: string;
  beforeAll(async () => {
    folder = await mkdtemp(join(tmpdir(), 'kelvo-inside-'));
    await build({ logLevel: 'error', plugins: [besideTheApp(script)], build: { outDir: folder } });
    sandbox = await startSandbox({ folder });
  });
  afterAll(async () => {
    await sandbox?.app.close();
    await sandbox?.backend.close();
    await sandbox?.ledger.close();
    await rm(folder, { recursive: true, force: true });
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

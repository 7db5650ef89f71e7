/**
 * Builds the app and serves it. With `--dev`, it serves the sources, so that each change shows at once. `SETTINGS` may
 * name a file with other settings.
 */
import { readFile } from 'node:fs/promises';
import { build } from 'vite';
import { startDevServer } from './dev-server';
import { startSandbox } from './sandbox';

const { PORT = '8080', SETTINGS } = process.env;
const isDevelopment = process.argv.includes('--dev');

try {
  const deployment = SETTINGS ? JSON.parse(await readFile(SETTINGS, 'utf8')) : undefined;
  if (!isDevelopment) {
    // Vite also runs this file, and has set the environment to "development". React would then use its slow development
    // version.
    process.env.NODE_ENV = 'production';
    await build({ logLevel: 'warn' });
  }
  const serveApp = isDevelopment ? startDevServer : undefined;
  const { app, backend } = await startSandbox({ port: Number(PORT), deployment, serveApp });
  console.log(`Kelvo is ready: ${app.url}\nA shop to pay in:  ${backend.url}`);
} catch (failure) {
  console.error((failure as Error).message);
  process.exit(1);
}

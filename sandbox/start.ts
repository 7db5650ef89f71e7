/**
 * Builds the app and serves it to whoever wants to try it. With `--dev` it serves the sources, and each change shows at
 * once. `SETTINGS` may name a file with settings of another deployment.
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
    // Vite, which runs this file, has named it the environment of developers, and React would be theirs.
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

/**
 * Builds the app and serves it. With `--dev`, it serves the sources, so that each change shows at once. `SETTINGS` may
 * name a file with other settings.
 */
import { readFile } from 'node:fs/promises';
import { build, type Rolldown } from 'vite';
import { type AppOptions, startAppServer } from './app-server';
import { startDevServer } from './dev-server';
import { startSandbox } from './sandbox';

const { PORT = '8080', SETTINGS } = process.env;
const isDevelopment = process.argv.includes('--dev');

/**
 * Keeps the app in memory, so that a second start in the same folder changes nothing for the people who use this one.
 */
async function buildApp() {
  // Vite also runs this file, and has set the environment to "development". React would then use its slow development
  // version.
  process.env.NODE_ENV = 'production';
  const { output } = (await build({ logLevel: 'warn', build: { write: false } })) as Rolldown.RolldownOutput;
  return new Map(output.map((part) => [part.fileName, Buffer.from(part.type === 'chunk' ? part.code : part.source)]));
}

let building: ReturnType<typeof buildApp> | undefined;

async function readBuilt(path: string): Promise<Buffer> {
  building ??= buildApp();
  const file = (await building).get(path);
  if (file === undefined) throw new Error(`The app has no file "${path}".`);
  return file;
}

try {
  const deployment = SETTINGS ? JSON.parse(await readFile(SETTINGS, 'utf8')) : undefined;
  const serveBuilt = (options: AppOptions) => startAppServer({ ...options, readBuilt });
  const serveApp = isDevelopment ? startDevServer : serveBuilt;
  // The servers start before the build, so that a taken port is reported at once.
  const { app, backend } = await startSandbox({ port: Number(PORT), deployment, serveApp });
  if (!isDevelopment) await readBuilt('index.html');
  console.log(`Kelvo is ready: ${app.url}\nA shop to pay in:  ${backend.url}`);
} catch (failure) {
  console.error((failure as Error).message);
  process.exit(1);
}

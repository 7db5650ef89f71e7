/**
 * Serves the built app to whoever wants to try it. `SETTINGS` may name a file with settings of another deployment.
 */
import { readFile } from 'node:fs/promises';
import { startSandbox } from './sandbox';

const { PORT = '8080', SETTINGS } = process.env;

try {
  const deployment = SETTINGS ? JSON.parse(await readFile(SETTINGS, 'utf8')) : undefined;
  const { app, backend } = await startSandbox({ port: Number(PORT), deployment });
  console.log(`Kelvo is ready: ${app.url}\nA shop to pay in:  ${backend.url}`);
} catch (failure) {
  console.error((failure as Error).message);
  process.exit(1);
}

/*
 * Runs the project's real start and install scripts as child processes in one temporary folder
 * that both tests share. The first test builds a tiny app whose script text changes between
 * starts, and reads that script back over HTTP to learn which version each server holds. The
 * second puts a shell script named `npm` first on the PATH and counts how often it ran. Servers
 * stay up until the end, when they are killed before their folder is deleted.
 */
import { type ChildProcess, execFile, spawn } from 'node:child_process';
import { mkdtemp, readFile, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { promisify } from 'node:util';
import { afterAll, beforeAll, expect, test } from 'vitest';

let folder: string;
const servers: ChildProcess[] = [];

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'kelvo-start-'));
});
afterAll(async () => {
  for (const server of servers) server.kill();
  await rm(folder, { recursive: true });
});

/** Writes a small app to build instead of Kelvo. Its script contains the text. */
const write = async (text: string) => {
  await writeFile(join(folder, 'index.html'), '<script type="module" src="/main.js"></script>');
  await writeFile(join(folder, 'main.js'), `document.title = '${text}';`);
};

/** Runs `npm start` in that folder, and returns the first thing that it prints. */
function start(port = '0'): Promise<string> {
  // The folder has no package-lock.json during the first test, so both file times count as 0 and
  // the install step that runs before the server does nothing.
  const program = [resolve('scripts/run.mjs'), resolve('sandbox/start.ts')];
  const server = spawn(process.execPath, program, { cwd: folder, env: { ...process.env, PORT: port } });
  servers.push(server);
  return new Promise((tell) => {
    for (const output of [server.stdout, server.stderr]) output.once('data', (text) => tell(String(text)));
  });
}

/**
 * Without a match the whole output is returned, so a failed start shows its own message in the
 * test's error.
 */
const addressIn = (text: string) => /Kelvo is ready: (\S+)/.exec(text)?.[1] ?? text;

async function readScript(address: string): Promise<string> {
  const page = await (await fetch(address)).text();
  return (await fetch(new URL(/src="(.+?)"/.exec(page)?.[1] ?? '', address))).text();
}

test('each server keeps the version that it was started with, also if another start fails', async () => {
  await write('the first');
  const first = addressIn(await start());
  await write('the second');
  expect(await start(new URL(first).port)).toMatch(/The port \d+ is taken/);
  const second = addressIn(await start());
  expect(await readScript(first)).toContain('the first');
  expect(await readScript(second)).toContain('the second');
});

test('several starts at the same time install the packages only once', async () => {
  // Takes the place of npm, and notes each installation.
  const npm =
    '#!/bin/sh\necho installed >> log; sleep 1; mkdir -p node_modules; touch node_modules/.package-lock.json\n';
  // The pause of a second keeps the turn occupied while the other two processes arrive. The file
  // touched at the end is newer than package-lock.json, which is how they learn that nothing is
  // left to install.
  await writeFile(join(folder, 'npm'), npm, { mode: 0o755 });
  await writeFile(join(folder, 'package-lock.json'), '{}');
  const options = { cwd: folder, env: { ...process.env, PATH: `${folder}:${process.env.PATH}` } };
  const install = () => promisify(execFile)(process.execPath, [resolve('scripts/install.mjs')], options);
  await Promise.all([install(), install(), install()]);
  expect(await readFile(join(folder, 'log'), 'utf8')).toBe('installed\n');
});

/**
 * Installs what the project needs and this machine doesn't have: always the packages, and with `--browser` the browsers
 * for the tests.
 */
import { spawn } from 'node:child_process';
import { existsSync, mkdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { setTimeout } from 'node:timers/promises';
import { findChromium, findFirefox } from './browsers.mjs';

/**
 * Runs a command, and resolves to `true` if it succeeds. The command is stopped when this process ends, because a
 * second installation beside it would break both.
 */
function run(command, ...options) {
  const windows = process.platform === 'win32';
  const child = spawn(command, options, { stdio: ['ignore', 'inherit', 'inherit'], shell: windows });
  // npm doesn't stop after a SIGTERM.
  process.on('exit', () => child.kill(command === 'npm' ? 'SIGKILL' : 'SIGTERM'));
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.once(signal, () => process.exit(1));
  return new Promise((resolve) => {
    child.on('exit', (code) => resolve(code === 0));
  });
}

const changed = (file) => statSync(file, { throwIfNoEntry: false })?.mtimeMs ?? 0;
const isOutdated = () => changed('node_modules/.package-lock.json') < changed('package-lock.json');

/** This file exists while a process installs the packages, and contains its number. */
const turn = '.cache/installing';

/** Returns `false` while another process has its turn. */
function takeTurn() {
  mkdirSync('.cache', { recursive: true });
  try {
    writeFileSync(turn, String(process.pid), { flag: 'wx' });
    return true;
  } catch (failure) {
    if (failure.code !== 'EEXIST') throw failure;
  }
  if (!isRunning()) rmSync(turn, { force: true });
  return false;
}

/** Returns `false` if the process that had its turn was killed or has just finished. */
function isRunning() {
  try {
    const id = Number(readFileSync(turn, 'utf8'));
    process.kill(id, 0);
    // In a new container, this process may have the number of one that was killed.
    return id !== process.pid;
  } catch {
    return false;
  }
}

/** Two installations at the same time would delete each other's files, so all others wait for the first one. */
for (let attempts = 1; isOutdated(); attempts++) {
  if (!takeTurn()) {
    if (attempts === 2) console.log(`Another process installs the packages. If there is none, delete ${turn}.`);
    await setTimeout(500);
    continue;
  }
  const endTurn = () => rmSync(turn, { force: true });
  process.on('exit', endTurn);
  if (!(await run('npm', 'ci', '--no-audit', '--no-fund'))) process.exit(1);
  process.off('exit', endTurn);
  endTurn();
  break;
}

const isDebian = () =>
  existsSync('/etc/os-release') && /^ID(_LIKE)?=.*debian/m.test(readFileSync('/etc/os-release', 'utf8'));

/**
 * Installs packages of the system, but only as root on Debian, and only if the environment variable names no other
 * browser.
 */
async function installBrowser(variable, ...packages) {
  if (process.env[variable] || process.getuid?.() !== 0 || !isDebian()) return;
  process.env.DEBIAN_FRONTEND = 'noninteractive';
  await run('apt-get', 'update', '-qq');
  await run('apt-get', 'install', '-y', '-qq', ...packages);
}

if (process.argv.includes('--browser')) {
  if (!findChromium()) await installBrowser('CHROMIUM', 'chromium', 'fonts-noto-core');
  if (!findChromium()) {
    console.error('The browser tests need Chromium: install it, or name its path in the variable CHROMIUM.');
    process.exit(1);
  }
  if (!findFirefox()) await installBrowser('FIREFOX', 'firefox-esr');
  if (!findFirefox()) {
    console.warn('One test needs Firefox, and is skipped: install it, or name its path in the variable FIREFOX.');
  }
}

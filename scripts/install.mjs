/**
 * Installs what the project needs and this machine lacks: packages always, a browser for the tests with `--browser`.
 */
import { spawn } from 'node:child_process';
import { existsSync, readFileSync, statSync } from 'node:fs';
import { findChromium } from './chromium.mjs';

/** Ends with this process, whoever ends that: two installations at once would leave neither. */
function run(command, ...options) {
  const windows = process.platform === 'win32';
  const child = spawn(command, options, { stdio: ['ignore', 'inherit', 'inherit'], shell: windows });
  // Asked politely, npm goes on.
  process.on('exit', () => child.kill(command === 'npm' ? 'SIGKILL' : 'SIGTERM'));
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.once(signal, () => process.exit(1));
  return new Promise((resolve) => {
    child.on('exit', (code) => (code === 0 ? resolve() : process.exit(1)));
  });
}

const changed = (file) => statSync(file, { throwIfNoEntry: false })?.mtimeMs ?? 0;

if (changed('node_modules/.package-lock.json') < changed('package-lock.json')) {
  await run('npm', 'ci', '--no-audit', '--no-fund');
}

if (process.argv.includes('--browser') && !findChromium()) {
  const debian = existsSync('/etc/os-release') && /^ID(_LIKE)?=.*debian/m.test(readFileSync('/etc/os-release', 'utf8'));
  if (process.env.CHROMIUM || !debian || process.getuid?.() !== 0) {
    console.error('The browser tests need Chromium: install it, or name its path in the variable CHROMIUM.');
    process.exit(1);
  }
  process.env.DEBIAN_FRONTEND = 'noninteractive';
  await run('apt-get', 'update', '-qq');
  await run('apt-get', 'install', '-y', '-qq', 'chromium', 'fonts-noto-core');
}

/**
 * Installs what the project needs and this machine lacks: packages always, the browsers for the tests with `--browser`.
 */
import { spawn } from 'node:child_process';
import { existsSync, readFileSync, statSync } from 'node:fs';
import { findChromium, findFirefox } from './browsers.mjs';

/** Ends with this process, whoever ends that: two installations at once would leave neither. Answers whether it worked. */
function run(command, ...options) {
  const windows = process.platform === 'win32';
  const child = spawn(command, options, { stdio: ['ignore', 'inherit', 'inherit'], shell: windows });
  // Asked politely, npm goes on.
  process.on('exit', () => child.kill(command === 'npm' ? 'SIGKILL' : 'SIGTERM'));
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.once(signal, () => process.exit(1));
  return new Promise((resolve) => {
    child.on('exit', (code) => resolve(code === 0));
  });
}

const changed = (file) => statSync(file, { throwIfNoEntry: false })?.mtimeMs ?? 0;

if (changed('node_modules/.package-lock.json') < changed('package-lock.json')) {
  if (!(await run('npm', 'ci', '--no-audit', '--no-fund'))) process.exit(1);
}

const isDebian = () =>
  existsSync('/etc/os-release') && /^ID(_LIKE)?=.*debian/m.test(readFileSync('/etc/os-release', 'utf8'));

/** Only where it is the system's own way, and nobody has named another browser. */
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

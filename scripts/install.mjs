/**
 * Installs what the project needs and this machine lacks: packages always, a browser for the tests with `--browser`.
 */
import { execSync } from 'node:child_process';
import { existsSync, readFileSync, statSync } from 'node:fs';

const run = (command) => execSync(command, { stdio: ['ignore', 'inherit', 'inherit'] });
const changed = (file) => statSync(file, { throwIfNoEntry: false })?.mtimeMs ?? 0;

if (changed('node_modules/.package-lock.json') < changed('package-lock.json')) run('npm ci --no-audit --no-fund');

if (process.argv.includes('--browser') && !hasChromium()) {
  const debian = existsSync('/etc/os-release') && /^ID(_LIKE)?=.*debian/m.test(readFileSync('/etc/os-release', 'utf8'));
  if (!debian || process.getuid?.() !== 0) {
    console.error('The browser tests need Chromium: install it, or name its path in the setting CHROMIUM.');
    process.exit(1);
  }
  run('apt-get update -qq && DEBIAN_FRONTEND=noninteractive apt-get install -y -qq chromium fonts-noto-core');
}

function hasChromium() {
  if (process.env.CHROMIUM) return existsSync(process.env.CHROMIUM);
  return (process.env.PATH ?? '').split(':').some((folder) => existsSync(`${folder}/chromium`));
}

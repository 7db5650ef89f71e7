/**
 * Starts the browser of this machine.
 */
import { type Browser, chromium } from 'playwright-core';
import { findChromium } from '../../scripts/browsers.mjs';

/**
 * The window around a page, of which a test sees nothing, would take several times as long as the page. Chromium takes the
 * last such list for the only one, hence the others: they are Playwright's own.
 */
const needlessFeatures = [
  // A second count of who still uses which memory, on top of the first.
  'PartitionAllocBackupRefPtr',
  // A process kept ready for the next page.
  'SpareRendererForSitePerProcess',
  'WebUIOmniboxAimPopup',
  'WebUIOmniboxFullPopup',
  'WebUIOmniboxPopup',
  'AimEnabled',
  'AvoidCorsURLLoaderRestartOnRedirect',
  'AvoidUnnecessaryBeforeUnloadCheckSync',
  'DestroyProfileOnBrowserClose',
  'HttpsFirstBalancedModeAutoEnable',
  'HttpsUpgrades',
  'LensOverlay',
  'MediaRouter',
  'NetworkTimeServiceQuerying',
  'OptimizationHints',
  'PaintHolding',
  'PreconnectToSearch',
  'SuppressFullscreenFromUnfocusedView',
  'ThirdPartyStoragePartitioning',
];

const flags = [
  `--disable-features=${needlessFeatures.join()}`,
  // One process less for all requests to pass through.
  '--enable-features=NetworkServiceInProcess2',
  '--disable-background-networking',
  '--disable-component-update',
  '--disable-sync',
  '--no-first-run',
  // Threads that compile and tidy up beside a page's own cost a busy machine more than they save.
  '--js-flags=--single-threaded,--no-opt',
  // Where the app looks for its backend by default, somebody may be trying it out. Tests have backends of their own.
  '--host-resolver-rules=MAP 127.0.0.1:8081 127.0.0.1:1',
];

export function launchChromium(...moreFlags: string[]): Promise<Browser> {
  const executablePath = findChromium();
  if (!executablePath) throw new Error('Chromium is neither on the PATH nor in the variable CHROMIUM.');
  // People's browsers open a new page only right after a press.
  const ignoreDefaultArgs = ['--disable-popup-blocking'];
  return chromium.launch({ executablePath, args: [...flags, ...moreFlags], ignoreDefaultArgs });
}

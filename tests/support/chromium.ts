/**
 * Starts the Chromium that is installed on this machine.
 */
import { type Browser, chromium } from 'playwright-core';
import { findChromium } from '../../scripts/browsers.mjs';

/**
 * Features that tests don't need. Those named "WebUIOmnibox" draw the window around a page, and would take several
 * times as long as the page. The last ones are turned off by Playwright, too. They are repeated here because Chromium
 * only uses the last list that it gets.
 */
const needlessFeatures = [
  // Counts the references to memory once more, for safety.
  'PartitionAllocBackupRefPtr',
  // Keeps a process ready for the next page.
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
  // Sends requests from the browser's main process instead of an extra one.
  '--enable-features=NetworkServiceInProcess2',
  '--disable-background-networking',
  '--disable-component-update',
  '--disable-sync',
  '--no-first-run',
  // Extra threads and optimised code cost a busy machine more than they save in short tests.
  '--js-flags=--single-threaded,--no-opt,--no-maglev',
  // Blocks the address at which the app expects its backend by default, because somebody may be using that backend.
  // Tests have their own.
  '--host-resolver-rules=MAP 127.0.0.1:8081 127.0.0.1:1',
];

export function launchChromium(...moreFlags: string[]): Promise<Browser> {
  const executablePath = findChromium();
  if (!executablePath) throw new Error('Chromium is neither on the PATH nor in the variable CHROMIUM.');
  // Playwright lets pages open new windows at any time. Real browsers only allow it right after a press.
  const ignoreDefaultArgs = ['--disable-popup-blocking'];
  return chromium.launch({ executablePath, args: [...flags, ...moreFlags], ignoreDefaultArgs });
}

/**
 * The process entry. Failures that happen before the app can show them appear as text on the page.
 */
import { systemColors } from '#/app/theme/inks';
import { handDownColors } from '#/platform/colors';
import { disk } from '#/platform/disk';
import { loadFonts } from '#/platform/fonts';
import { beginPage, hasRunBefore, preparePage, showNotice } from '#/platform/frame';

/**
 * Loads the home screens early for people who have used the app before. If a part doesn't arrive, the app reports it
 * later.
 */
function loadHome(): void {
  for (const part of [import('#/services/registry'), import('#/screens/home-screens')]) part.catch(() => {});
}

async function loadApplication() {
  try {
    return await import('./application');
  } catch (cause) {
    // A part that doesn't arrive causes a `TypeError`. Other errors come from the app itself and have their own
    // message.
    if (!(cause instanceof TypeError)) throw cause;
    throw new Error('A part of it did not arrive. Check your connection and try again.', { cause });
  }
}

/** Loads the app and does everything that is possible without the storage. */
async function prepareApplication() {
  await preparePage();
  if (hasRunBefore()) loadHome();
  const { Application } = await loadApplication();
  Application.prepare();
  return Application;
}

async function start(): Promise<void> {
  handDownColors(systemColors());
  if (!beginPage()) return;
  // The storage comes first, because it takes longest, and mostly works outside this page.
  const [, Application] = await Promise.all([disk.open(), prepareApplication(), loadFonts()]);
  Application.run();
}

start().catch((failure) => {
  console.error(failure);
  const reason = failure instanceof Error ? failure.message : String(failure);
  showNotice(`Kelvo could not start. ${reason}`, 'Try again', () => location.reload());
});

/**
 * The process entry. What fails before the app can speak for itself is said on the page.
 */
import { systemColors } from '#/app/theme/inks';
import { handDownColors } from '#/platform/colors';
import { disk } from '#/platform/disk';
import { loadFonts } from '#/platform/fonts';
import { hasRunBefore, preparePage, showNotice } from '#/platform/frame';

/** For whoever was here before. Should a part of it not arrive, the application says so. */
function loadHome(): void {
  for (const part of [import('#/services/registry'), import('#/screens/home-screens')]) part.catch(() => {});
}

async function loadApplication() {
  try {
    return await import('./application');
  } catch (cause) {
    // Also what the app itself fails with at once, and that has words of its own.
    if (!(cause instanceof TypeError)) throw cause;
    throw new Error('A part of it did not arrive. Check your connection and try again.', { cause });
  }
}

/** All of the app that doesn't need the storage. */
async function prepareApplication() {
  if (hasRunBefore()) loadHome();
  const { Application } = await loadApplication();
  Application.prepare();
  return Application;
}

async function start(): Promise<void> {
  handDownColors(systemColors());
  if (!(await preparePage())) return;
  // The storage begins: it takes longest, and most of that outside this page.
  const [, Application] = await Promise.all([disk.open(), prepareApplication(), loadFonts()]);
  Application.run();
}

start().catch((failure) => {
  console.error(failure);
  const reason = failure instanceof Error ? failure.message : String(failure);
  showNotice(`Kelvo could not start. ${reason}`, 'Try again', () => location.reload());
});

/**
 * The process entry. What fails before the app can speak for itself is said on the page.
 */
import { disk } from '#/platform/disk';
import { loadFonts } from '#/platform/fonts';
import { preparePage, showNotice } from '#/platform/frame';

async function loadApplication() {
  try {
    return await import('./application');
  } catch (cause) {
    // Also what the app itself fails with at once, and that has words of its own.
    if (!(cause instanceof TypeError)) throw cause;
    throw new Error('A part of it did not arrive. Check your connection and try again.', { cause });
  }
}

async function start(): Promise<void> {
  if (!(await preparePage())) return;
  const [{ Application }] = await Promise.all([loadApplication(), disk.open(), loadFonts()]);
  Application.run();
}

start().catch((failure) => {
  console.error(failure);
  const reason = failure instanceof Error ? failure.message : String(failure);
  showNotice(`Kelvo could not start. ${reason}`, 'Try again', () => location.reload());
});

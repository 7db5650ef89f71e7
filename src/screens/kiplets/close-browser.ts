/**
 * Closes the browser itself, never what lies above it. Its buttons lie over those of the home screen: the second half of a
 * double tap, or a tap that was meant for the page, would press one of them.
 */
import { AppScreens } from '#/base/constants';
import { Navigation } from '#/platform/navigation';
import { guardTaps } from '#/platform/web-view/tap-guard';

export async function closeBrowser(): Promise<void> {
  const endGuard = guardTaps();
  await Navigation.dismissModal(AppScreens.Modal.KipletBrowser);
  // From now on it takes a while once more.
  guardTaps();
  endGuard();
}

/**
 * Closes the Kiplet browser, but nothing that is open above it. Then ignores taps for a moment: the second half of a
 * double tap, or a tap that was meant for the page, could press a button of the home screen below.
 */
import { AppScreens } from '#/base/constants';
import { Navigation } from '#/platform/navigation';
import { guardTaps } from '#/platform/web-view/tap-guard';

export async function closeBrowser(): Promise<void> {
  const endGuard = guardTaps();
  await Navigation.dismissModal(AppScreens.Modal.KipletBrowser);
  // The first guard may end soon, so a new one starts now.
  guardTaps();
  endGuard();
}

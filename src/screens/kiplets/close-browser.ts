import { AppScreens } from '#/base/constants';
import { Navigation } from '#/platform/navigation';

/** The browser itself, never what lies above it. */
export const closeBrowser = (): Promise<unknown> => Navigation.dismissModal(AppScreens.Modal.KipletBrowser);

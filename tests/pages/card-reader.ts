/**
 * The card reader on an otherwise empty page. Tests send it commands through `window.cards`.
 */
import { TangemSdk } from '#/base/card';
import { disk } from '#/platform/disk';
import { loadFonts } from '#/platform/fonts';
import { preparePage } from '#/platform/frame';
import { simulateCards } from '#/platform/modules/card-sdk';
import { Navigation } from '#/platform/navigation';

export const cards = TangemSdk;

simulateCards();
await preparePage();
await Promise.all([loadFonts(), disk.open()]);
Navigation.events().registerAppLaunchedListener(() => Object.assign(window, { cards }));

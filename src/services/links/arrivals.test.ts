/*
 * Runs links, idle waiting and the way back after an import against the real navigation and
 * interruption services, with empty screens. The tests share the queue of links and the navigation
 * state, so each one starts again from the default root, and a link must end before the next can
 * act.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { NavigationService } from '#/app/navigation/navigation-service';
import { Navigator } from '#/app/navigation/navigator';
import type { TabKey } from '#/app/navigation/options';
import type { ScreenId } from '#/app/navigation/screens';
import { AppScreens } from '#/base/constants';
import { dialogs } from '#/platform/dialogs';
import { afterInteractions } from '#/platform/interactions';
import { PartMissing } from '#/platform/late-parts';
import { Navigation } from '#/platform/navigation';
import { AuthenticationService } from '#/services/authentication-service';
import { Interruptions } from '#/services/interruptions';
import { Arrivals } from './arrivals';

const { Account, Global, Modal, Overlay, Settings, TabBar, Transaction } = AppScreens;
const others = [
  ...[Global.Placeholder, Account.List, Account.Add, Account.Import, Transaction.Payment, Settings.AddressBook.Add],
  ...[Modal.KipletBrowser, Overlay.SwitchAccount],
];
for (const id of [...Object.values(TabBar), ...others]) Navigation.registerComponent(id, () => () => null);
await NavigationService.initialize();

beforeEach(async () => {
  // If this resolved to `false`, `untilIdle` and the queue of links would wait for an unlock that
  // never comes.
  vi.spyOn(AuthenticationService, 'isUnlocked').mockResolvedValue(true);
  await Navigator.startDefault();
});

/**
 * Ends the link of the last row below. It is replaced only when the queue runs the link, so the
 * row reads it at the time of closing.
 */
let arrive = (_: undefined) => {};

// Each row blocks another condition of `untilIdle`: a form, a modal, an overlay and a link under
// way.
test.each<[string, () => Promise<unknown>, () => Promise<unknown>]>([
  ['a contact', () => Navigator.push(Settings.AddressBook.Add), () => Navigator.pop()],
  [
    'a Kiplet',
    () => Navigator.showModal(Modal.KipletBrowser, { identifier: 'demo.bank' }),
    () => Navigator.dismissModal(Modal.KipletBrowser),
  ],
  ['a choice', () => Navigator.showOverlay(Overlay.SwitchAccount), () => Navigator.dismissTopOverlay()],
  [
    'a link that is being opened',
    async () => Arrivals.add('link', () => new Promise((resolve) => (arrive = resolve))),
    async () => arrive(undefined),
  ],
])('waits while people are busy with %s', async (_, open, close) => {
  await Navigator.push(Account.List);
  // On this page people can't lose anything.
  await Interruptions.untilIdle();
  await open();
  const order: string[] = [];
  const idle = Interruptions.untilIdle().then(() => order.push('idle'));
  // Gives `untilIdle` time to resolve too early. Without this pause, "closes" could come first
  // even if nothing had held it back.
  await new Promise<void>((resolve) => afterInteractions(() => setTimeout(resolve)));
  order.push('closes');
  await close();
  await idle;
  expect(order).toEqual(['closes', 'idle']);
});

test.each<[string, ScreenId, TabKey | undefined, string[]]>([
  ['the home screen', Account.List, undefined, [TabBar.Home]],
  ['the payment that they had begun', Transaction.Payment, undefined, [TabBar.Settings, Transaction.Payment]],
  ['the tab that they press while the import closes', Account.List, 'Events', [TabBar.Events]],
])('after an import people see %s', async (_, below, pressed, expected) => {
  Navigator.navigateToTab('Settings');
  await Interruptions.untilIdle();
  for (const id of [below, Account.Add, Account.Import]) await Navigator.push(id);
  // Payment is a form for something else than an account, so only the screens above it close and
  // "Home" is ignored. With the list below, everything closes and the tab changes before the first
  // `await`, so a tab pressed on the next line comes later and wins.
  const left = Arrivals.leaveAccounts('Home');
  if (pressed) Navigator.navigateToTab(pressed);
  await left;
  await new Promise<void>((resolve) => afterInteractions(resolve));
  expect(Navigation.openScreens()).toEqual(expected);
});

test('says so if the code that opens a link or message is missing', async () => {
  const tell = vi.spyOn(dialogs, 'alert').mockImplementation(() => {});
  Arrivals.add('link', () => Promise.reject(new PartMissing('updated')));
  // `add` returns no promise and handles the failure itself, so the test has to poll for the
  // dialog.
  await expect.poll(() => tell.mock.lastCall?.[0].message).toContain('Kelvo was updated.');
});

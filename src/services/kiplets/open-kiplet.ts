/**
 * Opens a Kiplet in the Kiplet browser. If another one is open there, it is closed first.
 */
import { Navigator } from '#/app/navigation/navigator';
import type { ShowArguments } from '#/app/navigation/screens';
import { AppScreens } from '#/base/constants';

const browser = AppScreens.Modal.KipletBrowser;
type Props = NonNullable<ShowArguments<typeof browser>[0]>;

export async function openKiplet(props: Props): Promise<boolean> {
  await Navigator.dismissModal(browser);
  return Navigator.showModal(browser, props, {
    modalTransitionStyle: 'coverVertical',
    modalPresentationStyle: 'fullScreen',
  });
}

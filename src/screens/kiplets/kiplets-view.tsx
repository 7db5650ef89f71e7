/**
 * The Kiplets tab. Its code is loaded when people first open it.
 */
import { AppScreens } from '#/base/constants';
import { LateTab } from '#/screens/components/late-tab';

export class KipletsView extends LateTab {
  static screenName = AppScreens.TabBar.Kiplets;

  protected override async load() {
    return (await import('./directory/directory')).Directory;
  }
}

/**
 * The Kiplets tab. Its code is loaded when people first open it.
 */
import { AppScreens } from '#/base/constants';
import { latePart } from '#/platform/late-parts';
import { LateTab } from '#/screens/components/late-tab';

const loadDirectory = latePart(() => import('./directory/directory'));

export class KipletsView extends LateTab {
  static screenName = AppScreens.TabBar.Kiplets;

  protected override async load() {
    return (await loadDirectory()).Directory;
  }
}

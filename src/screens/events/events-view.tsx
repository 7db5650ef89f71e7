/**
 * The Events tab. Its code is loaded when people first open it.
 */
import { AppScreens } from '#/base/constants';
import { latePart } from '#/platform/late-parts';
import { LateTab } from '#/screens/components/late-tab';

const loadTab = latePart(() => import('./events-tab'));

export class EventsView extends LateTab {
  static screenName = AppScreens.TabBar.Events;

  protected override async load() {
    return (await loadTab()).EventsTab;
  }
}

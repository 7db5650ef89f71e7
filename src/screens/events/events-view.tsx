/**
 * The Events tab. Its code is loaded when people first open it.
 */
import { AppScreens } from '#/base/constants';
import { LateTab } from '#/screens/components/late-tab';

export class EventsView extends LateTab {
  static screenName = AppScreens.TabBar.Events;

  protected override async load() {
    return (await import('./events-tab')).EventsTab;
  }
}
